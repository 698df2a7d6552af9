import { screenExists } from "../../runtime/screenExists";

/** Until there is a dashboard, the landing page stands in its place. */
export const homePath = (): string =>
  screenExists("vantrel_homescreen") ? "vantrel_homescreen" : "vantrel_login";
