/*
 * Puts each row of the network table through the simulated losses.
 */
import { testEveryLoss } from "./losses";
import { networkSaves } from "./network";

testEveryLoss(networkSaves);
