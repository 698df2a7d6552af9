import { productConfig } from "../../../extensions/productConfig/productConfig";
import type { Parts } from "../../../runtime/machine";
import type { SetupContext } from "../setup/context";

export type WiringEvent =
  "START" | "NIMBRA" | "MESH" | "ROUTER" | "EXPLAINDIFFERENCE" | "SEPARATE" | "SINGLE" | "NEXT" | "BACK";

export const parts = {
  actions: {
    showNimbra: () => productConfig.init("QX100", "1"),
    showMesh: () => productConfig.init("RK5500", "1"),
  },
  guards: {
    isNimbraOrIsMesh: ({ isNimbra, isMesh }) => Boolean(isNimbra || isMesh),
  },
} satisfies Parts<SetupContext, WiringEvent>;
