/*
 * Runs the screen tours in Arabic at the small size, inspecting reversedValues.
 */
import { testTours } from "../screens/visit";
import { reversedValues } from "./reversedValues";

testTours({ language: "ar-SA", at: ["small"], inspect: reversedValues });
