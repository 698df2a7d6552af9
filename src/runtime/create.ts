interface Created {
  initialize(...args: never[]): void;
}

/**
 * Makes an object of a class whose constructor does no work. TypeScript sets a class's own fields only
 * after its base constructor has run, so work that reads declared fields waits for `initialize`.
 */
export function create<T extends Created>(Class: { prototype: T }, ...args: Parameters<T["initialize"]>): T {
  const object = Reflect.construct(Class as unknown as new () => T, []);
  object.initialize(...args);
  return object;
}
