import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_external_storage: screen(),
  "vantrel_external_storage/authentication": screen(),
  "vantrel_external_storage/helpInfo": screen(),
  "vantrel_external_storage/networkFileSharing": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
