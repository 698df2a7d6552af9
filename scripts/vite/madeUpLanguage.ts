/** A made-up region of Greek: what `Intl` writes for it has no Latin letter either. */
export const madeUpLanguage = "el-XA";

const plain = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
const accented = "áƀçðéƒĝĥíĵķļɱñóþǫŕšţúṽŵẋýžÁƁÇÐÉƑĜĤÍĴĶĻṀÑÓÞǪŔŠŢÚṼŴẊÝŽ";

/**
 * The text with an accent on each letter and about a third longer, so that whatever was not translated stands out:
 * "Save" becomes "Šááṽéé". Placeholders, tags and entities stay.
 */
export const makeUp = (english: string): string =>
  english.replace(/\{\w+\}|<[^>]*>|&\w+;|[a-zA-Z]/g, (found) =>
    found.length > 1 ? found : accented.charAt(plain.indexOf(found)).repeat(/[aeiou]/.test(found) ? 2 : 1),
  );
