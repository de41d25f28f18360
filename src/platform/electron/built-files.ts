// Where the build puts what this host loads. In a package these paths lie inside the archive, which Electron reads.
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { app } from 'electron';
import type { VideoRole } from '../windows.ts';

function built(...names: string[]): string {
  return path.join(app.getAppPath(), 'dist', ...names);
}

export function preloadFile(): string {
  return built('electron', 'preload.cjs');
}

export function workerFile(name: string): string {
  return built('electron', `${name}.worker.js`);
}

export function videoPortPreloadFile(): string {
  return built('electron', 'video-port-preload.cjs');
}

function developmentServer(): string | undefined {
  return app.isPackaged ? undefined : process.env.DORVANE_DEV_SERVER;
}

export function bundleUrl(): string {
  const server = developmentServer();
  return server ? new URL(server).href : pathToFileURL(built('pages', 'index.html')).href;
}

export function videoPageUrl(role: VideoRole): string {
  const page = 'video-render.html';
  const server = developmentServer();
  return `${server ? new URL(page, server).href : pathToFileURL(built('pages', page)).href}?role=${role}`;
}
