import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import type { NavigationOptions, PageOptions } from "../../../runtime/screens";
import { markup, t } from "../../../runtime/text/translate";
import { getNodeModelNumber } from "../../../shared/sharedFunctions/nodes";
import type { Step } from "../../../shared/stepLayout";
import type { OfflineNode } from "../../../shared/troubleshooting/offlineNode";
import { removeNode } from "../../../shared/troubleshooting/removeNode";
import { WizardPage } from "../../../shared/troubleshooting/wizardPage";
import { isNodeOnline, welcomeBack } from "./nodeBack";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The wait for an offline child node has run out. */
    failChild: [];
  }
}

type Event = "RED" | "NOTRED" | "REMOVE" | "SUPPORT";
type Options = OptionsOf<"vantrel_nodes_child_troubleshooting">;

/** The message about an offline node may be ahead of the router's list, which still calls the node online. */
const firstLook = 15_000;

/** Asks what the offline node's light shows. */
export class ChildOffline extends WizardPage<Event, Options> {
  override viewName = "childOffline";
  #node: OfflineNode = {};
  #hasFailed = false;

  readonly answers = {
    RED: () => this.#advise("moveNode"),
    NOTRED: () => this.#advise("restartNode"),
    REMOVE: () => removeNode(this.sandbox, this.#node),
    SUPPORT: () => this.callUs(),
  };

  override initialize(options: Options & PageOptions): void {
    super.initialize(options);
    globalEvent.on("failChild", () => {
      this.#hasFailed = true;
    });
  }

  override beforeRender(): void {
    const { networkDevice } = this.options;
    if (networkDevice?.friendlyName) this.#node = networkDevice;
    this.slideUp();
    globalEvent.emit("menu:off");
  }

  /** The user has followed the message about another node meanwhile. */
  override onReload(options: NavigationOptions): void {
    this.#hasFailed = false;
    this.reinitialize(options);
  }

  override afterOpen(): void {
    if (!this.#node.friendlyName) this.leaveForDashboard();
    this.after(firstLook, () =>
      this.keepLooking(
        () => isNodeOnline(this.#node),
        () => welcomeBack(this.#node),
      ),
    );
  }

  override afterClose(): void {
    this.#hasFailed = false;
  }

  step(): Step<Event> {
    const { friendlyName = "", ssid = "" } = this.#node;
    if (!friendlyName) return { title: "" };
    return {
      title: this.#hasFailed
        ? t("{friendlyName} is still offline.", { friendlyName })
        : markup("Your <span>{friendlyName} node</span> can't connect to <span>{ssid}</span>.", {
            friendlyName,
            ssid,
          }),
      lines: [t("Is its light red?")],
      picture: `${getPictureByModelNumber(getNodeModelNumber(this.#node))}#redLight`,
      main: ["RED", t("Light Is Red")],
      others: [
        ["NOTRED", t("Light Is Not Red")],
        ["REMOVE", t("Remove this node from my network")],
        this.#hasFailed && ["SUPPORT", t("Need help? Contact Vantrel Support")],
      ],
    };
  }

  #advise(templateToRender: "moveNode" | "restartNode"): void {
    this.navigate("vantrel_nodes_child_troubleshooting/troubleSolution", {
      networkDevice: this.#node,
      templateToRender,
    });
  }
}
