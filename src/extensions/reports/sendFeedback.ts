import type { Application } from "../../runtime/application";
import { afterFirstScreen, whenIdle } from "../../runtime/idle";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    sendFeedback: ReturnType<typeof faceFor>;
  }
}

const email = new Lazy(() => import("./feedbackEmail"));
const triggers = new Lazy(() => import("./quickFeedback"));

const faceFor = (sandbox: Sandbox) => ({
  /** Opens an e-mail to the maker with the app's log. `subject` is translated already. */
  openEmailForFeedback: (subject?: string): void =>
    email.run((body) => body.shareEmailFeedback(sandbox, subject)),
  /** From now on a shake or six quick taps open the "Send logs" popup. */
  enableQuickFeedback: (): void =>
    afterFirstScreen(() => whenIdle(() => triggers.run((body) => body.enableQuickFeedback(sandbox)))),
});

export const sendFeedback = {
  initialize({ sandbox }: Application): void {
    sandbox.sendFeedback = faceFor(sandbox);
  },
};
