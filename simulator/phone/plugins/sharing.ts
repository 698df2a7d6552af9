/*
 * Simulates e-mail, the clipboard and the shake gesture. What the app sends or copies is kept in
 * the state from sharingOf, where it can be read afterwards; an e-mail is shown as a visit too.
 * The shake works the other way round: the app leaves a callback there for others to call.
 */
import type { Email } from "../../../src/plugins/email-composer";
import { featureState } from "../../featureState";
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

interface Composed extends Omit<Email, "attachments"> {
  /** Decoded, by file name */
  attachments: Record<string, string>;
}

/** The ways by which a text leaves the app, and the shake that offers them. */
export const sharingOf = featureState("sharing", (_phone: object) => ({
  hasEmailAccount: true,
  emails: [] as Composed[],
  clipboard: "",
  /** Set while the app watches for a shake */
  onShake: undefined as (() => void) | undefined,
}));

function decoded(attachment: string): [name: string, content: string] {
  // "base64:log.txt//SGk=" gives the name log.txt and the content "Hi". The name ends at the first
  // slash, while the content may contain slashes and line breaks, or be empty.
  const [, name, content] = /^base64:([^/]+)\/\/(.*)$/s.exec(attachment) ?? [];
  if (name === undefined || content === undefined) throw new Error("the attachment cannot be read");
  return [name, Buffer.from(content, "base64").toString()];
}

export const sharingPlugins = (phone: Phone): Readonly<Record<string, Plugin>> => ({
  EmailComposerPlugin: {
    hasAccount: () => sharingOf(phone).hasEmailAccount,
    open({ to = "somebody", subject, body, attachments = [] }: Email) {
      if (!sharingOf(phone).hasEmailAccount) throw new Error("no e-mail account is set up");
      // Attachments are decoded before the e-mail is added, so an unreadable one throws and
      // nothing is recorded. Of two with the same name, the later one stays.
      sharingOf(phone).emails.push({
        to,
        subject,
        body,
        attachments: Object.fromEntries(attachments.map(decoded)),
      });
      return phone.visit(`an e-mail to ${to}: ${subject}\n\n${body}`);
    },
  },
  ClipboardPlugin: {
    copy(text: string) {
      sharingOf(phone).clipboard = text;
    },
  },
  ShakePlugin: {
    startWatch: new Subscription((answer) => {
      // There is one place for a callback: a second watch replaces the first, and ending either
      // clears it.
      sharingOf(phone).onShake = () => answer(undefined);
      return () => stopWatch(phone);
    }),
    stopWatch: () => stopWatch(phone),
  },
});

function stopWatch(phone: Phone): void {
  sharingOf(phone).onShake = undefined;
}
