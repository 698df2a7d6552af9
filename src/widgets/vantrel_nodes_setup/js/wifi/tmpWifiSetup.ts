import { html } from "lit-html";
import label from "../../../../assets/setup/label.svg?no-inline";
import { nativeSettings } from "../../../../plugins/native-settings";
import { device } from "../../../../runtime/device";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { linked, type Step } from "../../../../shared/stepLayout";
import { tellConnectionNotDetected } from "../dialogs";
import { SetupPage } from "../setupPage";
import { phonePictures } from "./phonePictures";

type GuideEvent = SetupEvent | "forward" | "backward" | "openSettings";

function findSettings(): unknown {
  const text =
    device.os === "android"
      ? markup('Find it in your app drawer, or take a <span class="goToSettings">Shortcut</span>')
      : markup('On your home screen, find and tap on your <span class="goToSettings">Settings</span> icon');
  const canOpen = device.os !== "ios" || Number.parseInt(device.version, 10) < 10;
  return canOpen ? linked("openSettings", text) : text;
}

function pages() {
  const { settings, wifiEntry, networks, app } = phonePictures();
  return [
    [t("Step 1"), t("Look under your node"), t("Take note of the Wi-Fi name and password"), label],
    [t("Step 2"), t("Go to Settings"), findSettings(), settings],
    [t("Step 3"), t("Select Wi-Fi"), t("On your settings menu, find and tap on Wi‑Fi"), wifiEntry],
    [
      t("Step 4"),
      t("Choose your node's network"),
      t("On your network list, find your node's Wi-Fi name and enter the password"),
      networks,
    ],
    [t("Step 5"), t("Return to this app"), t("Exit Settings and open your Vantrel app"), app],
  ] as const;
}

const lastPage = 4;

/** Leads the user onto the new node's setup Wi-Fi, in five pages. */
export class TmpWifiSetup extends SetupPage<GuideEvent> {
  #page = 0;

  override beforeRender(): void {
    this.#page = 0;
  }

  step(): Step<GuideEvent> {
    const [counter, title, line, picture] = pages()[this.#page] ?? [];
    return {
      leave: this.#page > 0 ? { event: "backward" } : undefined,
      lead: html`<div class="counter">${counter}</div>`,
      title,
      lines: [line],
      picture,
      main: this.#page === lastPage ? ["NEXT", t("Okay, try it now")] : ["forward", t("Next")],
    };
  }

  override send(event: GuideEvent): void {
    if (event === "forward") this.#turnTo(this.#page + 1);
    else if (event === "backward") this.#turnTo(this.#page - 1);
    else if (event === "openSettings") nativeSettings.open("settings").catch(() => {});
    else super.send(event);
  }

  /** Called by the machine's view when the phone is not on the node's Wi-Fi. */
  async tmpWifiNoDetectionPopup(): Promise<void> {
    await tellConnectionNotDetected(this.sandbox);
    this.#turnTo(0);
  }

  #turnTo(page: number): void {
    this.#page = Math.min(Math.max(page, 0), lastPage);
    this.update();
  }
}
