import { createServer } from "vite";

/** The simulated home and the app, until Ctrl-C. */
export async function run() {
  const port = Number(process.env.PORT || 5173);
  const server = await createServer({
    server: { port, strictPort: true, host: "localhost" },
    logLevel: "warn",
  });
  await server.listen();
  console.log(`\n  The home is up: http://localhost:${port}\n  Ctrl-C ends it.\n`);
  await new Promise((resolve) => {
    for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, resolve);
  });
  await server.close();
  process.exit(0);
}
