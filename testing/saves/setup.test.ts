/*
 * Hands the table of setup's saves to the shared loss tests.
 */
import { testEveryLoss } from "./losses";
import { setupSaves } from "./setup";

testEveryLoss(setupSaves);
