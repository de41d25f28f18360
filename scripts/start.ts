// npm start, npm run dev: builds the program if it has changed since the last build, and runs it, under Electron where
// its binary can be had and under Chromium elsewhere. DORVANE_HOST chooses one. With --dev the pages come from a server
// that reloads them on change.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { createServer, mergeConfig, type ViteDevServer } from 'vite';
import { ALLOCATOR } from './allocator.ts';
import { buildHost, buildProgram } from './build/build-program.ts';
import { type Host, outputFolder, pagesConfig, ROOT } from './build/configs.ts';
import { findElectron } from './build/find-electron.ts';
import { isBuilt } from './build/last-build.ts';

/** The pages' content-security policy names this address. */
const DEV_SERVER = { host: '127.0.0.1', port: 5173 };

const QUIT_MS = 5000;
const GOES_ON_MS = 10_000;

/** A build takes seconds, and minutes on a computer that is busy or new to it. */
async function sayingThatItGoesOn(work: Promise<unknown>): Promise<void> {
  const startedAt = Date.now();
  const timer = setInterval(
    () => console.log(`  still at it, ${Math.round((Date.now() - startedAt) / 1000)} s`),
    GOES_ON_MS,
  );
  await work.finally(() => clearInterval(timer));
}

async function startDevServer(): Promise<ViteDevServer> {
  const server = { ...DEV_SERVER, strictPort: true, hmr: { ...DEV_SERVER } };
  return (await createServer(mergeConfig(pagesConfig(), { server }))).listen();
}

/** Windows comes without it, and only the installer of a release brings it. */
function nameMissingRuntime(): void {
  const system = path.join(process.env.SystemRoot ?? 'C:\\Windows', 'System32');
  const files = ['msvcp140_1.dll', 'msvcp140_atomic_wait.dll', 'vcruntime140_1.dll'];
  if (process.platform !== 'win32' || files.every((name) => existsSync(path.join(system, name)))) return;
  console.warn(
    "The offline recogniser needs Microsoft's Visual C++ runtime. To install it, run:\n\n" +
      '  powershell -ExecutionPolicy Bypass -File resources\\install-runtime.ps1\n',
  );
}

nameMissingRuntime();
const isDev = process.argv.includes('--dev');
const args = process.argv.slice(2).filter((arg) => arg !== '--dev');
const electron = process.env.DORVANE_HOST === 'chromium' ? undefined : findElectron();
const host: Host = electron ? 'electron' : 'chromium';
if (!electron && (process.env.DORVANE_HOST === 'electron' || process.platform !== 'linux')) {
  console.error('Check the connection, then try again.');
  process.exit(1);
}

if (isDev || !isBuilt(host)) {
  console.log('Building Dorvane…');
  await sayingThatItGoesOn(isDev ? buildHost(host) : buildProgram([host]));
}
console.log('Starting it. Ctrl+C quits.');
const devServer = isDev ? await startDevServer() : undefined;
const env = {
  ...ALLOCATOR,
  ...process.env,
  ...(isDev && { DORVANE_DEV_SERVER: `http://${DEV_SERVER.host}:${DEV_SERVER.port}` }),
};
const entry = electron ? ROOT : path.join(outputFolder('chromium'), 'main.js');
// A developer reads the log here. Everybody else would look for the one line that matters in it.
const manner = isDev ? [] : ['--quiet'];
const program = spawn(electron ?? process.execPath, [entry, ...manner, ...args], { env, stdio: 'inherit' });

/**
 * On Windows a signal from here ends the program at once. It may have heard the console's Ctrl+C itself, so it gets the
 * time to quit in order, until the second one.
 */
let isQuitting = process.platform !== 'win32';
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => {
    setTimeout(() => program.kill(signal), isQuitting ? 0 : QUIT_MS);
    isQuitting = true;
  });
}

const [code] = await once(program, 'exit');
await devServer?.close();
process.exit(code ?? 1);
