// A start builds only when something has changed since the last build, which takes minutes on a busy computer.
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { isRecord, parseJson } from '../../src/shared/basics/records.ts';
import { EXTENSION_FOLDER } from '../../src/shared/browser/protocol.ts';
import { commitId, type Host, outputFolder, ROOT } from './configs.ts';

/** All that a build reads. The packages are those of the lock file. */
const FOLDERS = ['src', 'server', 'extension', 'resources', 'scripts/build'];
const FILES = ['package.json', 'package-lock.json'];
const NOTE = path.join(ROOT, 'dist/built.json');

/** Of the contents: a copy, or a change that was taken back, has new dates. */
export function sourcesNow(): string {
  const inFolders = FOLDERS.flatMap((folder) =>
    readdirSync(path.join(ROOT, folder), { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => path.relative(ROOT, path.join(entry.parentPath, entry.name))),
  );
  const hash = createHash('sha256').update(commitId());
  for (const file of [...FILES, ...inFolders.sort()]) {
    const content = readFileSync(path.join(ROOT, file));
    hash.update(`\n${file} ${content.length}\n`).update(content);
  }
  return hash.digest('hex');
}

/** `sources` are those from before the build: what changed while it ran is not in it. */
export function noteBuild(hosts: readonly Host[], sources: string): void {
  writeFileSync(NOTE, JSON.stringify({ hosts, sources }));
}

export function forgetBuild(): void {
  rmSync(NOTE, { force: true });
}

export function isBuilt(host: Host): boolean {
  const outputs = [outputFolder('pages'), outputFolder(host), path.join(ROOT, EXTENSION_FOLDER)];
  if (![NOTE, ...outputs].every((output) => existsSync(output))) return false;
  const note = parseJson(readFileSync(NOTE, 'utf8'));
  return (
    isRecord(note) && Array.isArray(note.hosts) && note.hosts.includes(host) && note.sources === sourcesNow()
  );
}
