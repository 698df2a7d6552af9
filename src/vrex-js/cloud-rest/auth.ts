/** The credentials for the cloud, and the network they are for. The VREX client takes them too. */
export interface CloudAuth {
  /** Identifies the app on every request */
  clientId: string;
  /** The account's access token */
  token?: string;
  networkId?: string;
}

export const networkHeader = "X-Vantrel-Network-Id";

export const cloudHeaders = ({ clientId, token, networkId }: CloudAuth): Record<string, string> => ({
  "X-Vantrel-Client-Type-Id": clientId,
  ...(token ? { Authorization: token } : {}),
  ...(networkId ? { [networkHeader]: networkId } : {}),
});

const cloudDomain: string = import.meta.env.VITE_CLOUD_DOMAIN ?? "vantrel.example";

/** A setting of the build: "cloud", or one of the test environments "qa", "stg", "int" and "dev". */
export const environment: string = import.meta.env.VITE_CLOUD_ENVIRONMENT ?? "cloud";

export const cloudUrl = (): string => `https://${environment}.${cloudDomain}`;
