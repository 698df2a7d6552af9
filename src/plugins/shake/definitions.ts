export interface ShakePlugin {
  /** Does nothing on a phone that cannot tell a shake. The higher the sensitivity value, the harder the shake. */
  startWatch(onShake: () => void, sensitivity: number): void;
  stopWatch(): void;
}
