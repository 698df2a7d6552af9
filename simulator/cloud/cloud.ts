import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import type { World } from "../world";

/** The maker's cloud. */
export class Cloud {
  readonly host = "cloud.vantrel.example";
  readonly #world: World;

  constructor(world: World) {
    this.#world = world;
  }

  async receive(request: HttpRequest): Promise<HttpResponse> {
    const { pathname } = new URL(request.url);
    this.#world.log.add("cloud", `${request.method} ${pathname}`);
    return { status: 404, headers: {}, body: JSON.stringify({ errors: [{ error: { code: "NOT_FOUND" } }] }) };
  }
}
