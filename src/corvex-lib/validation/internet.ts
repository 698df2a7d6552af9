import { messageOf, type Rule, unlessEmpty } from "./rule";
import { textRules } from "./texts";

interface Connection {
  wanType?: string;
}

/** A tunnel's own headers take room from every packet. */
const mtuLimits = ({ wanType = "" }: Connection) =>
  [576, wanType === "PPPoE" ? 1492 : /PPTP|L2TP/.test(wanType) ? 1460 : 1500] as const;

export const internetRules = {
  /** 0 leaves the size to the router. */
  mtuValid: {
    fn: unlessEmpty((value, connection) => {
      const [lowest, highest] = mtuLimits(connection);
      return Number(value) === 0 || (Number(value) >= lowest && Number(value) <= highest);
    }),
    message: (connection) => messageOf(textRules.dynamicRange, mtuLimits(connection)),
  } as Rule<Connection>,
};
