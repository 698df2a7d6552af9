/*
 * Runs tours 1, 4, 7 and so on, counted from zero.
 */
import { testTours } from "./visit";

testTours({ share: [2, 3] });
