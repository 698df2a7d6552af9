/** Settings of a build. `.env` holds those of the simulated home. */
export const settings = {
  /** The maker's legal name. */
  manufacturer: import.meta.env.VITE_MANUFACTURER as string,
  /** The maker's public web site, and the page on which its support answers. */
  website: import.meta.env.VITE_WEBSITE as string,
  supportPage: import.meta.env.VITE_SUPPORT_PAGE as string,
  privacyPledgePage: import.meta.env.VITE_PRIVACY_PLEDGE_PAGE as string,
  /** The maker's article on the nodes that support DFS */
  dfsArticle: import.meta.env.VITE_DFS_ARTICLE as string,
  knowledgeBase: import.meta.env.VITE_KNOWLEDGE_BASE as string,
  /** The shop's page of the product that the store screen presents */
  productPage: import.meta.env.VITE_PRODUCT_PAGE as string,
  /** Where the app is rated, by platform */
  storePages: {
    android: import.meta.env.VITE_STORE_PAGE_ANDROID as string,
    ios: import.meta.env.VITE_STORE_PAGE_IOS as string,
    web: import.meta.env.VITE_STORE_PAGE_WEB as string,
  },
  /** Shown as it is, and ends in the year: "Oct 14, 2025" */
  releaseDate: import.meta.env.VITE_RELEASE_DATE as string,
  supportPhone: import.meta.env.VITE_SUPPORT_PHONE as string,
  /** The support lines of the United States, as they are shown */
  supportLines: {
    mesh: import.meta.env.VITE_SUPPORT_LINE_MESH as string,
    routers: import.meta.env.VITE_SUPPORT_LINE_ROUTERS as string,
  },
  scheduledRestartArticle: import.meta.env.VITE_SCHEDULED_RESTART_ARTICLE as string,
  /** Gets the system information that a router mails with a report. */
  routerLogAddress: {
    release: import.meta.env.VITE_ROUTER_LOG_ADDRESS as string,
    debug: import.meta.env.VITE_ROUTER_LOG_ADDRESS_DEBUG as string,
  },
  /** The placeholder of a field for e-mail addresses */
  exampleAddress: import.meta.env.VITE_EXAMPLE_ADDRESS as string,
  /** Gets the logs that users send. */
  feedbackAddress: import.meta.env.VITE_FEEDBACK_ADDRESS as string,
  /** The maker's article on setting a router back to how it left the factory */
  factoryResetArticle: import.meta.env.VITE_FACTORY_RESET_ARTICLE as string,
  /** Its article on a better signal between nodes */
  signalStrengthArticle: import.meta.env.VITE_SIGNAL_STRENGTH_ARTICLE as string,
  /** Apple's article on routers in the Home app */
  appleHomeArticle: import.meta.env.VITE_APPLE_HOME_ARTICLE as string,
  categoryBlockingArticle: import.meta.env.VITE_CATEGORY_BLOCKING_ARTICLE as string,
  /** The maker's articles on restarting a modem that has a battery, and on finding a provider's VLAN settings */
  batteryModemArticle: import.meta.env.VITE_BATTERY_MODEM_ARTICLE as string,
  vlanArticle: import.meta.env.VITE_VLAN_ARTICLE as string,
  /** Outside speed tests: the provider behind the router's own check, and two pages that measure the phone */
  speedTests: {
    provider: {
      name: import.meta.env.VITE_SPEED_PROVIDER_NAME as string,
      address: import.meta.env.VITE_SPEED_PROVIDER_PAGE as string,
    },
    cloudflare: import.meta.env.VITE_SPEED_TEST_CLOUDFLARE_PAGE as string,
    second: {
      name: import.meta.env.VITE_SPEED_TEST_SECOND_NAME as string,
      address: import.meta.env.VITE_SPEED_TEST_SECOND_PAGE as string,
    },
  },
  /** The pages of the DNS filter that its users set up themselves */
  openDNSHome: {
    signUp: import.meta.env.VITE_OPENDNS_SIGN_UP as string,
    dashboard: import.meta.env.VITE_OPENDNS_DASHBOARD as string,
  },
  /** Where usage and crash reports go. */
  reports: {
    collector: `https://${import.meta.env.VITE_REPORTS_HOST}:443/services/collector/mint`,
    token: import.meta.env.VITE_REPORTS_TOKEN as string,
  },
  /** The admin password of a node as it leaves the factory. Never logged. */
  factoryAdminPassword: import.meta.env.VITE_FACTORY_ADMIN_PASSWORD as string,
  /** The Bluetooth company identifiers that the maker's nodes advertise: the older one and the newer one */
  bluetoothCompany: {
    morvane: Number(import.meta.env.VITE_BLUETOOTH_COMPANY_MORVANE),
    vantrel: Number(import.meta.env.VITE_BLUETOOTH_COMPANY_VANTREL),
  },
  /** The guest password of a router on which nobody has chosen one */
  factoryGuestPassword: import.meta.env.VITE_FACTORY_GUEST_PASSWORD as string,
  /** Names the app to the cloud: one id for each platform. */
  cloudClientId: {
    android: import.meta.env.VITE_CLOUD_CLIENT_ID_ANDROID as string,
    ios: import.meta.env.VITE_CLOUD_CLIENT_ID_IOS as string,
  },
  /** Goes with the id when the app asks for tokens. */
  cloudClientSecret: {
    android: import.meta.env.VITE_CLOUD_CLIENT_SECRET_ANDROID as string,
    ios: import.meta.env.VITE_CLOUD_CLIENT_SECRET_IOS as string,
  },
  /** The maker's clouds are hosts of this domain. */
  cloudDomain: import.meta.env.VITE_CLOUD_DOMAIN as string,
} as const;

/** Widgets that only developers see are left out of the release build. */
export const withTools = import.meta.env.DEV || import.meta.env.VITE_WITH_TOOLS === "true";
