import type { OptionsOf } from "../../../runtime/screenPaths";
import { MotionPage } from "./motionPage";

/** The main motion screen. */
export class MotionIndex extends MotionPage<OptionsOf<"vantrel_monitoring">> {
  override viewName = "index";
  override headerText = "Vantrel Vigil";
}
