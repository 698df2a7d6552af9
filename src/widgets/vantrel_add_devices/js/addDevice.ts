/*
 * Offers the ways to begin a setup, and starts the one the user taps. What an answer does and how
 * the first option reads depend on whether the current router is a mesh one. The network's name
 * comes from the radio settings, which may not be there yet: the page then shows a general
 * wording, reads them, and draws again.
 */
import { html } from "lit-html";
import { radioCollection } from "../../../extensions/models/wireless";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { option, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { addChild } from "./addChild";

type Event = "addToNetwork" | "upgradeNetwork" | "newNetwork";

const networkName = () => radioCollection.at(0)?.get("settings.ssid");

export class AddDevice extends StepPage<Event> {
  readonly answers = {
    // On a mesh the DFS check in addChild comes first and may lead to a warning instead of the
    // setup.
    addToNetwork: () => (this.#isMesh ? addChild(this.sandbox) : setupMachine.begin("START")),
    upgradeNetwork: () => setupMachine.begin("START", { fromDashboard: false, upgradeNetwork: true }),
    newNetwork: () =>
      this.#isMesh ? navigate("vantrel_add_devices/multipleNetworks") : setupMachine.begin("LEGACY"),
  };

  get #isMesh(): boolean {
    return this.sandbox.connectivity.isNodesRouter;
  }

  step(): Step<Event> {
    const routerName = networkName();
    return {
      title: t("Setup"),
      body: [
        this.#isMesh
          ? option(
              "addToNetwork",
              routerName ? t("Add a node to {routerName}", { routerName }) : t("Add a node to your network"),
              t("Expand your mesh network coverage"),
            )
          : option("addToNetwork", t("Set Up a New Mesh WiFi System")),
        option(
          "upgradeNetwork",
          t("Replace Vantrel router to upgrade"),
          t("Replace your existing router/nodes. Import Wi-Fi settings for a seamless transition."),
        ),
        html`<p class="divider">${t("OR")}</p>`,
        option("newNetwork", t("Create Another Network")),
      ],
    };
  }

  override async afterOpen(): Promise<void> {
    const { sharedModels, uiInterface } = this.sandbox;
    // The device list is polled while this page is in use; addChild stops that before it begins a
    // node's setup.
    sharedModels.devicelist?.startPolling();
    globalEvent.emit("setupFinished");
    // Coming back here means that a setup begun earlier was left, so its mark is removed.
    if (this.fromBackButton) local.remove("setup:started");
    if (networkName()) return;
    // A failed read is let go, as the page works without the name and keeps its general wording.
    const read = () => radioCollection.fetch({ isQuiet: true }).catch(() => {});
    await uiInterface.during({ message: t("Please wait...") }, read);
    this.update();
  }
}
