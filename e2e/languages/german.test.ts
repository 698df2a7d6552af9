/*
 * Runs the screen tours in German at the small size.
 */
import { testTours } from "../screens/visit";

testTours({ language: "de-DE", at: ["small"] });
