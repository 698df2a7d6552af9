/*
 * Puts each row of the cloud table through the simulated losses.
 */
import { cloudSaves } from "./cloud";
import { testEveryLoss } from "./losses";

testEveryLoss(cloudSaves);
