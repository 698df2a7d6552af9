/*
 * Hands the whole table of administration saves to the shared test.
 */
import { administrationSaves } from "./administration";
import { testEveryLoss } from "./losses";

testEveryLoss(administrationSaves);
