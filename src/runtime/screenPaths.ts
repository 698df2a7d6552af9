/** Every view path, with the options that its screen takes. Each widget adds its own in its `screens.ts`. */
export interface Screens {}

/** Declares a screen and its options. The value is never read: only its type counts. */
export const screen = <Options extends object = object>() => ({}) as Options;

export type ScreenPath = keyof Screens;

/** The options that every screen takes. */
export interface CommonOptions {
  /** The screen that is left does not go into the history. */
  replace?: boolean;
  removeTransition?: boolean;
  delayTransition?: boolean;
  /** One of the screen's `callable` methods. */
  methodToCall?: string;
  /** Where the next back key leads. */
  backButtonPath?: ScreenPath | "";
}

/** A screen's own options: `class Detail extends PageBaseView<OptionsOf<"vantrel_devicelist/detail">>` */
export type OptionsOf<Path extends ScreenPath> = Screens[Path];

/** The paths whose screens require no options but the given ones. */
export type PathNeeding<Given> = {
  [Path in ScreenPath]: Exclude<RequiredKeys<OptionsOf<Path>>, Given> extends never ? Path : never;
}[ScreenPath];

/** A path that opens without options, as a row of the menu or a tile does. */
export type PlainPath = PathNeeding<never>;

/** A path that a row on a screen can open: the screen hands on its `model`. */
export type LinkPath = PathNeeding<"model">;

/** What follows the path in a navigation: the options, which may be left out unless one is required. */
export type OptionsArgument<Path extends ScreenPath> = [Path] extends [PlainPath]
  ? [options?: OptionsOf<Path> & CommonOptions]
  : [options: OptionsOf<Exclude<Path, PlainPath>> & CommonOptions];

type RequiredKeys<T> = { [Key in keyof T]-?: {} extends Pick<T, Key> ? never : Key }[keyof T];
