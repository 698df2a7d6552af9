import type { World } from "../world";
import type { FarEnd } from "./connection";
import { androidPhone, iPhone, type Routing } from "./phone";
import type { PluginFault } from "./plugin";

/** What can be ordered of the phone while the home runs. */
export const phoneOrders = {
  /** The app goes to the background. */
  phonePauses: ({ phone }: World) => phone.pause(),
  phoneResumes: ({ phone }: World) => phone.resume(),
  /**
   * The user has swiped it away, or the phone has ended it in the background for its memory. It starts when its page
   * loads next, with no more than the phone has stored.
   */
  appIsClosed: ({ phone }: World) => phone.events.emit("closed"),
  /** The hardware back key */
  phoneGoesBack: ({ phone }: World) => phone.pressBack(),
  /** The user closes the web page, or the other app, that lies over this one. */
  phoneClosesBrowser: ({ phone }: World) => phone.closeBrowser(),
  /** Its key store answers only after so many seconds. */
  phoneIsRestarted({ phone, clock }: World, { seconds }: { seconds: number }) {
    phone.secretsOpenAt = clock.now() + seconds * 1000;
  },
  /** Another phone, from the next load of the page on; an iPhone has a native host. */
  phoneBecomes({ phone }: World, { platform }: { platform: "Android" | "iPhone" }) {
    phone.device = platform === "iPhone" ? iPhone : androidPhone;
  },
  /** `cutout`: pixels of a notch. Without a hardware keyboard the soft one comes up. */
  phoneHas(
    { phone }: World,
    settings: Partial<
      Pick<typeof phone, "cutout" | "uses24Hour" | "mobileData" | "hardwareKeyboard" | "locale">
    >,
  ) {
    const { cutout, uses24Hour, mobileData, hardwareKeyboard, locale } = { ...phone, ...settings };
    Object.assign(phone, { cutout, uses24Hour, mobileData, hardwareKeyboard, locale });
  },
  /** A journey's soft keyboard makes the window lower, as most Android phones have it; a page alone cannot. */
  keyboardResizes({ phone }: World, { on }: { on: boolean }) {
    phone.keyboardResizes = on;
  },
  /** Which way its requests take while it is on Wi-Fi: see `Routing`. */
  phoneRoutes({ phone }: World, { by }: { by: Routing }) {
    phone.routing = by;
  },
  /** Requests `to` the router or the cloud, else to both, are slow or get lost. Without arguments all is well again. */
  connectionIs(
    { phone: { connections } }: World,
    {
      to,
      isSlow,
      loses,
      seed,
      goneFor = 0,
    }: { to?: FarEnd; isSlow?: boolean; loses?: number; seed?: number; goneFor?: number } = {},
  ) {
    for (const end of to ? [to] : (["router", "cloud"] as const)) {
      connections[end].become({ isSlow, loses, seed, gone: goneFor * 1000 });
    }
  },
  phoneSwitchesWifi: ({ phone }: World, { on }: { on: boolean }) => phone.switchRadio(on),
  /** A plugin goes missing (from the next load of the page on), fails or stays silent; without a fault it works. */
  plugin({ phone }: World, { service, fault }: { service: string; fault?: PluginFault }) {
    if (fault) phone.faults.set(service, fault);
    else phone.faults.delete(service);
  },
  /** The iPhone's native host sends a document event. */
  hostSends({ phone }: World, { event, fields }: { event: string; fields?: Record<string, unknown> }) {
    phone.host.send(event, fields);
  },
  /** From now on it takes the host `seconds` to replace a token that has run out. */
  hostRenews({ phone }: World, { seconds }: { seconds: number | "never" }) {
    phone.host.renewalTime = seconds === "never" ? Number.POSITIVE_INFINITY : seconds * 1000;
  },
};
