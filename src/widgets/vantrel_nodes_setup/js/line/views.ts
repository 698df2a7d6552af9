import { view } from "../setupPage";
import { cableViews } from "./cables";
import { CheckConnection, CheckModemConnection } from "./checking";
import { ispViews } from "./isp";
import { modemViews } from "./modem";
import { wiringWalkViews } from "./wiringWalk";
import "../../css/line.css";

/** The new parent's way to the internet */
export const lineViews = {
  checkConnection: view(CheckConnection, "SET_131"),
  checkModemConnection: view(CheckModemConnection, "SET_131"),
  ...cableViews,
  ...modemViews,
  ...ispViews,
  ...wiringWalkViews,
};
