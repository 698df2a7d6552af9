import { vrex } from "../../corvex-lib/corvex-vrex";
import { maskText, obscureField } from "../../libs/log/mask";
import { findMint, type Send } from "../../plugins/mint";
import type { Application } from "../../runtime/application";
import { setCrashReporter } from "../../runtime/failures";
import type { Sandbox } from "../../runtime/sandbox";
import { getActiveView, getLastView } from "../../runtime/screens";
import { settings } from "../../runtime/settings";
import { currentLanguage } from "../../runtime/text/languages";
import { isFailure } from "../../vrex-js/failure";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    mintReport: MintReport;
  }
}

type Fields = Record<string, unknown>;

const userId = () => window.device?.uuid ?? "";

/**
 * The one channel for usage and crash reports. In a plain browser every operation does nothing. Operations are
 * bound, so they can be handed out as callbacks.
 */
export class MintReport {
  #sandbox: Sandbox | undefined;
  #send: Send | undefined;

  initialize(app: Application): void {
    this.#sandbox = app.sandbox;
    this.init();
    app.sandbox.mintReport = this;
  }

  readonly init = (): void => {
    this.#send = findMint();
    if (!this.#send) return;
    this.#send("startSession", settings.reports.collector, settings.reports.token);
    this.#send("setUserIdentifier", userId());
    this.#reportCrashes();
  };

  readonly logEvent = (name: string, data?: Fields): void => this.#log("Event", name, data);
  readonly logView = (name: string, data?: Fields): void => this.#log("View", name, data);

  readonly leaveBreadcrumb = (text: string): void => this.#send?.("leaveBreadcrumb", maskText(text));

  /** A field of crash reports */
  readonly addExtraData = (name: string, value: unknown): void =>
    this.#send?.("addExtraData", name, maskText(String(value ?? "undefined")));

  /** Sends what waits: the app may be about to end. */
  readonly sendReport = (): void => this.#send?.("flush");

  #log(kind: "Event" | "View", name: string, data: Fields = {}): void {
    if (!this.#send) return;
    const fields = { ...fit(data), ...this.#defaultData() };
    console.log(`Mint log ${kind}: ${name} : ${new Date().toUTCString()}`, `UId: ${userId()}`, fields);
    this.#send(`log${kind}`, name, fields);
  }

  /** What every report says, whatever it is about. */
  #defaultData(): Fields {
    const sandbox = this.#sandbox;
    const router = vrex.cache.deviceInfo ?? sandbox?.discoveredRouters?.getLocal()?.info;
    const {
      modelNumber = "?",
      hardwareVersion = "?",
      firmwareVersion = "?",
      serialNumber = "?",
    } = router ?? {};
    const { wifi, data, none } = sandbox?.connectivity?.getConnection() ?? {};
    return {
      router_model: `${modelNumber} (v.${hardwareVersion})`,
      firmwareVersion,
      serialNumber,
      timestamp: Date.now(),
      currentView: getActiveView()?.path,
      previousView: getLastView()?.path,
      language: currentLanguage(),
      loginType: sandbox?.connectivity?.getCredentials().loginType || "unknown",
      connection: wifi ? "wifi" : data ? "LTE" : none ? "none" : "unknown",
    };
  }

  /** The SDK's own handler, installed before this one, sends the crash; this adds what the app was doing. */
  #reportCrashes(): void {
    const before = window.onerror;
    const hook: OnErrorEventHandlerNonNull = (
      event,
      source,
      line,
      _column,
      error?: Error & { traces?: unknown },
    ) => {
      for (const [name, value] of Object.entries(this.#defaultData())) this.addExtraData(name, value);
      const isOfLibrary = error?.name === "CorvexLibException";
      if (isOfLibrary && error.traces) this.addExtraData("traces", error.traces);
      const message = isOfLibrary ? error.message : event;
      console.error("Mint Log Error", `UId: ${userId()}`, message, source, line);
      if (error) this.leaveBreadcrumb(error.stack ?? "");
      return before?.call(window, message, source, line);
    };
    window.onerror = hook;

    let isReporting = false;
    const report = (error: unknown) => {
      // A failed request is no crash. Reporting reads storage, whose failure would be reported in turn.
      if (!(error instanceof Error) || isFailure(error) || isReporting) return;
      isReporting = true;
      try {
        hook(maskText(error.message), undefined, undefined, undefined, error);
      } finally {
        isReporting = false;
      }
    };
    setCrashReporter(report);
    window.addEventListener("unhandledrejection", ({ reason }) => report(reason));
  }
}

/** A copy without secrets and, since iPhones refuse it, without null. */
function fit(data: Fields): Fields {
  try {
    return JSON.parse(
      JSON.stringify(data, (name, value) => (value === null ? "null" : obscureField(name, value))),
    );
  } catch {
    return { error: "JSON PARSE ERROR" };
  }
}

/** Exists from the start, for modules that load before the extensions. */
export const mintReport = new MintReport();
