/*
 * Defines the screens that explain a node's light, along with a few about plugging in and starting
 * up. The help asks for the color first and, where it matters, whether the light blinks. The color
 * is then read from the machine's context, while the blinking is known from which of the two
 * result views is shown. Both result views are built by the same helper, which offers only the
 * answers that the machine can take at that moment. The other screens take their titles from the
 * product's variables.
 */
import plugIn from "../../../../assets/setup/plug-in.svg?no-inline";
import solidLight from "../../../../assets/setup/solid-light.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { LightEvent } from "../../../../shared/machines/lightMachine/parts";
import { option, type Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { withScreenDriven } from "../screenDriven/load";
import { plain, type SetupPage } from "../setupPage";

type LightPage = SetupPage<LightEvent>;

/**
 * The color is tested first and the blinking second. Yellow has one meaning whatever isBlinking
 * says. The last return has no test of its own, so red and any color not named above it get the
 * connection texts; a further color needs its branch before that line.
 */
function meaning({ context: { color } }: LightPage, isBlinking: boolean): string {
  if (color === "blue")
    return isBlinking ? t("Your node is starting up.") : t("Your node is set up and online.");
  if (color === "purple") {
    return isBlinking ? t("Your node is in the middle of a setup.") : t("Your node is ready for setup.");
  }
  if (color === "yellow") return t("Your node is set up, but its connection is weak.");
  return isBlinking
    ? t("Your node has lost its connection.")
    : t("Your node is set up, but has no internet.");
}

/**
 * An event that the machine cannot take leaves a false value where its button would be. A solid
 * blue light, for example, gets all three buttons, while a blinking red one gets "Log in" and the
 * reset but no "Got it".
 */
const help = (page: LightPage, isBlinking: boolean): Step<LightEvent> => ({
  leave: "back",
  title: meaning(page, isBlinking),
  // The product is drawn with a blue light.
  picture: page.context.color === "blue" ? productVars("SET_125b").imgProduct : undefined,
  main: page.can("DONE") && ["DONE", t("Got it")],
  others: [page.can("LOGIN") && ["LOGIN", t("Log in")], page.can("RESET") && ["RESET", t("Reset your node")]],
});

/** What a node's light means, and the waits for it */
export const lightViews = {
  helpLightSelectColor: plain<LightEvent>(() => ({
    leave: "back",
    title: t("What color is the light?"),
    body: [
      option("BLUE", t("Blue")),
      option("PURPLE", t("Purple")),
      option("RED", t("Red")),
      option("YELLOW", t("Yellow")),
    ],
  })),

  helpLightState: plain<LightEvent>(() => ({
    leave: "back",
    title: t("Is the light blinking or solid?"),
    body: [option("BLINKING", t("Blinking")), option("SOLID", t("Solid"))],
  })),

  helpLightIsBlinking: plain<LightEvent>((page) => help(page, true)),
  helpLightIsSolid: plain<LightEvent>((page) => help(page, false)),

  nodeBlink: plain(
    () => {
      // isNth switches the title and the line together, so both must come from the same pair of
      // texts.
      const { isNth, txtHeader, txtSubHeader, txtHeaderNth, txtSubHeaderNth } = productVars("SET_127");
      return {
        leave: "back",
        title: isNth ? txtHeaderNth : txtHeader,
        lines: [isNth ? txtSubHeaderNth : txtSubHeader],
        picture: solidLight,
      };
    },
    {
      screenId: "SET_127",
      onOpen: (page) => withScreenDriven(page, ({ setupInit }) => setupInit(page.sandbox)),
    },
  ),

  checkNodePlacementBootUp: plain(() => {
    const { txtHeader, txtBody } = productVars("SET_125a");
    return { leave: "back", title: txtHeader, lines: [txtBody], picture: solidLight };
  }),

  plugNodeNth: plain(() => ({ leave: "back", title: productVars("SET_124").txtHeader, picture: plugIn })),

  configurePrimaryNode: plain(() => ({
    leave: "back",
    title: productVars("SET_600").txtHeader,
    picture: productVars("SET_470").imgProduct,
  })),
};
