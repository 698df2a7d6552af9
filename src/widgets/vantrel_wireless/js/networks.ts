import type { Radio } from "../../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";

/** The radios with a network of their own. Where several share one, the first of them stands for all. */
export const networksOf = (radios: RadioCollection): Radio[] =>
  radios.filter((radio) => !radios.leaderOf(radio));
