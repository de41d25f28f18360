// Builds a fixture for the pages of a test's web site.
import path from 'node:path';
import { build } from 'vite';
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';

/** The script of a fixture in this folder, with all that it imports. */
export async function pageScript(fixture: string): Promise<string> {
  const entry = path.join(PROJECT_ROOT, 'test/support/browser/fixtures', `${fixture}.ts`);
  const built = await build({
    configFile: false,
    logLevel: 'silent',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: { write: false, lib: { entry, name: 'fixture', formats: ['iife'] } },
  });
  return asString(asRecord(Array.isArray(built) && built[0]?.output[0]).code);
}
