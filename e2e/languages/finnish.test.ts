/*
 * Runs the screen tours in Finnish at the small size.
 */
import { testTours } from "../screens/visit";

testTours({ language: "fi-FI", at: ["small"] });
