/*
 * Hands the table of the sign-in's saves to the shared loss tests.
 */
import { testEveryLoss } from "./losses";
import { signInSaves } from "./signIn";

testEveryLoss(signInSaves);
