import {
  type ActionPath,
  baseUrl,
  type OutputOf,
  type RequestOf,
  type VrexAnswer,
} from "../../src/corvex-lib/corvex-vrex/actions";
import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import type { World } from "../world";
import { core } from "./actions/core";

/** Answers one action. The router's state changes as a real one's would. */
export type Answer<Path extends ActionPath> = (
  router: Router,
  request: RequestOf<Path>,
) => OutputOf<Path> | Promise<OutputOf<Path>>;

/** The actions of one service family. */
export type Family = { [Path in ActionPath]?: Answer<Path> };

/** Thrown by an action that refuses: the answer carries the error's name. */
export class Refusal extends Error {
  readonly output: unknown;

  constructor(result: string, output?: unknown) {
    super(result);
    this.output = output;
  }
}

const families: Family = { ...core };

/** A mesh router with its nodes, its networks and the devices on them. */
export class Router {
  readonly world: World;
  address = "192.168.1.1";
  networkName = "Harbour Home";

  constructor(world: World) {
    this.world = world;
  }

  async receive(request: HttpRequest): Promise<HttpResponse> {
    const action = request.headers["X-VREX-Action"]?.replace(baseUrl, "") ?? "";
    this.world.log.add("router", action);
    const answer = await this.answer(action, JSON.parse(request.body ?? "{}"));
    return { status: 200, headers: { "content-type": "application/json" }, body: JSON.stringify(answer) };
  }

  async answer(action: string, request: unknown): Promise<VrexAnswer> {
    const respond = families[action as ActionPath] as
      | ((router: Router, request: unknown) => unknown)
      | undefined;
    if (!respond) return { result: "_ErrorUnknownAction" };
    try {
      return { result: "OK", output: await respond(this, request) };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return { result: error.message, output: error.output };
    }
  }
}
