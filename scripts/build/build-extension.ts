// Builds the browser helper into a folder that a browser can load as it is.
import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { build } from 'vite';
import manifest from '../../extension/manifest.json' with { type: 'json' };
import program from '../../package.json' with { type: 'json' };
import { EXTENSION_FOLDER } from '../../src/shared/browser/protocol.ts';
import { extensionScriptConfig, ROOT } from './configs.ts';

const SCRIPTS = ['worker', 'page', 'media', 'popup'];
const PLAIN_FILES = {
  'popup.html': 'extension/popup/popup.html',
  'popup.css': 'extension/popup/popup.css',
  'icon.png': 'resources/icons/mark.png',
};

/** A manifest's version can hold only numbers: 1.2.0-beta.3 becomes 1.2.0.3. */
function manifestVersion(version: string): string {
  return version.replace(/-beta\.(\d+)$/, '.$1').replace(/-.*/, '');
}

export async function buildExtension(folder = path.join(ROOT, EXTENSION_FOLDER)): Promise<void> {
  await mkdir(folder, { recursive: true });
  const versioned = { ...manifest, version: manifestVersion(program.version) };
  await Promise.all([
    writeFile(path.join(folder, 'manifest.json'), JSON.stringify(versioned, null, 2)),
    ...Object.entries(PLAIN_FILES).map(([name, from]) =>
      copyFile(path.join(ROOT, from), path.join(folder, name)),
    ),
    ...SCRIPTS.map((name) => build(extensionScriptConfig(name, folder))),
  ]);
}
