import type { Home } from "./home";
import { installShell } from "./phone/inProcess";
import type { PhoneModel } from "./phone/phone";
import { type SceneName, scenes } from "./scenes";
import { World } from "./world";

export interface TestHome {
  world: World;
  /** To be called after the test: takes the phone off the page and ends everything under way. */
  end(): void;
}

export interface TestHomeOptions {
  home?: Home;
  scene?: SceneName;
  phone?: PhoneModel;
}

/**
 * A home for one unit test, in the same process. The page gets the phone's shell, wired straight to the world.
 * Under `vi.useFakeTimers()` its time is virtual: call it after that.
 */
export function startHome({ home, scene, phone }: TestHomeOptions = {}): TestHome {
  const world = new World(home);
  if (scene) scenes[scene](world, 1);
  if (phone) world.phone.device = phone;
  const removeShell = installShell(world.phone);
  return {
    world,
    end() {
      world.end();
      removeShell();
    },
  };
}
