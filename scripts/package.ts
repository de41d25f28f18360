// npm run package: makes this system's installers in release/ from what has been built.
// With --check it only makes sure that the configuration is valid and that all that it names is there.
import { globSync } from 'node:fs';
import { DebugLogger } from 'builder-util';
import { validateConfiguration } from 'app-builder-lib/out/util/config/config.js';
import { build } from 'electron-builder';
import { ROOT } from './build/configs.ts';
import { findWorkers } from './build/find-workers.ts';
import { BUILDER_CONFIG, HOST_FILES, ICONS, NATIVE_PACKAGES, PLAIN_FILES } from './package/builder-config.ts';

await validateConfiguration(BUILDER_CONFIG, new DebugLogger(false));

const workers = Object.keys(findWorkers()).map((name) => `dist/electron/${name}.worker.js`);
const named = [...HOST_FILES, ...workers, ...PLAIN_FILES, ...NATIVE_PACKAGES, ...Object.values(ICONS)];
const missing = named.filter((pattern) => globSync(pattern, { cwd: ROOT }).length === 0);
if (missing.length > 0) {
  console.error(`The package would lack: ${missing.join(', ')}`);
  process.exit(1);
}

if (process.argv.includes('--check'))
  console.log('The packaging configuration is valid, and its files are there.');
else await build({ projectDir: ROOT, config: BUILDER_CONFIG, publish: 'never' });
