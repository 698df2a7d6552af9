/*
 * Puts each row of the device table through the simulated losses.
 */
import { deviceSaves } from "./devices";
import { testEveryLoss } from "./losses";

testEveryLoss(deviceSaves);
