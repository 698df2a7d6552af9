import { afterEach, expect } from "vitest";
import { strayedSecrets } from "./router/secretWatch";

// A setup file of every test run, in process and in the browser.
afterEach(() => expect(strayedSecrets.splice(0), "secrets that went astray").toEqual([]));
