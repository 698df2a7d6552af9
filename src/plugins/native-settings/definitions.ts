/** The phone's own settings. */
export interface NativeSettingsPlugin {
  readonly isPresent: boolean;
  /**
   * `application_details`: this app's page. `notification_id`: its notifications. `settings`: the first page.
   * `location`: whether apps may know where the phone is
   */
  open(page: "application_details" | "notification_id" | "settings" | "location"): Promise<void>;
}
