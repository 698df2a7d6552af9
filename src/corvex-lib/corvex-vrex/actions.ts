/**
 * Every action of the router protocol with its request and its answer's `output`. Each service family adds its
 * own in `actions/<family>.ts`, so `/firewall/…` stands in `actions/firewall.ts`. One schema gives the type of an output
 * and its check. The simulated router is typed by the same records.
 */
export interface VrexActions {}

export interface Action<Request, Output> {
  request: Request;
  output: Output;
}

export type Empty = Record<string, never>;
export type ActionPath = keyof VrexActions & string;
export type RequestOf<Path extends ActionPath> =
  VrexActions[Path] extends Action<infer Request, unknown> ? Request : never;
export type OutputOf<Path extends ActionPath> =
  VrexActions[Path] extends Action<unknown, infer Output> ? Output : never;

/** The wire form of one answer. */
export interface VrexAnswer<Output = unknown> {
  /** "OK" or the name of the error */
  result: string;
  output?: Output;
  error?: string;
  /** Of a transaction: one answer for each member, in their order */
  responses?: VrexAnswer[];
  sideEffects?: SideEffect[];
}

export type SideEffect = "WirelessInterruption" | "WANInterruption" | "DeviceRestart" | "DHCPRestart";

/** The namespace that stands before every action path on the wire. */
export const baseUrl = "http://vantrel.example/vrex";

/** Carries several actions at once; its request is a list of members, its answer holds `responses`. */
export const transactionPath = "/core/Transaction";

export interface TransactionMember {
  /** The full action URI: `baseUrl` and the path */
  action: string;
  request: unknown;
}
