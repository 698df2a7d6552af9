import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import { Router } from "../router/router";
import { SecretWatch } from "../router/secretWatch";
import type { World } from "../world";

/** The provider's router, of another make and with the modem in it. It knows none of the app's requests. */
class OldRouter extends Router {
  readonly #watch = new SecretWatch(this);

  override get hostName(): undefined {
    return undefined;
  }

  override get isOnline(): boolean {
    return this.state === "on" && this.world.internet.up;
  }

  override async receive({ headers }: HttpRequest): Promise<HttpResponse> {
    this.#watch.checkHeader(new Headers(headers).get("X-VREX-Authorization") ?? undefined);
    return { status: 404, headers: { "content-type": "text/html" }, body: "<h1>Not found</h1>" };
  }
}

/** A home whose old router runs on, with the phone on its Wi-Fi. Of two networks with one name the phone takes its. */
export function keepOldRouter(world: World): void {
  const router = new OldRouter(world, {
    wifi: { name: "Old Harbour", password: "rusty-anchor-1987" },
    guestWifi: { name: "Old Harbour guests", password: "welcome-aboard" },
    router: {
      address: "192.168.1.1",
      adminPassword: "Rusty-1987!",
      passwordHint: "",
      recoveryKey: "19870",
    },
    nodes: [{ name: "Old router", modelNumber: "B7", serialNumber: "B7-1987-0042" }],
    devices: [{ name: "Maya's phone", kind: "smartphone", system: "Android 14", isPhone: true }],
  });
  // The modem's cable is for the new one.
  router.isCablePlugged = false;
  world.routers.unshift(router);
  world.phone.joinAsUser(router.networkName);
}
