const states = new WeakMap<object, Record<string, unknown>>();

/**
 * State that one feature keeps on a router, the cloud or the phone, declared in the feature's own file:
 * `const speedTests = featureState("speedTests", (router: Router) => ({ results: [] }))`, then `speedTests(router)`.
 * It is made at its first use, and shows in `/__home/state` from then on.
 */
export function featureState<Owner extends object, State>(name: string, initial: (owner: Owner) => State) {
  return (owner: Owner): State => {
    const own = featureStatesOf(owner);
    own[name] ??= initial(owner);
    states.set(owner, own);
    return own[name] as State;
  };
}

export const featureStatesOf = (owner: object): Record<string, unknown> => states.get(owner) ?? {};
