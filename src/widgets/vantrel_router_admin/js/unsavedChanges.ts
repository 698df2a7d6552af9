export {};

declare module "../../../runtime/sandbox" {
  interface Sandbox {
    /** What a detour through this widget has changed, for the screen that it returns to */
    unsavedChanges?: { timezoneChanged?: boolean };
  }
}
