/*
 * Runs the picture file with the journeys' own test settings, of which only the include list is
 * replaced.
 */
import { defineConfig } from "vitest/config";
import journeys from "../vitest.config.ts";

export default defineConfig({ test: { ...journeys.test, include: ["e2e/screenshots/readme.ts"] } });
