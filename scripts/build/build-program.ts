// Builds the pages and a folder for each host into dist, and the browser helper into its own folder.
import { rm } from 'node:fs/promises';
import { build } from 'vite';
import { buildExtension } from './build-extension.ts';
import {
  type Host,
  mainConfig,
  outputFolder,
  pageScriptConfigs,
  pagesConfig,
  videoPageConfig,
} from './configs.ts';
import { forgetBuild, noteBuild, sourcesNow } from './last-build.ts';

export async function buildHost(host: Host): Promise<void> {
  forgetBuild();
  await rm(outputFolder(host), { recursive: true, force: true });
  await Promise.all([mainConfig(host), ...pageScriptConfigs(host)].map((config) => build(config)));
}

async function buildPages(): Promise<void> {
  await build(pagesConfig());
  await build(videoPageConfig());
}

export async function buildProgram(hosts: readonly Host[]): Promise<void> {
  const sources = sourcesNow();
  await Promise.all([buildPages(), buildExtension(), ...hosts.map(buildHost)]);
  noteBuild(hosts, sources);
}
