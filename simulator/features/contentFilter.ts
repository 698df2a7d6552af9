/*
 * Fills the simulated router's network security settings and the cloud's log of blocked events.
 * `contentFilter` turns the security service on and gives it categories and filters.
 * `networkSecurity` starts from that, switches on two further versions of the service and both
 * kinds of detection, then logs events with the same function that is offered as an order. The
 * events go to the cloud network whose id the router holds, so the router must belong to one
 * before anything is logged.
 */
import type { Blocked } from "../cloud/security";
import type { Scene } from "../scene";
import type { World } from "../world";

const day = 24 * 60 * 60_000;

interface Blocking {
  /** An attack */
  name?: string;
  /** A malicious website, and the device that asked for it */
  url?: string;
  device?: string;
  /** So many events, a minute apart */
  count?: number;
  /** The age of the newest */
  daysAgo?: number;
}

function filterBlocks({ cloud, router, clock }: World, blocking: Blocking = {}) {
  const { name = "Port scan", url, device = "", count = 1, daysAgo = 0 } = blocking;
  const network = cloud.networks.find(({ networkId }) => networkId === router.networkId);
  if (!network) throw new Error("the router belongs to no account");
  const mac = device && router.devices.addressOf(device);
  // A `url` decides the kind of event, and `name` is then ignored. Without a known address for the
  // device the `mac` field is left out, not sent empty.
  const event: Omit<Blocked, "time"> = url
    ? { type: "websiteattack", url, ...(mac && { mac }) }
    : { type: "threat", ruleName: name };
  const newest = clock.now() - daysAgo * day;
  // With a count of 3 the times are the newest, one minute before it and two minutes before it.
  network.blocked.unshift(
    ...Array.from({ length: count }, (_, index) => ({ ...event, time: newest - index * 60_000 })),
  );
  // A later call may bring older or newer events than those already there, so the whole log is
  // sorted again, newest first.
  network.blocked.sort((one, other) => other.time - one.time);
}

export const contentFilterOrders = { filterBlocks };

/** The router knows the numbers from 1 to 72 but for these, and four more. */
const unusedNumbers = [2, 7, 12, 13, 28, 62];
/**
 * 72 numbers less 6 unused ones, and 4 more, make 70 categories.
 */
const categoryNumbers = [...Array.from({ length: 72 }, (_, index) => index + 1), 86, 87, 88, 89].filter(
  (number) => !unusedNumbers.includes(number),
);

const contentFilter = ({ router }: World) => {
  router.services.switch("/networksecurity/NetworkSecurity", true);
  Object.assign(router.settings.networkSecurity, {
    supportedCategories: categoryNumbers.map((categoryID) => ({ categoryID })),
    predefinedFilters: [
      { filterName: "Global", urlBlockedCategoryIDs: [9] },
      { filterName: "Teen", urlBlockedCategoryIDs: [1, 3, 6, 11, 14, 25, 47] },
    ],
  });
};

export const contentFilterScenes = {
  contentFilter,

  /** Threat detection is on, and has stopped more than the logs hold. */
  networkSecurity: (world) => {
    contentFilter(world);
    const { services, settings } = world.router;
    for (const version of [2, 3]) services.switch(`/networksecurity/NetworkSecurity${version}`, true);
    Object.assign(settings.networkSecurity, {
      isThreatDetectionEnabled: true,
      isMaliciousWebsiteDetectionEnabled: true,
    });
    filterBlocks(world, { name: "Port scan", count: 20 });
    filterBlocks(world, { name: "Repeated SSH sign-in attempts", count: 400, daysAgo: 3 });
    filterBlocks(world, { name: "DNS amplification", count: 100, daysAgo: 45 });
    filterBlocks(world, { url: "free-prizes.example/claim", device: "Leo's tablet", count: 2 });
    filterBlocks(world, { url: "<img src=x onerror=alert(1)>.example", daysAgo: 1 });
    filterBlocks(world, { url: "bank-login.example", device: "Maya's laptop", count: 507, daysAgo: 40 });
  },
} satisfies Record<string, Scene>;
