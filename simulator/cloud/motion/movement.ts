/** Somebody moves near a device. `start` in milliseconds; `strength` from 1 to 100. */
export interface Movement {
  deviceID: string;
  start: number;
  seconds: number;
  strength: number;
}

/** The family's walks, in seconds: each comes round again after `every`, and begins at another device. */
const walks = [
  { every: 31, lasts: 24, strength: 100 },
  { every: 47, lasts: 29, strength: 75 },
  { every: 71, lasts: 26, strength: 55 },
];

/** How strongly the family moves at the `index`th of `count` devices: each walk swells and fades at one of them. */
export function familyAt(time: number, index: number, count: number): number {
  const second = time / 1000;
  const strengths = walks.map(({ every, lasts, strength }, walker) => {
    const isHere = (Math.floor(second / every) + walker * 2) % count === index;
    const progress = (second % every) / lasts;
    return isHere && progress < 1
      ? strength * Math.sin(Math.PI * progress) ** 0.6 * (0.9 + 0.1 * Math.sin(second * 1.7))
      : 0;
  });
  return Math.round(Math.max(...strengths));
}
