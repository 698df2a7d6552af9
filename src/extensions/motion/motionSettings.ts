const servers = {
  dev: {
    baseUrl: import.meta.env.VITE_MOTION_URL_DEV as string,
    key: import.meta.env.VITE_MOTION_PUSH_KEY_DEV as string,
  },
  qa: {
    baseUrl: import.meta.env.VITE_MOTION_URL_QA as string,
    key: import.meta.env.VITE_MOTION_PUSH_KEY_QA as string,
  },
  production: {
    baseUrl: import.meta.env.VITE_MOTION_URL as string,
    key: import.meta.env.VITE_MOTION_PUSH_KEY as string,
  },
};

/** Where the push channel is served. `.env` explains the host. */
export const pushService = {
  cluster: import.meta.env.VITE_MOTION_PUSH_CLUSTER as string,
  host: import.meta.env.VITE_MOTION_PUSH_HOST as string | undefined,
};

let chosen = servers.production;

/** Chooses the motion service that belongs to a cloud environment, such as "qa" or "qa.eu". */
export function setServerSettings(appEnv: string): void {
  const [name] = appEnv.split(".");
  chosen = name === "qa" || name === "dev" ? servers[name] : servers.production;
  console.log(`Motion Device Server baseUrl ${chosen.baseUrl}`);
}

export const getBaseUrl = (): string => chosen.baseUrl;
export const getPusherKey = (): string => chosen.key;
