import home from "icon:home";
import warning from "icon:warning";
import { html } from "lit-html";
import type { DialogOptions } from "../../../extensions/ui/dialogs/dialog";
import { removeNodePopupTemplate } from "../../../extensions/ui/dialogs/removeNodePopupTemplate";
import type { Content } from "../../../extensions/ui/dialogs/template";
import { pickFromWheel } from "../../../extensions/ui/sliding/wheelPicker";
import { icon } from "../../../partials/icon";
import type { Sandbox } from "../../../runtime/sandbox";
import { sleep } from "../../../runtime/sleep";
import { named, say } from "./hardships";

const restart = "Your router will restart, and every device loses its connection for about two minutes. ";
const paragraphs = () => html`${Array.from({ length: 9 }, () => html`<p>${say(restart)}</p>`)}`;
const both = () => ({ cancel: say("Cancel"), confirm: say("Restart") });

const network = (name: string) => ({
  networkName: { label: say("Network Name"), value: named(name) },
  password: { label: say("Password"), value: "correct horse battery staple" },
});

/** Every dialog and spinner, by the words on its button. */
export const openings = ({ dialog, uiInterface }: Sandbox): Record<string, () => unknown> => {
  const alert = (options: DialogOptions) => new dialog.Alert(options).open();
  /** A spinner, for as long as it takes to look at it. */
  const spin = (title: Content, classes: DialogOptions["classes"] = {}) =>
    uiInterface.during({ title, classes }, () => sleep(2000));
  return {
    Question: () =>
      alert({ title: say("Restart your router?"), message: say(restart), buttonLabels: both() }),
    "Long question": () =>
      alert({ title: say("Restart your router?"), message: paragraphs(), buttonLabels: both() }),
    Notice: () =>
      alert({
        title: say("We couldn't save that"),
        message: say("Please try again."),
        buttonLabels: { cancel: say("OK") },
      }),
    Removal: () =>
      alert({
        baseTemplate: removeNodePopupTemplate,
        dialogIcon: warning,
        nodesPopup: true,
        classes: { buttons: "danger" },
        title: say("Disconnect Node"),
        message: html`${named("Kitchen")} ${say("will leave your network.")}`,
        buttonLabels: { cancel: say("Keep this node"), confirm: say("Remove this node") },
      }),
    Offer: () =>
      alert({
        allowNotNowPopup: true,
        title: say("Turn on notifications"),
        message: say("We tell you when a new device joins your network."),
        buttonLabels: { cancel: say("Not now"), confirm: say("Turn on") },
      }),
    Success: () => alert({ title: say("Copied"), classes: { message: "successImg" }, autoClose: 2000 }),
    "Whole page": () =>
      alert({ type: "pageDialog", message: paragraphs(), buttonLabels: { confirm: say("Close") } }),
    Progress: () => {
      const progress = new dialog.Progress({ title: say("Restarting...") }).open();
      let percentage = 0;
      const step = setInterval(() => {
        percentage += 25;
        progress.update(`${percentage}%`);
        if (percentage < 125) return;
        clearInterval(step);
        progress.clear();
      }, 400);
    },
    Timer: async () => {
      const message = say("Press the WPS button on your device.");
      (await new dialog.Timer({ message, time: 20 }).open()).start();
    },
    Share: () =>
      new dialog.Share({
        defaultNetwork: network("Home"),
        fiveGhzNetwork: { firstRadio: network("Home 5G"), secondRadio: network("Home 5G-2") },
        sixGhzNetwork: network("Home 6G"),
      }).open(),
    Popup: () =>
      new dialog.Popup({
        title: say("Changing security type"),
        message: say("Some of your devices may not know this type."),
        message2: say("You can change it back at any time."),
        buttonLabels: both(),
      }).open(),
    Modal: () =>
      new dialog.Modal({
        title: say("Your request timed out"),
        message: html`<p>${say("Check your connection and try again.")}</p><button class="link callUs">${say("Contact support")}</button>`,
        buttonLabels: { cancel: say("Close") },
      }).open(),
    "Buttons sheet": () =>
      new dialog.ButtonsSheet({
        title: say("Sort by"),
        options: ["Name", "Speed", "Node", "Band"].map((value) => ({ optVal: value, value: named(value) })),
      }).open(),
    Wheel: () =>
      pickFromWheel({
        title: say("Start Time"),
        entries: Array.from({ length: 24 }, (_, value) => ({
          value,
          label: `${value}:00`,
          isDisabled: value === 18,
        })),
        value: 20,
      }),
    Invitation: () =>
      new dialog.Homekit({
        popupHeaderImage: icon(home),
        closeIcon: true,
        title: say("Make your smart home more secure"),
        buttonLabels: { confirm: say("Let's do it") },
      }).open(),
    Feedback: () =>
      new dialog.Feedback({ message: say("Tell us what brought you to the app today.") }).open(),
    Spinner: () => spin(say("Saving...")),
    "Spinner with a second line": () =>
      spin(
        html`${say("Configuring Guest Access...")}<p class="subtext">${say("This could take up to a minute")}</p>`,
      ),
    "White spinner": () => spin(say("Saving..."), { main: "SetUpSpinner", header: "mediumTextHeader" }),
    "Sign-in spinner": () => spin(say("Securely logging in"), { main: "SecurelyLoginSpinner" }),
    "Finished spinner": () =>
      uiInterface.during(say("Removing..."), async (spinner) =>
        spinner.finish(say("Removed"), { buttonLabels: { confirm: say("Close") } }),
      ),
  };
};
