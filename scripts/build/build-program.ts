// Builds the pages and a folder for each host into dist, and the browser helper into its own folder.
import { rm } from 'node:fs/promises';
import { build } from 'vite';
import { buildExtension } from './build-extension.ts';
import { type Host, mainConfig, outputFolder, pageScriptConfig, pagesConfig } from './configs.ts';

export async function buildHost(host: Host): Promise<void> {
  await rm(outputFolder(host), { recursive: true, force: true });
  await Promise.all([build(mainConfig(host)), build(pageScriptConfig(host))]);
}

export async function buildProgram(hosts: readonly Host[]): Promise<void> {
  await Promise.all([build(pagesConfig()), buildExtension(), ...hosts.map(buildHost)]);
}
