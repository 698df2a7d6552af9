/*
 * Runs tours 0, 3, 6 and so on, counted from zero.
 */
import { testTours } from "./visit";

testTours({ share: [1, 3] });
