/*
 * Checks the scene names, hands them on through `HOME_SCENES` and serves the app with Vite until a
 * signal arrives. An unknown name ends it with 2 before any server starts.
 */
import { createServer, runnerImport } from "vite";

/** The simulated home and the app, until Ctrl-C. Words after the command are scenes: `npm start -- officeOffline`. */
export async function run(names) {
  const { module } = await runnerImport("./simulator/scenes.ts");
  // Own keys only, so that `toString` is no scene.
  const unknown = names.find((name) => !Object.hasOwn(module.scenes, name));
  if (unknown !== undefined) {
    console.error(
      `There is no scene "${unknown}". These are:\n\n${Object.keys(module.scenes).sort().join(", ")}`,
    );
    return 2;
  }
  process.env.HOME_SCENES = names.join(" ");

  const server = await createServer({
    server: { port: Number(process.env.PORT || 5173), strictPort: true, host: "localhost" },
    logLevel: "warn",
  });
  await server.listen();
  const { port } = server.httpServer.address();
  console.log(`\n  The home is up: http://localhost:${port}\n  Ctrl-C ends it.\n`);
  // Holds the command open; without it the server would close right after it starts.
  await new Promise((resolve) => {
    for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, resolve);
  });
  await server.close();
  process.exit(0);
}
