import type { Application } from "../runtime/application";

interface Store {
  get(name: "isActive" | "nth"): boolean | undefined;
  reset(startOver: boolean): Promise<unknown>;
}

declare module "../runtime/sandbox" {
  interface Sandbox {
    ble: Store;
  }
}

/** The face of the Bluetooth node store, which loads with setup. Until then nothing is active. */
class BleFace implements Store {
  store: Store | undefined;

  initialize({ sandbox }: Application): void {
    sandbox.ble = this;
  }

  get(name: "isActive" | "nth"): boolean {
    return this.store?.get(name) ?? false;
  }

  async reset(startOver: boolean): Promise<unknown> {
    return this.store?.reset(startOver);
  }
}

export const bleFace = new BleFace();
