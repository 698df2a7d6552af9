import severalNetworks from "../../../assets/setup/several-networks.svg?no-inline";
import { session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

export class MultipleNetworks extends StepPage<"start"> {
  readonly answers = { start: () => setupMachine.begin("START", { fromDashboard: false, newNetwork: true }) };

  step(): Step<"start"> {
    return {
      title: t("Having multiple networks"),
      lines: [t("Set up a different network for other spaces such as a home office or rental space.")],
      picture: severalNetworks,
      main: ["start", t("Let's Go")],
    };
  }

  override beforeRender(): void {
    session.remove("modelNumber");
    session.remove("modelType");
  }
}
