// The sound of videos that are made in incognito: voice clips, and fetched music. Everything else of such a project
// stays in memory.
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { platform } from '../../../../platform/current.ts';

const PREFIX = 'dorvane-private-video-';

export function openPrivateFolder(): string {
  return mkdtempSync(join(platform().app.paths.temp, PREFIX));
}

export function removePrivateFolders(): void {
  const { temp } = platform().app.paths;
  for (const name of orElse(() => readdirSync(temp), []))
    if (name.startsWith(PREFIX)) bestEffort(() => rmSync(join(temp, name), { recursive: true, force: true }));
}
