/*
 * Hands the table of the Wi-Fi's saves to the shared loss tests.
 */
import { testEveryLoss } from "./losses";
import { wifiSaves } from "./wifi";

testEveryLoss(wifiSaves);
