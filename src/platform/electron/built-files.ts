// Where the build puts what this host loads. In a package these paths lie inside the archive, which Electron reads.
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { app } from 'electron';

function built(...names: string[]): string {
  return path.join(app.getAppPath(), 'dist', ...names);
}

export function preloadFile(): string {
  return built('electron', 'preload.cjs');
}

export function workerFile(name: string): string {
  return built('electron', `${name}.worker.js`);
}

export function bundleUrl(): string {
  const developmentServer = app.isPackaged ? undefined : process.env.DORVANE_DEV_SERVER;
  return developmentServer
    ? new URL(developmentServer).href
    : pathToFileURL(built('pages', 'index.html')).href;
}
