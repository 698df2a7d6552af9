/** Arabic texts put their values between invisible direction marks. A text that is stored or sent goes without them. */
export const withoutIsolates = (text: string): string => text.replace(/[\u2068\u2069]/g, "");
