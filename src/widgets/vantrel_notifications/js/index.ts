import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import * as v from "valibot";
import type { ToggleResult } from "../../../extensions/notifications/events";
import {
  TOGGLE_STATE,
  type ToggleState,
  UNFINISHED_OPTIN,
} from "../../../extensions/notifications/notificationStrings";
import { readEnabledCheck } from "../../../extensions/notifications/subscriptions";
import { cannotTell, failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { messageOf } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { inTime } from "../../../runtime/inTime";
import { sleep } from "../../../runtime/sleep";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { createToggles, type Toggle } from "./toggles";

const answerTimeout = 40_000;
/** After a return to the app the switches still show what was read before: the spinner only hints at the new read. */
const resumeTime = 1200;
const Seen = v.object({ seen: v.boolean() });

/** One switch for each kind of notification. A switch shows what the cloud has confirmed. */
export class NotificationSettings extends PageBaseView {
  override viewName = "index";
  override headerText = "Notifications";
  override restart = true;
  override events = {
    "change .switch": (_: Event, input: HTMLElement) => {
      const toggle = this.#toggles.find(({ kind }) => kind === input.dataset["notificationType"]);
      if (toggle) void this.#notificationToggle(toggle);
    },
    "tap .readAgain": () => {
      this.hideFailMsg();
      void this.#load();
    },
  };
  #toggles: Toggle[] = [];
  #hasReadFailed = false;
  /** The results so far of each change. One comes for each type, and all carry the change's own list of types. */
  readonly #answers = new WeakMap<object, ToggleState[]>();

  get #functions() {
    return this.sandbox.notifications.notificationFunctions;
  }

  override beforeRender(): void {
    this.#toggles = createToggles(this.sandbox.connectivity.isNode());
    this.#hasReadFailed = false;
  }

  override listen(): void {
    this.listenTo(globalEvent, "notifications.networkToggleOperationEnd", (result) =>
      this.#takeAnswer(result),
    );
    this.listenTo(globalEvent, "onResume", () => void this.#load(resumeTime));
  }

  override afterOpen(): void {
    const toggles = this.#toggles;
    this.whenClosed(() => {
      for (const { timeout } of toggles) clearTimeout(timeout);
    });
    void this.#load();
  }

  /** The screen reads again at every return to the app, so a long absence needs no rebuild. */
  override onResume(): void {}

  override content() {
    return html`
      <p class="sectionTitle">${t("Send me notifications on this device when:")}</p>
      <div class="card">${this.#toggles.map(toggleRow)}</div>
      ${this.#hasReadFailed ? html`<button class="button readAgain">${t("Try again")}</button>` : nothing}
    `;
  }

  async #load(longestSpinner = answerTimeout): Promise<void> {
    const toggles = this.#toggles;
    if (this.#functions.hasIssuedSmartDeviceId()) {
      // The cloud tells what is on without the push client, which may take long or fail.
      const registering = this.#functions.mayISubscribeToNotifications()
        ? undefined
        : this.#functions.enableNotificationsStack().catch(() => undefined);
      const closed = new Promise<void>((resolve) => this.whenClosed(resolve));
      await this.sandbox.uiInterface.during("", () =>
        Promise.race([this.#read(toggles), closed, sleep(longestSpinner)]),
      );
      // The phone may have got a new id, for which other switches are on.
      void registering?.then((id) => (id && this.#shows(toggles[0]) ? this.#read(toggles) : undefined));
    }
    const record = await this.sandbox.storage.get("notificationNativeAlertSeen", Seen).catch(() => undefined);
    // The check tells the user by itself.
    if (!record?.seen && this.#shows(toggles[0])) await this.#functions.checkPushPermission().catch(() => {});
  }

  async #read(toggles: readonly Toggle[]): Promise<void> {
    // The message of a failed read stays until the switches are true.
    if (!this.#hasReadFailed) this.hideFailMsg();
    try {
      // The cloud client alone would wait for a silent cloud more than twice as long.
      await inTime(this.#readSwitches(toggles), answerTimeout);
    } catch (error) {
      console.warn("Notifications::widget::Failed identifying toggle status", messageOf(error));
      if (!this.#shows(toggles[0])) return;
      this.#hasReadFailed = true;
      this.showFailMsg(t("We couldn't load your notification settings. Please try again."));
    }
  }

  async #readSwitches(toggles: readonly Toggle[]): Promise<void> {
    const isEnabled = await readEnabledCheck(this.sandbox);
    // One failed read ends the wait; the other switches are still set when their answers come.
    await Promise.all(
      toggles.map(async (toggle) => {
        const { lastChange, isPending } = toggle;
        const isOn = (await Promise.all(toggle.types.map(isEnabled))).every(Boolean);
        if (!isPending && toggle.lastChange === lastChange) toggle.isOn = isOn;
        this.update();
      }),
    );
    if (!this.#hasReadFailed || !this.#shows(toggles[0])) return;
    this.#hasReadFailed = false;
    this.hideFailMsg();
    this.update();
  }

  async #notificationToggle(toggle: Toggle): Promise<void> {
    if (toggle.isPending) return;
    // From now on the switches alone say what is wanted.
    local.remove(UNFINISHED_OPTIN);
    const types = [...toggle.types];
    toggle.lastChange = types;
    toggle.isPending = true;
    this.hideFailMsg();
    this.update();
    try {
      if (!this.#functions.hasIssuedSmartDeviceId()) await this.#functions.enableNotificationsStack();
    } catch (error) {
      console.warn("the phone was not registered for notifications", messageOf(error));
      this.#fail(toggle);
      return;
    }
    if (toggle.isOn) globalEvent.emit("notifications.disableCurrentNetwork", null, types);
    else globalEvent.emit("notifications.enableCurrentNetwork", { isSilentFail: false }, types);
    if (this.#shows(toggle))
      toggle.timeout = setTimeout(() => this.#fail(toggle, cannotTell()), answerTimeout);
  }

  /** Also for changes that began elsewhere: the opt-in, or the button of a motion alert. */
  #takeAnswer({
    authorizedEvents: change,
    registrationActionsConfirmation: state,
    failure,
    networkId,
  }: ToggleResult): void {
    if (networkId !== this.sandbox.connectivity.getCredentials().networkId) return;
    const answers = [...(this.#answers.get(change) ?? []), state];
    this.#answers.set(change, answers);
    for (const toggle of this.#toggles.filter(({ types }) => change.includes(types[0]))) {
      // A late answer to an earlier tap says nothing about the one under way.
      if (toggle.isPending && toggle.lastChange !== change) continue;
      if (answers.includes(TOGGLE_STATE.UNKNOWN_ERROR)) {
        if (toggle.isPending) this.#fail(toggle, failedWriteMessage(failure));
      } else if (answers.length === change.length) {
        // The answer may come after the timeout's message.
        if (!toggle.isPending && toggle.lastChange === change) this.hideFailMsg();
        // A read that began before this change must not undo it.
        toggle.lastChange = change;
        toggle.isOn = state === TOGGLE_STATE.ON;
        this.#settle(toggle);
      }
    }
  }

  #fail(toggle: Toggle, message?: string): void {
    this.#settle(toggle);
    if (this.#shows(toggle)) this.showFailMsg(message);
  }

  #settle(toggle: Toggle): void {
    clearTimeout(toggle.timeout);
    toggle.isPending = false;
    this.update();
  }

  /** False once the screen is left, and for the switches of an earlier visit. */
  #shows(toggle: Toggle | undefined): boolean {
    return this.isOpen && this.#toggles.some((shown) => shown === toggle);
  }
}

function toggleRow({ kind, label, isOn, isPending }: Toggle) {
  const title = html`${t(label)}${kind === "wan" ? html` <span class="tag">${t("Beta")}</span>` : nothing}`;
  const control = isPending
    ? html`<span class="pending" role="status" aria-label=${t("Please wait")}><span class="spinner spinnerInline"></span></span>`
    : html`<input type="checkbox" role="switch" class="switch" data-notification-type=${kind} .checked=${live(isOn)} />`;
  return row({ title, control });
}
