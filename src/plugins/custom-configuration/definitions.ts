/** Values that were built into the shell. */
export interface CustomConfigurationPlugin {
  /** Some platforms give the names back in lower case. */
  getParameters(names: readonly string[]): Promise<Readonly<Record<string, string>>>;
}
