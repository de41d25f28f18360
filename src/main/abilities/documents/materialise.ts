// Keeps a document's text in a file, so that each version of it is converted once. So it does for text in another
// encoding than UTF-8.
import { randomUUID } from 'node:crypto';
import { existsSync, type Stats } from 'node:fs';
import { mkdir, mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../shared/basics/plain-trouble.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { scratchPath } from '../../core/files/scratch.ts';
import { decodeText, encodingOf } from '../../core/files/text-encoding.ts';
import { renameInTime } from '../../core/store/atomic-file.ts';
import { shortHash } from '../../core/store/digest.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { canExtract, extractText } from './extract.ts';
import { underNumbers, type ExtractedText } from './extracted-text.ts';

/** Larger text files are hardly written by hand, and each would be read whole to tell its encoding. */
const MAX_DECODED_BYTES = 16 * 1024 ** 2;

export interface Materialised {
  /** The text file, or the given path when there is none. */
  path: string;
  /** Absent when the text was there already. */
  extracted?: ExtractedText;
  error?: string;
}

/** Where what is converted while incognito waits until the program quits. A killed one's goes at the next start. */
let privateFolder: Promise<string> | undefined;

export async function discardPrivateTexts(): Promise<void> {
  const folder = await privateFolder?.catch(() => null);
  privateFolder = undefined;
  if (folder) await rm(folder, { recursive: true, force: true });
}

/** Through a temporary name: a file that is there is taken to be whole. */
async function keep(folder: string, name: string, text: string): Promise<void> {
  const temporary = join(folder, `${randomUUID()}.tmp`);
  await mkdir(folder, { recursive: true });
  await writeFile(temporary, text);
  await renameInTime(temporary, join(folder, name));
}

/** Whoever reads a PDF's text is told where each of its pages begins, and which are missing from it. */
function textToKeep({ text, kind, pages = [] }: ExtractedText): string {
  const all = pages.map((page, index) => ({ page: index + 1, text: page }));
  const { read = [], missing = [] } = Object.groupBy(all, (page) => (page.text.trim() ? 'read' : 'missing'));
  const whole = kind === 'pdf' && pages.length > 1 ? underNumbers(read) : text;
  return missing.length > 0
    ? `${whole}\n\n[No text could be read on page ${missing.map(({ page }) => page).join(', ')}. What stands there may be a picture.]`
    : whole;
}

/** Null for a file that can be read as it is. */
async function fromOtherEncoding(path: string, size: number): Promise<ExtractedText | null> {
  if (size > MAX_DECODED_BYTES) return null;
  const bytes = await readFile(path);
  const encoding = encodingOf(bytes);
  return encoding === 'utf-8' ? null : { text: decodeText(bytes), kind: encoding };
}

function nameFor(path: string, { mtimeMs, size }: Stats): string {
  const version = `${path.toLowerCase()}|${Math.round(mtimeMs)}|${size}`;
  return `text-${shortHash(version, 24)}.txt`;
}

/** The text of a document that was read before and is still the same. */
export function storedText(path: string, stats: Stats, cacheDir: string): string | null {
  const textFile = join(cacheDir, nameFor(path, stats));
  return existsSync(textFile) ? textFile : null;
}

export async function materialise(path: string, cacheDir: string): Promise<Materialised> {
  const stats = await stat(path).catch(() => null);
  if (!stats?.isFile()) return { path };
  const folder = isIncognito() ? await (privateFolder ??= mkdtemp(scratchPath('text-'))) : cacheDir;
  const name = nameFor(path, stats);
  const textFile = join(folder, name);
  if (existsSync(textFile)) return { path: textFile };

  let extracted: ExtractedText | null;
  try {
    extracted = canExtract(path) ? await extractText(path) : await fromOtherEncoding(path, stats.size);
  } catch (error) {
    return { path, error: `${basename(path)} could not be read: ${plainTrouble(errorMessage(error))}` };
  }
  if (!extracted) return { path };
  if (extracted.empty || !extracted.text.trim()) {
    const why = extracted.empty ? fillPlaceholders(extracted.empty) : `${basename(path)} contains no text`;
    return { path, extracted, error: why };
  }
  return {
    path: await keep(folder, name, textToKeep(extracted)).then(
      () => textFile,
      () => path,
    ),
    extracted,
  };
}
