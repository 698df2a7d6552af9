// @vitest-environment node
import { spawnSync } from "node:child_process";
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join, resolve } from "node:path";
import { beforeAll, expect, test } from "vitest";

/** A folder of `src`, what a file in it imports, and whether the layers allow that. */
const imports = [
  ["runtime", "../extensions/history", false],
  ["runtime/mvc", "../../libs/log", false],
  ["runtime", "../features/widgets", false],
  ["runtime", "../../simulator/world", false],
  ["runtime/mvc", "../widgets", true],
  ["plugins/clipboard", "../../corvex-lib/corvex-vrex", false],
  ["plugins/clipboard", "../../runtime/store", true],
  ["vrex-js", "../shared/tile", false],
  ["corvex-lib/corvex-util", "../../extensions/models/coreModel", false],
  ["libs", "../partials/row", false],
  ["partials", "../extensions/history", false],
  ["extensions", "../widgets/vantrel_login/main", false],
  ["extensions", "../shared/tile", false],
  ["extensions", "../features/tiles", false],
  ["extensions", "./testing", false],
  ["extensions", "../shared/machines/setupMachine", true],
  ["shared", "../widgets/vantrel_login/js/logo", false],
  ["shared", "../features/extensions", false],
  ["widgets/vantrel_a", "../vantrel_b/main", false],
  ["widgets/vantrel_a/js", "../../vantrel_b/js/tile", false],
  ["widgets/vantrel_a/js", "../../../features/widgets", false],
  ["widgets/vantrel_a/js", "../../../../testing/startApp", false],
  ["widgets/vantrel_a/js", "../../../shared/vantrel_menu/shared", true],
  ["features", "../../simulator/world", false],
  ["features", "../widgets/vantrel_a/main", true],
] as const;

/**
 * The ways one file can refer to another: re-export, import and dynamic import. Each row above is
 * tried in all of them, so the first one gives `runtime/p0_0.ts`, `runtime/p0_1.ts` and
 * `runtime/p0_2.ts`. Row and form in the name keep the files apart.
 */
const forms = [
  (source: string) => `export { a } from "${source}";`,
  (source: string) => `import { a } from "${source}";\nexport const b = a;`,
  (source: string) => `export const load = () => import("${source}");`,
];

/** A file, its content, and the rule that refuses it. */
const cases: (readonly [file: string, code: string, rule?: string | undefined])[] = [
  ...imports.flatMap(([folder, source, isAllowed], row) =>
    forms.map(
      (form, index) =>
        [
          `${folder}/p${row}_${index}.ts`,
          form(source),
          isAllowed ? undefined : "noRestrictedImports",
        ] as const,
    ),
  ),
  ["shared/hen.ts", 'import { egg } from "./egg";\nexport const hen = () => egg;', "noImportCycles"],
  ["shared/egg.ts", 'export const egg = () => import("./hen");', "noImportCycles"],
  ["widgets/vantrel_a/js/mode.ts", "export const mode = process.env.MODE;", "noRestrictedGlobals"],
  ["runtime/bytes.ts", 'export const bytes = Buffer.from("a");', "noRestrictedGlobals"],
  ["shared/path.ts", 'import { join } from "node:path";\nexport const path = join("a");', "noNodejsModules"],
  ["shared/disk.ts", 'export const disk = () => import("node:fs");', "noNodejsModules"],
  ["shared/path.test.ts", 'import { join } from "node:path";\nprocess.chdir(join("a"));'],
  ["shared/emit.ts", 'globalEvent.emit("navigate", "vantrel_wirless");', "plugin"],
  ["shared/cast.ts", "try { run(); } catch (error) { tell(error as Failure); }", "plugin"],
  ["shared/annotated.ts", "run().catch((error: Failure) => error.kind);", "plugin"],
  ["shared/thrown.ts", 'throw { kind: "off" } satisfies Off;', "plugin"],
  [
    "shared/narrowed.ts",
    'run().catch((error: unknown) => { throw new Failure("lost", failureOf(error)); });',
  ],
  ["widgets/vantrel_a/css/bare.css", ".offline .content { top: 0; }", "plugin"],
  ["widgets/vantrel_a/css/list.css", ".vantrel_a .one, .two { top: 0; }", "plugin"],
  ["widgets/vantrel_a/css/media.css", "@media (min-width: 1px) { .one { top: 0; } }", "plugin"],
  ["widgets/vantrel_a/css/other.css", ".vantrel_b .one { top: 0; }", "plugin"],
  ["widgets/vantrel_a/css/own.css", ".rightToLeft .vantrel_a.one :is(p, li) { top: 0; }"],
  ["widgets/vantrel_a/css/nested.css", ".vantrel_a { .one, &.two { top: 0; } }"],
];

/**
 * Filled once before the tests; each of them then picks out the lines of its own file.
 */
let errors: string[] = [];

// The cases are planted in an empty project with this one's configuration.
beforeAll(() => {
  const root = mkdtempSync(join(tmpdir(), "home-lint-"));
  // The rules need their configuration and the folder with the plugins, at the same places
  // relative to the root as here.
  for (const path of ["biome.json", "package.json", "scripts/lint"]) {
    cpSync(path, join(root, path), { recursive: true });
  }
  // All files are there before the one run of the linter. The cycle between `hen.ts` and `egg.ts`
  // needs this, as neither is wrong without the other.
  for (const [file, code] of cases) {
    mkdirSync(dirname(join(root, "src", file)), { recursive: true });
    writeFileSync(join(root, "src", file), code);
  }
  // This reporter writes each finding on a line of its own, with the rule and the file in it.
  // Without the last option Biome stops printing after a certain number, and later cases would
  // seem to pass.
  const args = ["lint", "src", "--reporter=github", "--max-diagnostics=none"];
  // `resolve` makes the program's path absolute, because the run starts in the temporary folder,
  // which has no `node_modules`.
  const { stdout } = spawnSync(resolve("node_modules/.bin/biome"), args, { cwd: root, encoding: "utf8" });
  // Only errors count; a rule that merely warns would look like one that accepts the file.
  errors = stdout.split("\n").filter((line) => line.startsWith("::error"));
  rmSync(root, { recursive: true });
}, 60_000);

test.each(cases)("%s: %j", (file, _code, rule) => {
  // From `noImportCycles,file=src/shared/hen.ts,` this takes `noImportCycles`. The comma after the
  // path marks its end.
  const rules = errors
    .filter((line) => line.includes(`src/${file},`))
    .map((line) => /(\w+),file=/.exec(line)?.[1]);
  // Repeated findings of one rule count once, but a second rule fails the case, so a new snippet
  // may break only the rule it is for. Without a rule the file must have no errors. Cases with
  // "plugin" do not tell which plugin spoke up.
  expect([...new Set(rules)]).toEqual(rule ? [rule] : []);
});
