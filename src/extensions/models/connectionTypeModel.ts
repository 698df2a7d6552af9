/*
 * Reads the router's WAN status and announces through global events whether the router works as a
 * bridge or repeater. A change of the detected type sets off the announcement, and a separate flag
 * leads to one log entry. Both handlers are attached in initialize.
 */
import type { WanStatus, WanType } from "../../corvex-lib/corvex-vrex/actions/router";
import { create } from "../../runtime/create";
import { globalEvent } from "../../runtime/globalEvent";
import { local } from "../../runtime/store";
import { services } from "../services";
import { VantrelModel } from "./vantrelModel";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    bridgeModeEnabled: [];
    bridgeModeDisabled: [];
  }
}

/**
 * Three fields also allow "", which the defaults use until a status has been read.
 */
type Status = Omit<WanStatus, "detectedWANType" | "wanStatus" | "wanIPv6Status"> & {
  detectedWANType: WanType | "";
  wanStatus: WanStatus["wanStatus"] | "";
  wanIPv6Status: WanStatus["wanStatus"] | "";
  /** The WAN address is not the router's own. */
  ignoreFakeVREXResponse: boolean;
};

/** How the router is connected to the internet at this moment. */
export class ConnectionType extends VantrelModel<Status> {
  override readonly getCommand = "/router/GetWANStatus";
  override defaults = (): Status => ({
    ignoreFakeVREXResponse: false,
    supportedWANTypes: [],
    isDetectingWANType: false,
    detectedWANType: "",
    wanStatus: "",
    wanIPv6Status: "",
    linkLocalIPv6Address: "",
    macAddress: "",
    supportedIPv6WANTypes: [],
    supportedWANCombinations: [],
  });

  override initialize(): void {
    super.initialize();
    this.on("complete", () => this.emit("complete.routerAdmin", this));
    // The last argument keeps "this" bound to the model, as the handler reads its attributes.
    this.on("change:detectedWANType", this.setDetectedWANType, this);
    // The flag starts as false, so its first change reports it; later changes go unlogged.
    this.once("change:ignoreFakeVREXResponse", this.addToMint, this);
  }

  /** Much of the app rests while another router does the router's work. */
  setDetectedWANType(): void {
    // Other types, "" included, emit bridgeModeDisabled, even when the type before was no bridge
    // either, so listeners must bear repeats.
    const isBridge = /^(Bridge|WirelessBridge|WirelessRepeater)$/.test(this.attributes.detectedWANType);
    globalEvent.emit(isBridge ? "bridgeModeEnabled" : "bridgeModeDisabled");
    local.set("motionSensingRestartedSource", "WANTypeChange");
  }

  addToMint(): void {
    const { ignoreFakeVREXResponse } = this.attributes;
    if (ignoreFakeVREXResponse) {
      services().mintReport?.logEvent("invalid IPv6 address", { ignoreFakeVREXResponse });
    }
  }
}

export const connectionTypeModel = create(ConnectionType);
