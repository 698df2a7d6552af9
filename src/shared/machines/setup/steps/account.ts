/*
 * Takes the user from choosing an account to a node that is linked to it, or along the route that
 * uses the router's own password. The sign-in screens meet at `provision`, whose success passes
 * through `linked` and, after 1000 ms, on to `askWifi`. A failed link asks the user again, and the
 * answer decides between another try, the setup Wi-Fi and `withoutAccount`. That last route leaves
 * this table for the setup Wi-Fi states, comes back at `setRouterPassword` and also ends at
 * `askWifi`.
 */
import type { Steps } from "../table";

/**
 * Sets nothing, so going back to this screen leaves the flags of the context as they are.
 */
const createAccount = { target: "createAccount" } as const;
/**
 * `provision` sets `resumeAt`, and from then on `saveSetup` has something to write.
 */
const signedIn = { target: "provision" } as const;
/**
 * `withoutAccount` sets `isWithoutAccount`. While `resumeAt` is unset, BACK on the setup Wi-Fi
 * screen finds `returnTo` "login", clears that flag and shows the login again, even when the user
 * came from `createAccount`.
 */
const ADMINLOGIN = { target: "withoutAccount", set: { returnTo: "login" } } as const;

/** The account and the node's link to it, or the router's own password in its place */
export const account = {
  createAccount: {
    on: {
      ADDPHONE: { target: "addPhoneNumber" },
      LOGIN: { target: "login" },
      DONE: signedIn,
      ADMINLOGIN,
      // Over Bluetooth nothing has changed the node yet.
      BACK: { when: { isBluetoothSetup: true }, target: "doneBooting" },
    },
  },
  login: {
    on: {
      DONE: signedIn,
      FORGOTPASSWORD: { target: "forgotPassword" },
      CREATEACCOUNT: createAccount,
      signup: createAccount,
      ADMINLOGIN,
      BACK: createAccount,
    },
  },
  forgotPassword: { on: { signup: createAccount, signUp: createAccount, BACK: { target: "login" } } },
  addPhoneNumber: { on: { DONE: signedIn, BACK: createAccount } },

  provision: {
    set: { resumeAt: "provision" },
    request: "runProvision",
    failed: { target: "provisionError" },
    on: { FINISHED: { target: "linked" }, ERROR: { target: "provisionError" } },
  },
  /** The screen says "Your account is linked" meanwhile. */
  linked: {
    set: { resumeAt: "wifi" },
    entry: ["closeBluetooth"],
    emit: "finished",
    after: { 1000: { target: "askWifi" } },
  },
  provisionError: {
    emit: "error",
    request: "askToLinkAgain",
    done: [
      { guard: "isTrue", target: "provision" },
      { guard: "isLinkedButUnreached", target: "wifiSetup", set: { resumeAt: "wifi" } },
      { target: "withoutAccount" },
    ],
  },

  withoutAccount: {
    set: { isWithoutAccount: true },
    always: [{ when: { isWifiSetup: true }, target: "wifiSetupCheckConnection" }, { target: "wifiSetup" }],
  },
  setRouterPassword: { on: { setRouterPassword: { target: "afterSetRouterPassword" } } },
  afterSetRouterPassword: {
    set: { hasRouterPassword: true },
    request: "signInLocally",
    done: { target: "askWifi" },
    failed: { target: "askWifi" },
  },
} satisfies Steps;
