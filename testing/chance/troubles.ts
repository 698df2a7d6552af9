/*
 * Makes things go wrong during a walk, either by spoiling one request or by starting an outage. A
 * spoiled request is only noted at first; the wrapped transport stages it when a fitting request
 * passes. Outages act on the world at once, and those with an ending finish by the world's clock
 * or when end() is called, whichever comes first.
 */
import { orders } from "../../simulator/orders";
import type { Staged } from "../../simulator/staging";
import type { World } from "../../simulator/world";
import type { Dice } from "./dice";
import { nameOf, writesOf } from "./requests";

const losses: Record<string, Staged> = {
  "is refused": { result: "_ErrorUnexpected", status: 500 },
  "is lost": { cut: "request" },
  "loses its answer": { cut: "answer" },
  "is never answered": { silent: true },
  "is answered late": { delay: 8000 },
};

type Order = (world: World) => void;

/** Each with the order that ends it */
const outages: Record<string, [begin: Order, end?: Order]> = {
  "the internet is down": [orders.internetDown, orders.internetUp],
  "the cloud is down": [orders.cloudGoesDown, orders.cloudComesBack],
  "the router is silent": [orders.routerFallsSilent, orders.routerComesBack],
  "the router restarts": [orders.routerRestarts],
  "the connection is slow": [(world) => orders.connectionIs(world, { isSlow: true }), orders.connectionIs],
  "the tokens expire": [orders.tokensExpire],
  "the phone's Wi-Fi is off": [
    ({ phone }) => phone.switchRadio(false),
    ({ phone }) => phone.switchRadio(true),
  ],
  "the phone goes out, or comes home": [
    ({ phone, router }) => (phone.wifi ? phone.leave() : phone.joinAsUser(router.networkName)),
  ],
  "a device comes": [(world) => orders.deviceJoins(world, { name: "New watch" })],
  "a node is away": [
    ({ router }) => setPresent(router, "Office", false),
    ({ router }) => setPresent(router, "Office", true),
  ],
};

/**
 * Not every home has a node of this name; without it the outage changes nothing.
 */
function setPresent({ devices }: World["router"], name: string, isPresent: boolean): void {
  if (devices.find(name)) devices.setPresent(name, isPresent);
}

/** What goes wrong in the home during a walk. Each method returns what it did, in words. */
export class Troubles {
  readonly #world: World;
  readonly #dice: Dice;
  /**
   * At most one loss is pending, so a new one replaces one that has not struck yet.
   */
  #loss: { staged: Staged; hitsWrite: boolean } | undefined;
  readonly #endings = new Set<() => void>();

  constructor(world: World, dice: Dice) {
    this.#world = world;
    this.#dice = dice;
    const { transport } = world;
    world.transport = (target, request) => {
      // A loss meant for a write lets reads pass and stays pending until a request changes
      // something.
      if (this.#loss && (!this.#loss.hitsWrite || writesOf(request).length > 0)) {
        // Staged under the name of the request in hand, just before it is carried on, so the
        // failure meets this very request.
        world.staging.add(nameOf(request), this.#loss.staged);
        this.#loss = undefined;
      }
      return transport(target, request);
    };
  }

  loseRequest(): string {
    const [what, staged] = this.#dice.pick(Object.entries(losses));
    this.#loss = { staged, hitsWrite: this.#dice.chance(0.6) };
    return `the next ${this.#loss.hitsWrite ? "write" : "request"} ${what}`;
  }

  beginOutage(): string {
    const world = this.#world;
    // Without a router most outages have nothing to act on, so a lost request takes their place.
    if (world.routers.length === 0) return this.loseRequest();
    const [what, [begin, end]] = this.#dice.pick(Object.entries(outages));
    begin(world);
    if (!end) return what;
    const seconds = this.#dice.pick([3, 20, 90]);
    // Deleting returns true only the first time, so the outage is ended once, even if the timer
    // fires after end() has already run it.
    const ending = () => void (this.#endings.delete(ending) && end(world));
    this.#endings.add(ending);
    world.clock.after(seconds * 1000, ending);
    return `${what} for ${seconds} s`;
  }

  end(): void {
    this.#loss = undefined;
    this.#world.staging.clear();
    // Each ending removes itself from the set during the loop, which a Set allows without skipping
    // the others.
    for (const ending of this.#endings) ending();
  }
}
