import { defineConfig } from "vitest/config";
import { BaseSequencer, type TestSpecification } from "vitest/node";

const isTour = ({ moduleId }: TestSpecification) => /\/e2e\/(screens|languages)\//.test(moduleId);

/** The longest files go first. Without an earlier run's times Vitest judges by size, and a tour's file is tiny. */
class ToursFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    return (await super.sort(files)).sort((one, other) => Number(isTour(other)) - Number(isTour(one)));
  }
}

export default defineConfig({
  test: {
    include: ["e2e/**/*.test.ts"],
    globalSetup: "e2e/build.ts",
    setupFiles: ["simulator/failOnStrayedSecrets.ts"],
    environment: "node",
    // A worker keeps its modules and its browser from file to file. Each test has its own context and home.
    isolate: false,
    sequence: { sequencer: ToursFirst },
    testTimeout: 120_000,
    hookTimeout: 60_000,
    // A worker and its browser keep more than one core busy.
    maxWorkers: "75%",
  },
});
