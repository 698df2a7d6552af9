/**
 * Stands between the callers of a client's `send` and the wire. It gets the arguments of each request, and may send
 * that again, act on the answer or give one itself.
 */
export type Layer<Request extends unknown[]> = (
  send: () => Promise<unknown>,
  ...request: Request
) => Promise<unknown>;

/** The last layer is the outermost. */
export const through = <Request extends unknown[]>(
  layers: readonly Layer<Request>[],
  request: Request,
  send: () => Promise<unknown>,
): Promise<unknown> =>
  layers.reduce<() => Promise<unknown>>((inner, layer) => () => layer(inner, ...request), send)();
