declare module "../../actions" {
  interface VrexActions {
    /** "SpeedTest" and "SpeedTestSamKnows" choose how the speed check is done. */
    "/nodes/healthcheck/GetSupportedHealthCheckModules": Action<
      Empty,
      { supportedHealthCheckModules: string[] }
    >;
  }
}

export {};
