import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

test.each([
  { scene: [], sections: 3 },
  { scene: ["plainRouter" as const], sections: 4 },
])("each visit unfolds only its own section ($scene)", async ({ scene, sections }) => {
  const app = await startApp({ signedIn: "local", scene });
  for (const [helpOption, unfolded] of [
    ["portSettings", ["Port Settings"]],
    ["macFiltering", ["Wi-Fi MAC Filters"]],
    ["other", []],
  ] as const) {
    await app.open("vantrel_advanced_settings/helpInfo", { helpOption });
    expect(app.texts("details[open] > summary")).toEqual(unfolded);
    expect(app.all(".card > details")).toHaveLength(sections);
    await app.back();
  }
});
