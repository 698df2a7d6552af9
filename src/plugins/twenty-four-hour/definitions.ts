/** How the phone shows the time of day. */
export interface TwentyFourHourPlugin {
  is24Hour(): Promise<boolean>;
}
