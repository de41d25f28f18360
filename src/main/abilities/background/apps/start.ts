// Fills the registry: the integrations that ship with the program, then those that a person has added as files. The
// latter are listed and refused, as nothing yet asks the person to allow them.
import { readdir, readFile } from 'node:fs/promises';
import path from 'node:path';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { BUILT_IN } from './built-in.ts';
import { grantIntegration, grantPermissions } from './grants.ts';
import { RISKS } from './integration.ts';
import { loadManifest } from './manifest/load-manifest.ts';
import { registerIntegration } from './registry.ts';

const log = logger('integrations');

export const integrationsFolder = (): string => dataPath('integrations');

async function manifestFiles(): Promise<string[]> {
  const names = await readdir(integrationsFolder()).catch(() => []);
  return names.filter((name) => name.toLowerCase().endsWith('.json'));
}

async function readManifest(file: string): Promise<unknown> {
  return JSON.parse(await readFile(path.join(integrationsFolder(), file), 'utf8'));
}

async function loadFile(file: string): Promise<void> {
  const load = loadManifest(await readManifest(file));
  if (!load.ok) {
    log.warn([`${file} was not loaded:`, ...load.problems.map((problem) => `  ${problem}`)].join('\n'));
    return;
  }
  const { integration } = load.loaded;
  registerIntegration(integration);
  log.info(`loaded ${integration.id} v${integration.version} from ${file}`);
}

/** They may do all that they declare. */
function registerBuiltInIntegrations(): void {
  for (const integration of BUILT_IN) {
    registerIntegration(integration);
    const highest = RISKS.findLast((risk) => integration.operations.some((one) => one.risk === risk));
    grantIntegration(integration, highest ?? 'safe');
  }
}

/** A file that cannot be used stops no other. What it brings may do nothing until the person has allowed it. */
export async function startIntegrations(): Promise<void> {
  registerBuiltInIntegrations();
  for (const file of await manifestFiles()) {
    await loadFile(file).catch((error: unknown) => log.warn(`${file} could not be read:`, error));
  }
}

/**
 * Allows an added integration all that its file asks for. False when there is no such file, or none that can be used.
 * @public Nothing calls it yet
 */
export async function allowIntegration(id: string): Promise<boolean> {
  try {
    for (const file of await manifestFiles()) {
      const manifest = await readManifest(file);
      if (asString(asRecord(manifest).id) !== id) continue;
      const load = loadManifest(manifest);
      if (load.ok) grantPermissions(load.loaded.manifest);
      return load.ok;
    }
  } catch {
    // A file on the way that cannot be read leaves open which one was meant.
  }
  return false;
}
