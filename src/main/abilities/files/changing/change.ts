// Writing, moving and deleting: vetted, confirmed, and never without a way back.
import { readFileSync } from 'node:fs';
import fs from 'node:fs/promises';
import { basename, dirname } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { said } from '../../../../shared/language/said.ts';
import { countWords } from '../../../../shared/text/letters.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { noteBeforeChange, noteKnown, refuseIfSaved } from '../../../agent/tools/sharing/known-files.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { isWindows, trashName } from '../../../core/machine/os.ts';
import { makeFolderFor } from '../../../core/files/folder-for.ts';
import { copyPath, movePath } from '../../../core/files/move-path.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { withSecretsOf } from '../../../core/files/secret-text.ts';
import { decodeText, encodeText, encodingOf } from '../../../core/files/text-encoding.ts';
import { writeWhole } from '../../../core/files/write-whole.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { forgetIndex } from '../chunk-index/cache.ts';
import { binarySize, measure, onVetted } from '../operation.ts';
import {
  isStrict,
  refuseChange,
  refuseAsWhole,
  type FileConfirmRequest,
  type FileOpOptions,
} from '../../../core/files/guard.ts';
import { backupBeforeOverwrite, backupLine, noteWritten } from './backups.ts';
import { confirmationRefusal } from './confirm.ts';

/** The path is vetted again after the answer, which may have taken long enough for a link to appear in it. */
export async function confirmed(
  request: FileConfirmRequest,
  options?: FileOpOptions,
): Promise<ToolResult | null> {
  if (request.action === 'write') noteBeforeChange(request.path, options?.runId);
  const refusal = (await confirmationRefusal(request, options)) ?? refuseChange(request.path, options);
  return refusal ? failed(refusal) : null;
}

async function dropIndex(path: string, options?: FileOpOptions): Promise<void> {
  if (isStrict(options)) await forgetIndex(path, options?.cacheDir);
}

export async function fileAt(path: string): Promise<Pick<ToolResult, 'file'>> {
  const stats = await measure(path);
  return stats?.isFile() ? { file: { path, name: basename(path), bytes: stats.size } } : {};
}

/** The new content stands beside the old one until it is whole. */
async function refuseFullDisk(path: string, { length: needed }: Uint8Array): Promise<void> {
  const disk = await fs.statfs(dirname(path)).catch(() => null);
  // Some network drives do not tell their size.
  if (!disk?.blocks) return;
  const free = disk.bavail * disk.bsize;
  if (needed > free)
    throw new Error(
      `the disk is full: ${binarySize(needed)} needed, ${binarySize(free)} free. Nothing was written — ask the person to free some space`,
    );
}

/** Longer texts are told by their beginning. */
const MAX_READ_BYTES = 8 * 1024 * 1024;

/** Without the mark, Windows PowerShell and Excel read Arabic as the letters of an old code page. */
function needsMark(path: string, text: string): boolean {
  return isWindows() && /\.(?:ps[dm]?1|csv)$/i.test(path) && /[^\0-\x7F]/.test(text);
}

interface WrittenText {
  bytes: Buffer;
  /** What other programs may not expect of the file, for the model. */
  note: string;
}

/**
 * In the encoding and with the line ends of the file that is replaced, since the program that reads it expects them.
 * cmd.exe misreads labels in a batch file without Windows' own.
 */
async function likeBefore(path: string, given: string, utf8 = false): Promise<WrittenText> {
  const size = (await measure(path))?.size ?? 0;
  const before = await readRange(path, 0, Math.min(size, MAX_READ_BYTES)).catch(() => Buffer.alloc(0));
  const encoding = encodingOf(before, size > MAX_READ_BYTES);
  const textBefore = decodeText(before, true);
  const [lineEnd = /\.(?:bat|cmd)$/i.test(path) ? '\r\n' : ''] = /\r?\n/.exec(textBefore) ?? [];
  const whole = size > 0 ? withSecretsOf(textBefore, given) : given;
  const text = lineEnd ? whole.replace(/\r?\n/g, lineEnd) : whole;

  const kept = utf8 || encoding === 'utf-8' ? null : encodeText(text, encoding);
  if (kept)
    return { bytes: kept, note: ` It is still ${encoding}, as before. With "utf8": true it becomes UTF-8.` };
  const isMarked = text.startsWith('\uFEFF') || before.toString('hex', 0, 3) === 'efbbbf';
  const bytes = Buffer.from(
    !text.startsWith('\uFEFF') && (isMarked || needsMark(path, text)) ? `\uFEFF${text}` : text,
  );
  const note =
    utf8 || encoding === 'utf-8'
      ? ''
      : ` It was ${encoding}, which lacks some of these characters, so it is UTF-8 now: an older program may show them wrongly.`;
  return { bytes, note };
}

/** A file that is open in another program, or only for reading, is told of in words, and not by the system's code. */
async function orPlainly<Result>(failure: string, change: () => Promise<Result>): Promise<Result> {
  try {
    return await change();
  } catch (error) {
    const trouble = plainTrouble(errorMessage(error));
    if (trouble === errorMessage(error)) throw error;
    throw new Error(`${failure}. ${trouble}`, { cause: error });
  }
}

/**
 * For a path that is already vetted and allowed. Gives the sentence about the backup, if one was due. Whoever changes what
 * the file holds now calls `noteKnown` before reading it.
 */
export async function backUpAndWrite(
  path: string,
  bytes: Uint8Array,
  options?: FileOpOptions,
): Promise<string> {
  refuseIfSaved(path, options?.runId);
  const backup = await backupBeforeOverwrite(path, options);
  await makeFolderFor(path);
  await refuseFullDisk(path, bytes);
  await orPlainly(`${path} could not be written`, () => writeWhole(path, bytes));
  if (!(await measure(path)))
    throw new Error(`${path} was written and is gone again. A virus scanner may have taken it away`);
  noteWritten(path, backup, options?.runId);
  noteKnown(path, options?.runId);
  await dropIndex(path, options);
  return backupLine(backup);
}

/** Text under such a name is a file that no program opens. */
const DOCUMENT = /\.(?:docx?|xls[xm]?|pptx?|od[tsp]|pdf)$/i;

export function refuseText(path: string): string | null {
  return DOCUMENT.test(path)
    ? `${path} is not a plain text file, so text written there could not be opened. Write a Word document or a PDF with doc.write, and a workbook with sheet.create.`
    : null;
}

/** Whether a file says just that already, so that nobody need be asked about it. */
export function holdsText(path: string, text: string): boolean {
  if (sizeOf(path) > MAX_READ_BYTES) return false;
  const plain = (written: string) => written.replaceAll('\r\n', '\n').trimEnd();
  return orElse(() => {
    const held = decodeText(readFileSync(path));
    return plain(held) === plain(withSecretsOf(held, text));
  }, false);
}

interface WriteOptions extends FileOpOptions {
  /** Also where the file that is replaced has another encoding. */
  utf8?: boolean;
}

function write(written: string, content: string | Uint8Array, options?: WriteOptions): Promise<ToolResult> {
  const isText = typeof content === 'string';
  const amount = isText
    ? `${content.length} characters (${counted(countWords(content), 'word')})`
    : `${content.length.toLocaleString('en-US')} bytes`;
  async function replace(path: string): Promise<ToolResult> {
    const refusal = isText && refuseText(path);
    if (refusal) return failed(refusal);
    const values = { path, n: isText ? content.length : content.length.toLocaleString('en-US') };
    const detail = (await measure(path))
      ? said(isText ? 'Overwrite {path} with {n} characters.' : 'Overwrite {path} — {n} bytes.', values)
      : said(isText ? 'Create {path} with {n} characters.' : 'Create {path} — {n} bytes.', values);
    const declined =
      isText && holdsText(path, content) ? null : await confirmed({ action: 'write', path, detail }, options);
    if (declined) return declined;
    const { bytes, note } = isText
      ? await likeBefore(path, content, options?.utf8)
      : { bytes: content, note: '' };
    const backup = await backUpAndWrite(path, bytes, options);
    const made = await fileAt(path);
    const onDisk = isText && made.file ? ` (${made.file.bytes} bytes on disk)` : '';
    const text = `wrote ${amount} to ${path}${onDisk}.${note}${backup}`;
    return { ...succeeded(text), ...made, ...(backup && { replaced: backup.trim() }) };
  }
  return onVetted(written, options, replace, refuseChange);
}

export const writeFile: (path: string, text: string, options?: WriteOptions) => Promise<ToolResult> = write;
export const writeBytes: (path: string, bytes: Uint8Array, options?: FileOpOptions) => Promise<ToolResult> =
  write;

/** Somebody may delete such a file for its space. */
const LARGE_BYTES = 1024 ** 2;
const STILL_TAKES_SPACE = 'Its space is free only once the bin is emptied';

/** Nothing is ever deleted outright. */
export function deleteFile(written: string, options?: FileOpOptions): Promise<ToolResult> {
  async function trash(path: string): Promise<ToolResult> {
    const before = await measure(path);
    if (!before) return failed(`${path} does not exist`);
    const declined = await confirmed(
      { action: 'delete', path, detail: said('Move {path} to {bin}.', { path, bin: trashName() }) },
      options,
    );
    if (declined) return declined;
    await platform().shell.trash(path);
    await dropIndex(path, options);
    const space = before.isFile() && before.size >= LARGE_BYTES ? `. ${STILL_TAKES_SPACE}` : '';
    return succeeded(`moved ${path} to the Recycle Bin${space}`);
  }
  return onVetted(written, options, trash, refuseAsWhole);
}

interface Transfer {
  action: 'move' | 'copy';
  /** A file may take the place of another, which is copied aside first. */
  replaces?: boolean;
}

/** A new name that differs only in case finds the file itself on Windows, and is no clash where it is renamed. */
async function clash(from: string, to: string, { action, replaces }: Transfer): Promise<string | null> {
  const [source, target] = await Promise.all(
    [from, to].map((path) => fs.lstat(path, { bigint: true }).catch(() => null)),
  );
  const isItself = from.toLowerCase() === to.toLowerCase() && source?.ino === target?.ino;
  if (!target || (action === 'move' && isItself)) return null;
  if (target.isDirectory())
    return `${to} is a folder that already exists — give the whole new path, with the name at its end`;
  // That a source is missing is for the copy itself to say: an earlier step may still make it.
  const canReplace = action === 'copy' && !isItself && source?.isFile() !== false && target.isFile();
  if (canReplace && replaces) return null;
  const way = canReplace ? 'give "replace": true, which copies that file aside' : 'delete that file';
  return `${to} already exists, and nothing is replaced — choose another name, or ${way} first`;
}

/** Why a copy would come to nothing, also after a yes. */
export function refuseCopy(source: string, destination: string, replaces: boolean): Promise<string | null> {
  return clash(resolvePath(source), resolvePath(destination), { action: 'copy', replaces });
}

interface Steps {
  request: (from: string, to: string) => FileConfirmRequest;
  /** Gives what was done, in a few words. */
  carry: (from: string, to: string) => Promise<string>;
}

function transfer(
  [source, destination]: readonly [string, string],
  options: FileOpOptions | undefined,
  { request, carry, ...kind }: Transfer & Steps,
): Promise<ToolResult> {
  async function go(from: string, to: string): Promise<ToolResult> {
    const isTaken = async () => {
      const reason = await clash(from, to, kind);
      return reason ? failed(reason) : null;
    };
    const stopped = (await isTaken()) ?? (await confirmed(request(from, to), options)) ?? (await isTaken());
    if (stopped) return stopped;
    // Before any folder is made for it.
    if (!(await fs.lstat(from).catch(() => null))) return failed(`${from} does not exist`);
    await makeFolderFor(to);
    const failure = `${from} could not be ${kind.action === 'copy' ? 'copied' : 'moved'} to ${to}`;
    return { ...succeeded(await orPlainly(failure, () => carry(from, to))), ...(await fileAt(to)) };
  }
  return onVetted(
    source,
    options,
    (from) => onVetted(destination, options, (to) => go(from, to), refuseChange),
    refuseAsWhole,
  );
}

export function moveFile(source: string, destination: string, options?: FileOpOptions): Promise<ToolResult> {
  return transfer([source, destination], options, {
    action: 'move',
    request: (path, to) => ({ action: 'move', path, to, detail: said('Move {path} to {to}.', { path, to }) }),
    async carry(from, to) {
      await movePath(from, to, options?.signal);
      await dropIndex(from, options);
      return `moved ${from} to ${to}`;
    },
  });
}

/** What is replaced can always be put back: without a copy of it, it stays. */
async function copyAside(path: string): Promise<string> {
  const backup = await backupBeforeOverwrite(path);
  if (backup && 'skipped' in backup)
    throw new Error(
      `${path} was not replaced, as no copy of it could be kept (${backup.skipped}) — choose another name, or delete that file first`,
    );
  return backupLine(backup);
}

export function copyFile(
  source: string,
  destination: string,
  options?: FileOpOptions,
  replaces = false,
): Promise<ToolResult> {
  return transfer([source, destination], options, {
    action: 'copy',
    replaces,
    request: (from, path) => ({
      action: 'write',
      path,
      from,
      detail: said('Copy {path} to {to}.', { path: from, to: path }),
    }),
    async carry(from, to) {
      refuseIfSaved(to, options?.runId);
      const backup = replaces ? await copyAside(to) : '';
      const { files, bytes } = await copyPath(from, to, options?.signal);
      noteKnown(to, options?.runId);
      await dropIndex(to, options);
      return `copied ${from} to ${to} (${counted(files, 'file')}, ${binarySize(bytes)})${backup && `.${backup}`}`;
    },
  });
}
