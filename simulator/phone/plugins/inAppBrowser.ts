import { wizardPort } from "../../router/wizard";
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";
import { cookiesOf, hasCookies, loadTime, WizardWindow, wizardOf } from "../wizardWindow";

/** Only a router's wizard is really loaded; of any other page the phone shows the address, or that it is out of reach. */
export const inAppBrowser = (phone: Phone): Plugin => ({
  open: new Subscription((answer, url: string, target: string, options: string) => {
    // The phone's own browser is another app.
    if (target === "_system") {
      void phone.visit(url);
      return () => {};
    }
    phone.showBrowser(url);
    const wizard = url.includes(`:${wizardPort}/`) ? new WizardWindow(phone, options, answer) : undefined;
    wizard?.load(url);
    const isOutOfReach = !wizard && !phone.isOnline && new URL(url).hostname !== "localhost";
    const fail = () => answer({ type: "loaderror", url });
    const stopLoading = isOutOfReach ? phone.world.clock.after(loadTime, fail) : undefined;
    const stop = phone.events.on("browser", (shown) => {
      if (wizard && shown) return;
      stop();
      stopLoading?.();
      wizard?.close();
      answer({ type: "exit" });
    });
    return stop;
  }),
  executeScript: (code: string) => wizardOf(phone).run(code),
  insertCSS: (code: string) => wizardOf(phone).addStyles(code),
  close: () => phone.closeBrowser(),
  deleteCookies(url: string, names: string[]) {
    if (!hasCookies(phone)) return;
    for (const name of names) cookiesOf(phone).setCookieSync(`${name}=;path=/;max-age=0`, url);
  },
});
