import { PageBaseView } from "../../../extensions/views/pageBaseView";

export class ParentalControls extends PageBaseView {
  override viewName = "index";
  override headerText = "Parental Controls";
}
