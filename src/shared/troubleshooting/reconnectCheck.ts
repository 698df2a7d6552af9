import { html, nothing } from "lit-html";
import { Progress } from "../../extensions/ui/dialogs/progress";
import { pollUntil } from "../../runtime/poll";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { ripples } from "./ripples";

const limit = 92_000;
const pause = 2000;
/** How long "Connected!" is shown */
const lastLook = 1500;

interface Check {
  titles: { waiting: string | undefined; trying: string | undefined };
  /** Of the node that is waited for */
  picture: string;
  isOnline(): Promise<boolean>;
  /** The dialog says "Connected!" before it closes. */
  confirms?: boolean;
  signal: AbortSignal;
}

/** Waits for a node to come back, under a dialog that shows the time pass. */
export async function reconnectCheck({
  titles,
  picture,
  isOnline,
  confirms,
  signal,
}: Check): Promise<boolean> {
  const dialog = new Progress({
    title: titles.waiting ?? nothing,
    message: t("This may take up to 90 seconds."),
    baseTemplate: ({ header, message, image }) =>
      html`<div class="body">${header} ${message} ${ripples(picture)} ${image}</div>`,
  }).open();
  const start = Date.now();
  const clock = setInterval(
    () => dialog.update(`${Math.min(100, ((Date.now() - start) / limit) * 100)}%`),
    pause,
  );
  const halfway = setTimeout(
    () => dialog.updateOptions({ title: titles.trying ?? nothing, message: t("Just a few more seconds") }),
    limit / 2,
  );

  const isBack = await pollUntil(isOnline, { pause, limit, signal });
  clearInterval(clock);
  clearTimeout(halfway);
  if (isBack && confirms) {
    dialog.updateOptions({ title: t("Connected!"), message: nothing });
    dialog.update("100%");
    await sleep(lastLook);
  }
  dialog.clear();
  return isBack;
}
