// Files that the user drops or pastes onto a request. What has no path yet is saved into the day's inbox.
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { GIVEN_FILES, withFiles } from '../../../../shared/agent/given-files.ts';
import type { PastedFile } from '../../../../shared/agent/pasted-file.ts';
import { asBytes, asList, toText } from '../../../../shared/basics/records.ts';
import { clockFields, localDayKey } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { replaceForbidden, writeUnderFreeName } from '../free-name.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';

const MAX_PASTED_BYTES = 40 * 1024 * 1024;
const MAX_NAME_CHARS = 60;
const GENERIC_NAME = /^image\.(?:png|jpe?g|gif|webp)$/i;
const HAS_EXTENSION = /\.[a-z0-9]{2,5}$/i;
const EXTENSIONS = ['png', 'jpg', 'webp', 'gif', 'pdf'];

export function pastedName(offeredName: string, mimeType: string, now: Date): string {
  const extension = EXTENSIONS.find((known) => mimeType.replace('jpeg', 'jpg').includes(known));
  const spaced = collapseSpaces(replaceForbidden(offeredName, ' ')).replaceAll(' .', '.');
  const cleaned = cutText(spaced, MAX_NAME_CHARS).replace(/[. ]+$/, '');
  const name = cleaned && !GENERIC_NAME.test(cleaned) ? cleaned : `Pasted ${clockFields(now).join('')}`;
  return extension && !HAS_EXTENSION.test(name) ? `${name}.${extension}` : name;
}

async function savePasted(offeredName: unknown, mimeType: unknown, content: unknown): Promise<PastedFile> {
  const bytes = asBytes(content);
  if (bytes.length === 0) return { ok: false, error: 'nothing was pasted' };
  if (bytes.length > MAX_PASTED_BYTES)
    return { ok: false, error: 'that is too large to paste; drop the file instead' };
  const now = new Date();
  const inbox = join(knownFolder('documents'), 'Dorvane', 'Inbox', localDayKey(now));
  await mkdir(inbox, { recursive: true });
  const wanted = join(inbox, pastedName(toText(offeredName), toText(mimeType), now));
  return {
    ok: true,
    path: await writeUnderFreeName(wanted, bytes),
  };
}

function taskWithFiles(task: string, paths: readonly unknown[]): string {
  const files = [...new Set(paths.map(toText).filter(Boolean))];
  return files.length > 0 ? withFiles(task.trim(), GIVEN_FILES, files) : task;
}

export function registerDropInIpc(): void {
  handle('agent:save-pasted', savePasted);
  handle('agent:start-with-files', (task: unknown, paths: unknown) =>
    taskWithFiles(toText(task), asList(paths)),
  );
}
