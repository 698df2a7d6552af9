import { getAppLog } from "../../../libs/log";
import { emailComposer } from "../../../plugins/email-composer";
import { messageOf } from "../../../runtime/failures";
import type { Sandbox } from "../../../runtime/sandbox";
import { settings } from "../../../runtime/settings";

/** The feedback service. Without it this file sends the log itself. */
interface Feedback {
  sendFeedback?: { openEmailForFeedback(subject: string): void };
}

/** Opens an e-mail to the maker with the app's log, whose secrets are masked. */
export async function openEmailForFeedback(sandbox: Sandbox, subject: string): Promise<void> {
  const { sendFeedback } = sandbox as Sandbox & Feedback;
  if (sendFeedback) {
    sendFeedback.openEmailForFeedback(subject);
    return;
  }
  const log = new TextEncoder().encode(await getAppLog());
  const content = btoa(Array.from(log, (byte) => String.fromCharCode(byte)).join(""));
  const attachments = [`base64:log.txt//${content}`];
  await emailComposer
    .open({ to: settings.feedbackAddress, subject, body: "", attachments })
    .catch((error: unknown) => console.warn("the report was not sent", messageOf(error)));
}
