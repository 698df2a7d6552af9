import type { Application } from "../../runtime/application";
import { globalEvent } from "../../runtime/globalEvent";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import { session } from "../../runtime/store";
import { setupMachine } from "../../shared/machines/setupMachine";
import type { UserCredentials } from "../connectivity/credentials";
import type { Grant, LoggedIn, TokenAnswer } from "./contract";
import { isPasswordRequirementError } from "./passwordRequirement";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    authentication: Authentication;
  }
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A sign-in is complete: the router and its devices are known. */
    login: [];
    /** The user signs out. Everybody ends their own work; the app restarts. */
    logout: [];
    /** A token of the cloud has been taken in. */
    sessionTokenLoaded: [];
    /** The iPhone's host has signed in for a remembered phone, or has failed to. */
    loginWithSignatureResult: [result: { success?: TokenAnswer; error?: object }];
    /** A setup through the router's own web pages is over. */
    setupCompleted: [];
    "ratings:enable": [];
    "ratings:session": [];
  }
}

const modules = {
  automatic: new Lazy(() => import("./automatic")),
  local: new Lazy(() => import("./local")),
  cloud: new Lazy(() => import("./cloud")),
  tokens: new Lazy(() => import("./tokens")),
  issuer: new Lazy(() => import("./issuer")),
  cloudCredentials: new Lazy(() => import("./cloudCredentials")),
  networks: new Lazy(() => import("./networks")),
  finish: new Lazy(() => import("./finish")),
};

/**
 * Signs in, completes a sign-in and signs out; nobody else does. Everything that fails rejects with a `Failure`. A
 * password that was refused is not sent again until the user types it again.
 *
 * This is the face. The work comes with its first use.
 */
export class Authentication {
  readonly sandbox: Sandbox;
  loggedIn: LoggedIn = false;
  /** The dashboard already shows the answers of an earlier run. */
  fromCache = false;
  /** An interrupted setup is to be taken up again. */
  resumingSetup = false;
  /** The code screens are shown: no automatic sign-in runs meanwhile. */
  awaitsCode = false;
  /** A setup through the router's own web pages has ended in this run. */
  setup = false;
  /** Failed sign-ins since the last good one, for the reports */
  readonly errors = { local: 0, cloud: 0 };

  /** The user has signed out, and the app is about to restart: late answers must not complete a sign-in. */
  isOver = false;
  #authorizing: Promise<void> | undefined;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
  }

  readonly init = (): void => {
    this.loggedIn = false;
    globalEvent.on("setupCompleted", this.#noteSetup);
    document.addEventListener("loginWithSignatureResult", this.#passOn);
  };

  /** Signs in with what is stored, or opens the sign-in screens. Concurrent calls share one attempt. */
  readonly authorize = (): Promise<void> => {
    this.#authorizing ??= modules.automatic
      .use(({ authorize }) => authorize(this))
      .finally(() => {
        this.#authorizing = undefined;
      });
    return this.#authorizing;
  };

  /** The same, once it is clear that the phone has a connection. */
  readonly auto = (type?: "local" | "cloud" | "notLoggedIn"): Promise<void> =>
    modules.automatic.use(({ auto }) => auto(this, type));

  /** Without credentials: with the password in `checkAdminPasswordModel`. The caller shows a failure. */
  readonly localStartup = (credentials?: UserCredentials, isOmitPasswordCheck = false): Promise<void> =>
    modules.local.use(({ localStartup }) => localStartup(this, credentials, isOmitPasswordCheck));

  /** Only finds out whether the router takes the password, and keeps it. */
  readonly local = (credentials?: UserCredentials): Promise<void> =>
    modules.local.use(({ local }) => local(this, credentials));

  /**
   * Signs in to the account, then finds its network and goes on there. With `addPhone`, or when the account wants a
   * code, the next screen goes on instead. Fails with `error` "mfa_required" where a code is wanted.
   */
  readonly cloudStartup = (credentials?: UserCredentials, addPhone = false): Promise<void> =>
    modules.cloud.use(({ cloudStartup }) => cloudStartup(this, credentials, addPhone));

  /** Loads what a sign-in to the account needs, ahead of its use. */
  readonly preloadCloud = (): void => modules.cloud.run(() => {});

  /** Signs in to the account and does no more. */
  readonly cloud = (credentials?: UserCredentials): Promise<void> =>
    modules.cloud.use(({ cloud }) => cloud(this, credentials));

  /** Gets and stores a new token. */
  readonly cloudLogin = (credentials?: UserCredentials, hideSpinner = false): Promise<string> =>
    modules.cloud.use(({ cloudLogin }) => cloudLogin(this, credentials, hideSpinner));

  /** The same behind the screens, for a user who is signed in. */
  readonly renewToken = (): Promise<void> => modules.cloud.use(({ renewToken }) => renewToken(this));

  /** After a long absence: whether the sign-in still holds. Fails when there is no answer. */
  readonly askOnReturn = (): Promise<void> => modules.issuer.use(({ askOnReturn }) => askOnReturn(this));

  /** Asks for tokens. They are not stored. */
  readonly oauthToken = (grant: Grant): Promise<TokenAnswer> =>
    modules.tokens.use(({ oauthToken }) => oauthToken(this.sandbox, grant));

  /** Stores tokens: the user is signed in. */
  readonly setCloudCredentials = (
    credentials: UserCredentials | undefined,
    answer: TokenAnswer | string,
  ): Promise<void> =>
    modules.cloudCredentials.use(({ setCloudCredentials }) => setCloudCredentials(this, credentials, answer));

  readonly revokeTokens = (): Promise<void> =>
    modules.tokens.use(({ revokeTokens }) => revokeTokens(this.sandbox));

  /** After a cloud sign-in: finds the network to manage and completes the sign-in, or lets the user choose. */
  readonly checkNetworks = (): Promise<void> =>
    modules.networks.use(({ checkNetworks }) => checkNetworks(this));

  /** Reads the router, announces the sign-in and leads on to the dashboard. */
  readonly finish = (shouldGoHome: boolean): Promise<void> =>
    modules.finish.use(({ finish }) => finish(this, shouldGoHome));

  /** Hands over to a setup that was interrupted, and keeps the iPhone's host informed. */
  readonly resumeSetup = (): void => {
    const { hideWebview, sendStatusToNative } = this.sandbox.nativeCommunicationsManager;
    globalEvent.emit("finishStartup");
    setupMachine.event.once("QUITRESUME", hideWebview);
    const stop = setupMachine.event.once("READY", () => sendStatusToNative("resumeSetup"));
    setupMachine.send("DISCOVER");
    stop();
  };

  readonly isPasswordRequirementError = isPasswordRequirementError;

  readonly setLoggedIn = (type: LoggedIn): void => {
    this.loggedIn = type;
    // Screens look different for the two ways of signing in.
    for (const one of ["local", "cloud"]) document.body.classList.toggle(`${one}-login`, type === one);
    const { connectivity } = this.sandbox;
    connectivity.loggedIn = type;
    if (connectivity.iceMachine) connectivity.iceMachine.context["isLoggedIn"] = type;
  };

  /** The user does not want the router at home in the account; holds until the next log-out. */
  readonly skipAssociate = (skip: unknown): void => session.set("shouldSkipAssociate", String(skip));

  /** Nothing of the sign-in stays in memory either, should the restart that follows be late. */
  readonly logout = (): void => {
    this.isOver = true;
    this.setup = false;
    this.loggedIn = false;
    const { core, accountModel } = this.sandbox.sharedModels;
    core?.adminPasswordModel.clearAttributes();
    core?.checkAdminPasswordModel.clearAttributes();
    accountModel?.cloudLogin.clearAttributes();
    this.sandbox.connectivity.stopListenToWiFiChanges();
    this.sandbox.mintReport.logEvent("Logout");
    globalEvent.emit("logout");
  };

  readonly #noteSetup = () => {
    this.setup = true;
  };

  readonly #passOn = (event: Event) =>
    globalEvent.emit("loginWithSignatureResult", event as Event & { success?: TokenAnswer; error?: object });
}

export const authentication = {
  initialize(app: Application): void {
    app.sandbox.authentication = new Authentication(app.sandbox);
  },
};
