// npm start, npm run dev: builds the program and runs it, under Electron where its binary can be had and under
// Chromium elsewhere. DORVANE_HOST chooses one. With --dev the pages come from a server that reloads them on change.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import { createServer, mergeConfig, type Plugin, type ViteDevServer } from 'vite';
import { buildHost, buildProgram } from './build/build-program.ts';
import { type Host, outputFolder, pagesConfig, ROOT } from './build/configs.ts';
import { findElectron } from './build/find-electron.ts';

/** The pages' content-security policy names this address. */
const DEV_SERVER = { host: '127.0.0.1', port: 5173 };

/** React's refresh starts from an inline script. */
const allowInlineScripts: Plugin = {
  name: 'allow-inline-scripts',
  transformIndexHtml: (html) => html.replace("script-src 'self'", "script-src 'self' 'unsafe-inline'"),
};

async function startDevServer(): Promise<ViteDevServer> {
  const server = { ...DEV_SERVER, strictPort: true, hmr: { ...DEV_SERVER } };
  return (await createServer(mergeConfig(pagesConfig(), { server, plugins: [allowInlineScripts] }))).listen();
}

const isDev = process.argv.includes('--dev');
const args = process.argv.slice(2).filter((arg) => arg !== '--dev');
const electron = process.env.DORVANE_HOST === 'chromium' ? undefined : findElectron();
const host: Host = electron ? 'electron' : 'chromium';
if (!electron && (process.env.DORVANE_HOST === 'electron' || process.platform !== 'linux')) {
  console.error("Electron's binary could not be downloaded. Check the connection, then try again.");
  process.exit(1);
}

await (isDev ? buildHost(host) : buildProgram([host]));
const devServer = isDev ? await startDevServer() : undefined;
const env = {
  ...process.env,
  ...(isDev && { DORVANE_DEV_SERVER: `http://${DEV_SERVER.host}:${DEV_SERVER.port}` }),
};
const entry = electron ? ROOT : path.join(outputFolder('chromium'), 'main.js');
const program = spawn(electron ?? process.execPath, [entry, ...args], { env, stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => program.kill(signal));

const [code] = await once(program, 'exit');
await devServer?.close();
process.exit(code ?? 1);
