/*
 * Runs tours 2, 5, 8 and so on, counted from zero.
 */
import { testTours } from "./visit";

testTours({ share: [3, 3] });
