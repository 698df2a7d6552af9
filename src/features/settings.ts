/** Settings of a build. `.env` holds those of the simulated home. */
export const settings = {
  startWidget: "vantrel_router",
  /** The maker's legal name. */
  manufacturer: import.meta.env["VITE_MANUFACTURER"] as string,
  /** The maker's public web site, and the page on which its support answers. */
  website: import.meta.env["VITE_WEBSITE"] as string,
  supportPage: import.meta.env["VITE_SUPPORT_PAGE"] as string,
  /** Where usage and crash reports go. */
  reports: {
    collector: `https://${import.meta.env["VITE_REPORTS_HOST"]}:443/services/collector/mint`,
    token: import.meta.env["VITE_REPORTS_TOKEN"] as string,
  },
  /** The guest password of a router on which nobody has chosen one */
  factoryGuestPassword: import.meta.env["VITE_FACTORY_GUEST_PASSWORD"] as string,
  /** Names the app to the cloud: one id for each platform. */
  cloudClientId: {
    android: import.meta.env["VITE_CLOUD_CLIENT_ID_ANDROID"] as string,
    ios: import.meta.env["VITE_CLOUD_CLIENT_ID_IOS"] as string,
  },
} as const;
