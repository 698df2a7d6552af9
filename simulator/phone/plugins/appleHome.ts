/*
 * Simulates adding the router to Apple Home. Which Homes exist, which lack a hub and whether the
 * app may see them is state that is read anew at each use, so a change takes effect at the next
 * call. Pairing combines it with the router's own pairing data: the Home is checked, the overlay
 * time passes, and then a planned failure, the reach and the proof are tested before the router
 * counts as paired.
 */
import { featureState } from "../../featureState";
import { pairingOf } from "../../router/actions/homekit";
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

/** The time that the user spends in the system's overlay */
const overlayTime = 4000;

export const appleHomeOf = featureState("appleHome", (_phone: object) => ({
  isAllowed: true,
  homes: ["My Home"],
  withoutHub: [] as string[],
  /** The text with which the next pairing fails */
  failure: undefined as string | undefined,
  /** The Home that the router was added to last */
  routerHome: undefined as string | undefined,
  isLogging: false,
}));

export function appleHome(phone: Phone): Plugin {
  const state = () => appleHomeOf(phone);

  function homes(): string[] {
    if (!state().isAllowed) throw new Error("the app may not use Apple Home data");
    // This is the state's own list and not a copy; addDefaultHomeWithCompletion relies on that
    // when it pushes a name.
    return state().homes;
  }

  /** Only a single Home needs no name. */
  function homeWithHub(name?: string | null): string {
    // With one Home a missing name stands for that Home; with none or several it stays undefined
    // and ends in the error below.
    const home = name ?? (homes().length === 1 ? homes()[0] : undefined);
    if (home === undefined || !homes().includes(home)) throw new Error("no such Home");
    if (state().withoutHub.includes(home)) throw new Error("the Home has no hub");
    return home;
  }

  function stopLogging(): void {
    state().isLogging = false;
  }

  return {
    init: () => (state().isAllowed ? "allowed" : "denied"),
    hasHomekitAuthorization: () => state().isAllowed,
    getListOfHomeManagerHomes: homes,
    atLeastOneHomeExists: () => homes().length > 0,
    addDefaultHomeWithCompletion: (name: string) => void homes().push(name),
    supportsAddingNetworkRouter: (name?: string | null) => void homeWithHub(name),
    async configureRouter(payload: string, token: string, name?: string | null) {
      const { router, clock } = phone.world;
      const home = homeWithHub(name);
      await clock.sleep(overlayTime);
      // Read only after the overlay, so a failure set while it is open still counts. It is cleared
      // at once and therefore spoils a single attempt.
      const { failure } = state();
      state().failure = undefined;
      if (failure) throw new Error(failure);
      const pairing = pairingOf(router);
      const isInReach = phone.world.routersOn(phone.wifi).includes(router);
      if (!isInReach || !router.settings.homekit.isEnabled) throw new Error("the accessory was not found");
      // The test for a missing token is needed because pairing.token is undefined after a pairing,
      // and an undefined token would otherwise match it.
      if (payload !== pairing.setupPayload || !token || token !== pairing.token)
        throw new Error("the accessory refused the proof of ownership");
      // A token serves one successful pairing. Attempts that fail above leave it in place, so the
      // app can try again with it.
      pairing.token = undefined;
      router.settings.homekit.isPaired = true;
      state().routerHome = home;
    },
    openHomeApp: () => void phone.visit("the Home app"),
    enableLogging: new Subscription(() => {
      state().isLogging = true;
      return stopLogging;
    }),
    disableLogging: stopLogging,
  };
}
