// Fills the registry: the integrations that ship with the program, then those that a person has added as files.
import { readdir, readFile } from 'node:fs/promises';
import path from 'node:path';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { BUILT_IN } from './built-in.ts';
import { noteAdded } from './grants.ts';
import { loadManifest } from './manifest/load-manifest.ts';
import { registerIntegration } from './registry.ts';

const log = logger('integrations');

export const integrationsFolder = (): string => dataPath('integrations');

async function manifestFiles(): Promise<string[]> {
  const names = await readdir(integrationsFolder()).catch(() => []);
  return names.filter((name) => name.toLowerCase().endsWith('.json'));
}

async function loadFile(file: string): Promise<void> {
  const text = await readFile(path.join(integrationsFolder(), file), 'utf8');
  const load = loadManifest(JSON.parse(text));
  if (!load.ok) {
    log.warn([`${file} was not loaded:`, ...load.problems.map((problem) => `  ${problem}`)].join('\n'));
    return;
  }
  const { integration } = load;
  noteAdded(integration.id, text);
  registerIntegration(integration);
  log.info(`loaded ${integration.id} v${integration.version} from ${file}`);
}

/** A file that cannot be used stops no other. */
export async function startIntegrations(): Promise<void> {
  BUILT_IN.forEach(registerIntegration);
  for (const file of await manifestFiles()) {
    await loadFile(file).catch((error: unknown) => log.warn(`${file} could not be read:`, error));
  }
}
