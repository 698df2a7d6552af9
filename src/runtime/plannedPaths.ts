/**
 * Paths that code links to, behind `screenExists`, before their screens are built. They take any options. Once a
 * widget declares one in its `screens.ts`, that declaration holds and the line here can go.
 */
export type PlannedPath =
  "vantrel_tallyo" | "vantrel_nodes_setup/checkConnection" | "vantrel_setup" | "vantrel_setup/successSetup";
