import type { Family } from "../call";
import { core } from "./core";
import { devicelist } from "./devicelist";
import { diagnostics } from "./diagnostics";
import { firewall } from "./firewall";
import { firmwareupdate } from "./firmwareupdate";
import { guestnetwork } from "./guestnetwork";
import { healthcheck } from "./healthcheck";
import { homekit } from "./homekit";
import { linkaggregation } from "./linkaggregation";
import { locale } from "./locale";
import { lvvp } from "./lvvp";
import { macfilter } from "./macfilter";
import { motionsensing } from "./motionsensing";
import { networkconnections } from "./networkconnections";
import { networksecurity } from "./networksecurity";
import { blinking } from "./nodes/blinking";
import { bluetooth } from "./nodes/bluetooth";
import { channels } from "./nodes/channels";
import { mesh } from "./nodes/mesh";
import { newNode } from "./nodes/newNode";
import { plyvo } from "./nodes/plyvo";
import { setup } from "./nodes/setup";
import { topology } from "./nodes/topology";
import { ownednetwork } from "./ownednetwork";
import { parentalcontrol } from "./parentalcontrol";
import { powertable } from "./powertable";
import { qos } from "./qos";
import { router } from "./router";
import { routerleds } from "./routerleds";
import { routerstatus } from "./routerstatus";
import { storage } from "./storage";
import { wirelessap } from "./wirelessap";
import { wirelessscheduler } from "./wirelessscheduler";
import { wps } from "./wps";

/** Every action that a router of the maker can answer. Its services decide which of them it does. */
export const actions: Family = {
  ...blinking,
  ...bluetooth,
  ...core,
  ...devicelist,
  ...diagnostics,
  ...firewall,
  ...firmwareupdate,
  ...guestnetwork,
  ...healthcheck,
  ...homekit,
  ...linkaggregation,
  ...locale,
  ...lvvp,
  ...macfilter,
  ...mesh,
  ...motionsensing,
  ...networkconnections,
  ...networksecurity,
  ...newNode,
  ...ownednetwork,
  ...parentalcontrol,
  ...plyvo,
  ...powertable,
  ...qos,
  ...router,
  ...routerleds,
  ...routerstatus,
  ...setup,
  ...channels,
  ...wps,
  ...storage,
  ...topology,
  ...wirelessap,
  ...wirelessscheduler,
};
