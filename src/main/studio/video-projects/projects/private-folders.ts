// The sound of videos that are made in incognito: voice clips, and fetched music. Everything else of such a project
// stays in memory.
import { mkdtempSync } from 'node:fs';
import { removeScratch, scratchPath } from '../../../core/files/scratch.ts';

const BEGINNING = 'private-video-';

export function openPrivateFolder(): string {
  return mkdtempSync(scratchPath(BEGINNING));
}

export function removePrivateFolders(): void {
  removeScratch(BEGINNING);
}
