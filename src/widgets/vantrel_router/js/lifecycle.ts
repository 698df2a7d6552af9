import { isHostInFront } from "../../../extensions/hostScreen";
import { EditWatch } from "../../../runtime/editWatch";
import { reportFailure } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { drawAfresh, getActiveView, shown } from "../../../runtime/screens";
import { type Failure, failureOf } from "../../../vrex-js/failure";
import { readRouterData } from "./routerData";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    onPause: [];
    onResume: [];
    clearHomekitErrors: [];
    /** A connection error has ended. */
    "connectivity:clear": [];
    /** True while a system dialog raises pauses and resumes of its own. */
    stopOnResumeEvent: [stop: boolean];
  }
}

const shortAbsence = 120_000;
const tokenLife = 7_200_000;
const networkChangeWait = 1000;
const signInPause = 5000;
const noScreenLimit = 15_000;
/** They keep the answer that is being read. */
const helpScreens = /^vantrel_help|\/helpInfo$/;

/** One return to the app. It ends with the next pause or return. */
interface Resume {
  at: number;
  /** Milliseconds since the pause; not a number without one. */
  away: number;
  isAnnounced: boolean;
  /** Path of the screen to which the user came back */
  screen: string;
}

/** What happens when the app goes to the background and comes back. */
export class Lifecycle {
  readonly #sandbox: Sandbox;
  /** The setup machine drives the screens. */
  isInSetup = false;
  #pausedAt = Number.NaN;
  readonly #edits = new EditWatch();
  #isInterrupted = false;
  #ignoresResume = false;
  #resume: Resume | undefined;
  #signInRetry: ReturnType<typeof setTimeout> | undefined;
  #noScreenTimer: ReturnType<typeof setTimeout> | undefined;
  #stopWaitingForClear: (() => void) | undefined;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  listen(): void {
    document.addEventListener("pause", () => this.onPause());
    document.addEventListener("resume", () => void this.onResume());
    this.#edits.listen();
    globalEvent.on("uiInterruptionStarted", () => {
      this.#isInterrupted = true;
    });
    globalEvent.on("uiInterruptionFinished", () => {
      this.#isInterrupted = false;
    });
    globalEvent.on("stopOnResumeEvent", (stop) => {
      this.#ignoresResume = stop;
    });
  }

  onPause(): void {
    this.#pausedAt = Date.now();
    if (this.isInSetup) return;
    const { connectivity, mintReport } = this.#sandbox;
    this.#begin(undefined);
    connectivity.stopListenToWiFiChanges();
    connectivity.onPause();
    mintReport.sendReport();
    mintReport.leaveBreadcrumb(`onPause: ${this.#pausedAt}`);
    globalEvent.emit("onPause");
  }

  async onResume(): Promise<void> {
    if (this.#ignoresResume) {
      console.warn("stopping onResume event");
      return;
    }
    const at = Date.now();
    const resume: Resume = { at, away: at - this.#pausedAt, isAnnounced: false, screen: shown.path };
    if (this.isInSetup) {
      this.#refreshScreen(resume);
      return;
    }
    this.#begin(resume);
    const { connectivity, mintReport } = this.#sandbox;
    connectivity.listenToWiFiChanges();
    mintReport.leaveBreadcrumb(`onResume: ${at}`);
    globalEvent.emit("clearHomekitErrors");
    const isUndisturbed = this.#isInterrupted && getActiveView()?.view?.bypassResumeLogic;
    // The live view of the motion screen keeps its own connection.
    if (isUndisturbed || shown.path === "vantrel_monitoring") {
      this.#announce(resume);
      return;
    }
    connectivity.startListening();
    if (this.#sandbox.device.os === "ios") this.#watchForScreen();
    await networkChangeOr(networkChangeWait);
    await this.#checkSignIn(resume);
  }

  /** Whatever the return before it still waits for is over. */
  #begin(resume: Resume | undefined): void {
    this.#resume = resume;
    clearTimeout(this.#signInRetry);
    clearTimeout(this.#noScreenTimer);
    this.#stopWaitingForClear?.();
    this.#stopWaitingForClear = undefined;
  }

  /** The sign-in must still hold before anything is refreshed. */
  async #checkSignIn(resume: Resume): Promise<void> {
    if (resume !== this.#resume) return;
    const { connectivity, authentication, nativeCommunicationsManager } = this.#sandbox;
    if (!authentication.loggedIn) {
      await connectivity.checkForVrexRouter().catch(() => {});
    } else if (authentication.loggedIn === "local") {
      if (!connectivity.checkRouterSerialNumber()) {
        connectivity.failNetworkChanged();
        this.#giveUp(resume);
        return;
      }
    } else {
      const { tokenTimestamp = 0 } = connectivity.getCredentials();
      // An iPhone's host renews its tokens itself.
      const isOld = !nativeCommunicationsManager.getVersion() && resume.at - tokenTimestamp > tokenLife;
      try {
        if (isOld) await authentication.askOnReturn();
      } catch (error) {
        if (resume === this.#resume) this.#tryAgain(failureOf(error), resume);
        return;
      }
      if (!authentication.loggedIn) {
        this.#giveUp(resume);
        return;
      }
      // An earlier attempt may have failed for lack of a connection.
      for (const name of ["noWanConnection", "cloudUnavailable"]) connectivity.clearAlertUI(name);
    }
    await this.#refresh(resume);
  }

  #tryAgain(failure: Failure, resume: Resume): void {
    this.#giveUp(resume);
    // Whoever answers, if only with a failure of its own, has been reached.
    if (failure.status) this.#sandbox.connectivity.manageAlertView("cloudUnavailable");
    else this.#sandbox.connectivity.failWanConnection();
    this.#signInRetry = setTimeout(() => void this.#checkSignIn(resume), signInPause);
  }

  async #refresh(resume: Resume): Promise<void> {
    if (resume !== this.#resume) return;
    const { connectivity, authentication, uiInterface, nativeCommunicationsManager } = this.#sandbox;
    if (shown.path) clearTimeout(this.#noScreenTimer);
    this.#stopWaitingForClear?.();
    this.#stopWaitingForClear = undefined;
    if (connectivity.inErrorState) {
      uiInterface.hideSpinner();
      this.#stopWaitingForClear = globalEvent.on("connectivity:clear", () => void this.#refresh(resume));
      connectivity.onResume();
      return;
    }
    if (resume.away > shortAbsence && authentication.loggedIn && !nativeCommunicationsManager.getVersion()) {
      await readRouterData();
    }
    if (resume !== this.#resume) return;
    this.#refreshScreen(resume);
    this.#announce(resume);
  }

  /** Brings the screen up to date, but never one on which the user may still be writing. */
  #refreshScreen({ at, away, screen }: Resume): void {
    const isBeingEdited = this.#edits.hasUnsavedEdits(at);
    const view = getActiveView()?.view;
    // The user may have opened another one since: that is new already.
    if (shown.path !== screen || isBeingEdited || away < shortAbsence) return;
    if (!view || helpScreens.test(shown.path)) return;
    if (view.onResume) view.onResume();
    else drawAfresh(view);
  }

  #announce(resume: Resume): void {
    const { connectivity, uiInterface } = this.#sandbox;
    connectivity.onResume({ isEditing: this.#edits.isEditing });
    this.#sandbox.notifications?.onResume();
    if (resume.isAnnounced) return;
    resume.isAnnounced = true;
    globalEvent.emit("onResume");
    connectivity.hasResumed = true;
    uiInterface.hideSpinner();
  }

  #giveUp(resume: Resume): void {
    console.warn("RESUME", "fail");
    this.#sandbox.uiInterface.hideSpinner();
    if (resume.isAnnounced) return;
    resume.isAnnounced = true;
    globalEvent.emit("onResume");
  }

  /** The iOS host may come back to a web view that shows nothing. */
  #watchForScreen(): void {
    this.#noScreenTimer = setTimeout(() => {
      if (shown.path || isHostInFront()) return;
      const message = "NO CURRENT PATH AFTER 15 SECONDS: reloading the app";
      this.#sandbox.mintReport.logEvent(message);
      reportFailure(message, "");
      globalEvent.emit("restartApp");
    }, noScreenLimit);
  }
}

/** A changed network is known before the sign-in is checked on it. */
function networkChangeOr(wait: number): Promise<void> {
  return new Promise((resolve) => {
    const finish = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(finish, wait);
    const stop = globalEvent.on("networkChange", finish);
  });
}
