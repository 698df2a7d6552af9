import { readFile } from "node:fs/promises";
import type { Server } from "node:http";
import { resolve } from "node:path";
import { fileURLToPath } from "node:url";
import { type Connect, type Plugin, runnerImport } from "vite";
import { withPhone } from "./phone/wire.ts";
import type { SceneName } from "./scenes.ts";

/** Loaded when a server starts, so that a build does without it. */
const household = fileURLToPath(new URL("household.ts", import.meta.url));

/** Puts the app into a home of its own while Vite serves it, in development and in preview. */
export function simulatedHome(): Plugin {
  async function moveIn(middlewares: Connect.Server, server: unknown): Promise<void> {
    const { module } = await runnerImport<typeof import("./household.ts")>(household);
    // Set by `npm start -- <scene>`, which has checked the names
    const scenes = process.env["HOME_SCENES"]?.match(/\S+/g) ?? [];
    const { answer, upgrade, end } = await module.openHousehold(scenes as SceneName[]);
    (server as Server | null)?.on("upgrade", upgrade).once("close", end);
    middlewares.use((request, response, next) => {
      if (request.url?.startsWith("/__home/")) void answer(request, response);
      else next();
    });
  }

  return {
    name: "simulated-home",
    apply: "serve",
    transformIndexHtml: withPhone,
    configureServer: ({ middlewares, httpServer }) => moveIn(middlewares, httpServer),
    async configurePreviewServer({ middlewares, httpServer, config }) {
      await moveIn(middlewares, httpServer);
      const file = resolve(config.root, config.build.outDir, "index.html");
      middlewares.use(async (request, response, next) => {
        if (request.url !== "/" && request.url !== "/index.html") return next();
        const page = await readFile(file, "utf8");
        response.setHeader("content-type", "text/html");
        response.end(withPhone(page));
      });
    },
  };
}
