import type { IncomingHttpHeaders } from "node:http";

const loopback = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/**
 * Whether a request comes from the home's own page or from a terminal. Any website in the same browser can send some too:
 * they name it as their origin, or as the host if it has taken over this address.
 */
export const isOwnCaller = ({ host = "", origin }: IncomingHttpHeaders): boolean =>
  loopback.test(host) && (origin === undefined || origin === `http://${host}`);
