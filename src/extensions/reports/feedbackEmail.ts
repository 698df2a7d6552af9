/*
 * Collects the masked log with its device report, makes one attachment of it and hands that to the
 * phone's e-mail composer. Collecting can take seconds, since the router may be asked to upload
 * its system information first, so all of it runs inside the interface's `during`. What fails on
 * the way ends in one alert, which names the address to write to.
 */
import { emailComposer } from "../../plugins/email-composer";
import { messageOf } from "../../runtime/failures";
import { inTime, TimedOut } from "../../runtime/inTime";
import type { Sandbox } from "../../runtime/sandbox";
import { settings, withTools } from "../../runtime/settings";
import { t } from "../../runtime/text/translate";
import { asFile } from "./asFile";
import { logWithDeviceReport } from "./deviceReport";

/** The composer reports back only when the user has finished. It covers the app long before that. */
const composerLimit = 10_000;

/** Opens an e-mail to the maker with the masked log attached. */
export async function shareEmailFeedback(sandbox: Sandbox, subject?: string): Promise<void> {
  if (!emailComposer.isPresent) return;
  const to = settings.feedbackAddress;
  try {
    await sandbox.uiInterface.during("", async () => {
      const log = await logWithDeviceReport(sandbox);
      // Recordings of responses already pack the log, so they replace the plain log file instead
      // of joining it.
      const recordings = withTools && window.shouldWriteResponses && (await window.mockData?.packWith(log));
      const attachments = [recordings || asFile("log.txt", log)];
      const email = { to, subject: subject || t("Tell us what you think"), body: "", attachments };
      await inTime(emailComposer.open(email), composerLimit);
    });
  } catch (error) {
    // Running out of time counts as success: the composer is open and the user still writing.
    if (error instanceof TimedOut) return;
    console.warn("the e-mail was not opened", messageOf(error));
    await sandbox.dialog.alert({
      title: t("The email could not be opened"),
      message: t("Please try again, or write to {address}.", { address: to }),
      buttonLabels: { cancel: t("OK") },
    });
  }
}
