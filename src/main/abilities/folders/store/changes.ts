// Who hears of a changed folder, and the folders' names for callers that cannot wait.
import { closeSync, openSync, readSync } from 'node:fs';
import { join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asRecord, asTrimmed, parseJson } from '../../../../shared/basics/records.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { isFolder, textOf } from '../../../core/store/file-facts.ts';
import { fileNamesIn } from '../../../core/store/upkeep.ts';
import { manifestFile } from './manifest.ts';

/** A manifest's name stands near its beginning, and the rest of it can be long. */
const HEAD_BYTES = 2048;
const NAME_LINE = /^ "name": (".*"),$/m;

const changes = new Emitter<[folder: string]>();
let names: { root: string; list: string[] } | undefined;

export const onKnowledgeChange = changes.on;

export function notifyChange(folder: string): void {
  names = undefined;
  changes.emit(folder);
}

/** The directory that holds the folders. It may not exist yet. */
export function knowledgeRoot(): string {
  return join(knownFolder('documents'), 'Dorvane', 'Folders');
}

function headOf(file: string): string {
  const descriptor = openSync(file, 'r');
  try {
    const head = Buffer.alloc(HEAD_BYTES);
    return head.toString('utf8', 0, readSync(descriptor, head));
  } finally {
    closeSync(descriptor);
  }
}

function nameOf(dir: string): string {
  const file = manifestFile(dir);
  const line = NAME_LINE.exec(orElse(() => headOf(file), ''))?.[1];
  return asTrimmed(line ? parseJson(line) : asRecord(parseJson(textOf(file))).name);
}

export function folderNames(): readonly string[] {
  const root = knowledgeRoot();
  if (names?.root !== root) {
    const directories = fileNamesIn(root).filter(
      (name) => !name.startsWith('.') && isFolder(join(root, name)),
    );
    names = { root, list: directories.map((name) => nameOf(join(root, name)) || name) };
  }
  return names.list;
}
