import { pluginOr } from "../shell";
import { webCustomConfiguration } from "./web";

export type * from "./definitions";

const customConfiguration = pluginOr("CustomConfigurationPlugin", webCustomConfiguration);

/** From which state of the code this app was built; empty when the shell does not say. */
export async function appGitCommitInfo(): Promise<string> {
  const { gitCommitInfo, gitcommitinfo } = await customConfiguration.getParameters(["gitCommitInfo"]);
  return gitCommitInfo ?? gitcommitinfo ?? "";
}
