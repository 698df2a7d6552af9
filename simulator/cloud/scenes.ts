import type { World } from "../world";
import { cloudOrders as order } from "./orders";

/** States of the owner's account */
export const cloudScenes = {
  codeByEmail: (world: World) => order.accountWantsCode(world),
  codeBySms: (world: World) => order.accountWantsCode(world, { methods: ["sms"] }),
  codeByBoth: (world: World) => order.accountWantsCode(world, { methods: ["email", "sms"] }),
  /** A second network, whose router is offline */
  twoHomes: (world: World) => order.accountGetsNetwork(world, { name: "Summer House" }),
  routerOfNobody: (world: World) => order.routerLeavesAccount(world),
  /** The owner has chosen another password, on another phone. */
  cloudPasswordChanged: (world: World) => order.accountGetsPassword(world, { password: "Another-2026!" }),
  cloudPasswordTooSimple: (world: World) => order.accountGetsPassword(world, { password: "harbour" }),
  cloudForgetsSessions: (world: World) => order.tokensExpire(world, { refreshToo: true }),
  cloudDown: (world: World) => order.cloudGoesDown(world),
};
