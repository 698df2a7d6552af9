/*
 * Runs the shared screen tour in Thai at the small size.
 */
import { testTours } from "../screens/visit";

testTours({ language: "th-TH", at: ["small"] });
