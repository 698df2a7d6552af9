import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import picture from "../../../assets/wireless/channels.svg";
import type { NodeChannels } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { devicelist } from "../../../extensions/models/devicelist";
import { channelFinderOptinSettings } from "../../../extensions/models/routerAdminModel";
import { checkedWrite, failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import { FailureBanner } from "../../../extensions/saving/failureBanner";
import { uiInterface } from "../../../extensions/uiInterface";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { markChecked, recordKeys } from "../../../shared/troubleshooting/record";
import { failureOf } from "../../../vrex-js/failure";
import { errors, progress } from "../data/stringMap";
import { getSelectedChannels, makeOptimizedChannels } from "./channelUtil";
import { doAutoChannelSelection, getChannelSelectionDurationEstimate } from "./customLib";
import { ScanProgress } from "./scanProgress";

const optIn = "networkPreference.channelFinderOptIn";
const alreadyRunning = ["alreadyRunning", "ErrorAutoChannelSelectionAlreadyInProgress"];

/** Has the router look for better channels on every node. */
export class ChannelOptimizer extends PageBaseView<OptionsOf<"vantrel_wireless/channelOptimizer">> {
  override viewName = "channelOptimizer";
  override headerText = "Channel Finder";
  override restart = true;
  override holdsPolling = true;
  /** Only where the cloud can run the channel finder by itself */
  #preferences: ReturnType<typeof channelFinderOptinSettings> | undefined;
  #isSavingOptIn = false;
  readonly #failure = new FailureBanner(this);
  #isScanning = false;
  #isRejoining = false;
  #error = "";

  override events = { "change .optIn": () => this.#toggleOptIn(), "tap .scan": () => this.#scan() };

  override beforeRender(): void {
    this.#error = "";
    const { networkId } = this.sandbox.connectivity.getCredentials();
    const parent = devicelist.nodesCollection.find((node) => node.get("isAuthority"));
    const preferences = networkId ? channelFinderOptinSettings({ networkId }) : undefined;
    const isSupported = preferences?.isChannelFinderOptinSupportedDevices(
      parent?.get("model")?.modelNumber ?? "",
    );
    this.#preferences = isSupported ? preferences : undefined;
  }

  override listen(): void {
    if (!this.#preferences) return;
    this.#failure.restore();
    this.listenTo(this.#preferences, "change", () => this.update());
    void this.#preferences.fetch();
  }

  override content() {
    const [first, second] = this.options.troubleshooting
      ? [
          t(
            "Channel Finder will scan your environment for the WiFi channels that will give you the best performance.",
          ),
          t("If we find a better channel, we'll switch to it. This will cause a brief loss of connection."),
        ]
      : [
          t(
            "Channel Finder will scan your environment for the Wi-Fi channels that will give you the best performance",
          ),
          t("We will turn off your Wi-Fi for a few moments while we do this."),
        ];
    return html`
      ${this.#optInRow()} ${this.#error ? html`<p class="errorMsg" role="alert">${t(this.#error)}</p>` : nothing}
      <h2 class="claim">${unbroken(first)}</h2>
      <p class="subline">${second}</p>
      <img class="illustration" alt="" src=${picture} />
    `;
  }

  override footer() {
    return html`<footer><button class="button primary scan">${t("Scan Channels")}</button></footer>`;
  }

  #optInRow(): unknown {
    if (!this.#preferences) return nothing;
    const isOn = this.#preferences.get(optIn) === true;
    return html`
      <div class="card">
        ${row({
          title: t("Auto Channel Finder"),
          subtitle: t("Automatically optimizes to the best channels."),
          class: "optIn",
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
    `;
  }

  async #toggleOptIn(): Promise<void> {
    const preferences = this.#preferences;
    this.update();
    if (!preferences || this.#isSavingOptIn) return;
    this.#isSavingOptIn = true;
    this.#failure.show("");
    const wasOn = preferences.get(optIn) === true;
    const readBack = async () => {
      await preferences.reread();
      return (preferences.get(optIn) === true) !== wasOn;
    };
    await checkedWrite({ save: () => preferences.save(optIn, !wasOn), readBack }).catch((failure) => {
      preferences.set(optIn, wasOn);
      this.#failure.show(failedWriteMessage(failure));
    });
    this.#isSavingOptIn = false;
  }

  async #scan(): Promise<void> {
    if (this.#isScanning) return;
    this.#isScanning = true;
    this.#error = "";
    this.update();
    try {
      const before = await uiInterface
        .during(t("Please wait..."), getSelectedChannels)
        .finally(() => markChecked("channelFinder"));
      const selectedChannels = makeOptimizedChannels(before, await this.#run(before.length));
      session.set(recordKeys.channels, selectedChannels);
      const isTroubleshooting = this.options.troubleshooting === true;
      if (this.isOpen)
        this.navigate("vantrel_wireless/channelOptimizerResult", { selectedChannels, isTroubleshooting });
    } catch (error) {
      console.log("The channel finder failed", error);
      this.#error = alreadyRunning.includes(failureOf(error).result ?? "") ? errors.isRunning : errors.issue;
      this.update();
    } finally {
      this.#isScanning = false;
    }
  }

  async #run(nodeCount: number): Promise<NodeChannels[]> {
    const popup = new ScanProgress(getChannelSelectionDurationEstimate());
    globalEvent.emit("uiInterruptionStarted");
    try {
      return await doAutoChannelSelection(nodeCount, (notice) =>
        notice === "starting" ? popup.say(progress.running) : this.#rejoin(),
      );
    } finally {
      popup.close();
      globalEvent.emit("uiInterruptionFinished");
      globalEvent.emit("listenToWiFiChanges");
    }
  }

  /** One attempt at a time: a new one would cancel the last before it has begun. */
  async #rejoin(): Promise<void> {
    const { connectivity, device } = this.sandbox;
    if (this.#isRejoining || device.os !== "android" || !connectivity.isBehindRouter) return;
    this.#isRejoining = true;
    await connectivity.reconnectToWiFi().catch(() => {});
    this.#isRejoining = false;
  }
}
