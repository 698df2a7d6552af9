import { freshSetupContext } from "../setup/context";
import { subMachine } from "../subMachine";
import { createParts, type FirmwareEngine } from "./parts";
import { table } from "./table";
import { views } from "./views";

export const createFirmwareUpdateMachine = (engine: FirmwareEngine) =>
  subMachine(
    table,
    { ...createParts(engine), context: freshSetupContext() },
    views,
    "firmwareUpdateTransition",
  );
