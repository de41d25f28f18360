// Paths inside the vault. Nothing that a model writes as a note or a folder can lead out of it.
import { realpathSync } from 'node:fs';
import { relative, resolve, sep } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asTrimmed } from '../../../../shared/basics/records.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { asSystemReads, realPath } from '../../../core/files/resolve-path.ts';
import { refusal, type Refusal } from '../services/refusal.ts';

export const NOTE_EXTENSION = /\.(?:md|markdown)$/i;

const MAX_SHOWN = 80;
const OUTSIDE = /^(?:[a-z]:|[\\/~])/i;
const NOT_IN_NOTE_NAMES = /[\u0000-\u001F"<>:|?*]/;
const NOT_IN_FOLDER_NAMES = /[":*?<>|]/;
const SEPARATORS = /[\\/]+/;

/** "." and "..", and hidden folders such as .obsidian. */
function hasHiddenPart(parts: readonly string[]): boolean {
  return parts.some((part) => part.startsWith('.'));
}

/** The file of a note. Without an extension it is given ".md". */
export function notePath(vault: string, note: unknown): string | Refusal {
  const text = asTrimmed(note);
  if (!text) return refusal('"note" is required — its path inside the vault, like "Projects/Plan"');
  if (OUTSIDE.test(text)) {
    const shown = JSON.stringify(text.slice(0, MAX_SHOWN));
    return refusal(`"note" must be a path inside the vault, not ${shown}`);
  }
  if (NOT_IN_NOTE_NAMES.test(text)) return refusal('"note" has characters a file name cannot have');
  const parts = text.split(SEPARATORS).filter(Boolean);
  if (parts.length === 0 || hasHiddenPart(parts))
    return refusal(
      '"note" must be a plain path inside the vault — no "..", and nothing in hidden folders like .obsidian',
    );
  const hasExtension = parts.at(-1)?.includes('.');
  if (hasExtension && !NOTE_EXTENSION.test(text))
    return refusal('only Markdown notes (.md) can be read or written here');
  const path = asSystemReads(resolve(vault, ...parts)) + (hasExtension ? '' : '.md');
  return isInside(vault, path) && path !== resolve(vault) ? path : refusal('"note" must be inside the vault');
}

/** The vault itself when no folder is named. */
export function folderPath(vault: string, folder: unknown): string | Refusal {
  const parts = asTrimmed(folder).split(SEPARATORS).filter(Boolean);
  if (hasHiddenPart(parts) || parts.some((part) => NOT_IN_FOLDER_NAMES.test(part)))
    return refusal('"folder" must be a plain folder inside the vault');
  const path = asSystemReads(resolve(vault, ...parts));
  return isInside(vault, path) ? path : refusal('"folder" must be inside the vault');
}

/** Whether a path still lies in the vault once its links are followed, also one that does not exist yet. */
export function staysInside(vault: string, path: string): boolean {
  return orElse(() => isInside(realpathSync.native(vault), realPath(path)), false);
}

export function relativeName(vault: string, path: string): string {
  return relative(vault, path).replaceAll(sep, '/');
}
