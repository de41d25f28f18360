// Fills in the Open or Save dialog that an app has on screen. A save counts only once the file is on the disk.
import { readdir } from 'node:fs/promises';
import { basename, dirname, extname, join, win32 } from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { hasWayBack } from '../../../agent/safety/way-back.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { pause } from '../../../agent/tools/pause.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { driveFileDialog, type FileDialogResult } from '../../../core/win32/controls.ts';
import { binarySize, measure } from '../../files/operation.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { meaningOf, type WordTable } from '../pointer/input-words.ts';

const SAVE_WAIT_MS = 10 * SECOND_MS;
const SAVE_POLL_MS = 250;
/** Some file systems keep a file's time only to two seconds. */
const FILE_TIME_SLACK_MS = 2 * SECOND_MS;

type DialogMode = 'open' | 'save';

const MODE_WORDS: WordTable<DialogMode> = [
  ['open', ['open', 'upload', 'attach', 'choose', 'select', 'pick', 'import', 'browse']],
  ['save', ['save', 'save as', 'saveas', 'export', 'download']],
];

function parseDialogMode(word: unknown): DialogMode | null {
  return meaningOf(MODE_WORDS, word);
}

/** What to type into the dialog: the folder to show, and the names as its name box takes several. */
function openDialogSelection(
  paths: readonly string[],
): { folder: string; names: string } | { error: string } {
  const files = paths.map((path) => path.trim()).filter(Boolean);
  const [first] = files;
  if (!first) return { error: 'no file was named' };
  if (new Set(files.map((file) => win32.normalize(win32.dirname(file)).toLowerCase())).size > 1) {
    return {
      error:
        'those files are in different folders, and a Windows file dialog can only pick several files from the one folder it is showing — pick them one dialog at a time, or move them into one folder first',
    };
  }
  const names =
    files.length > 1 ? files.map((file) => `"${win32.basename(file)}"`).join(' ') : win32.basename(first);
  return { folder: win32.dirname(first), names };
}

/** To a name without an extension, the app may add its own. */
async function namesItMayHave(path: string): Promise<string[]> {
  if (extname(path)) return [path];
  const stem = `${basename(path).toLowerCase()}.`;
  const beside = await readdir(dirname(path)).catch((): string[] => []);
  const extended = beside.filter((name) => name.toLowerCase().startsWith(stem));
  return [path, ...extended.map((name) => join(dirname(path), name))];
}

/** `stale`: only a file from before the save is there. */
async function savedFile(
  path: string,
  startedAt: number,
  signal: AbortSignal,
): Promise<{ path: string; bytes: number; stale: boolean } | null> {
  const deadline = Date.now() + SAVE_WAIT_MS;
  let older = null;
  do {
    for (const candidate of await namesItMayHave(path)) {
      const stats = await measure(candidate);
      if (!stats?.isFile()) continue;
      const found = {
        path: candidate,
        bytes: stats.size,
        stale: stats.mtimeMs < startedAt - FILE_TIME_SLACK_MS,
      };
      if (found.stale) older = found;
      else if (found.bytes > 0) return found;
    }
    await pause(SAVE_POLL_MS, signal);
  } while (Date.now() < deadline && !signal.aborted);
  return older;
}

export function filesNamed({ paths, path, file }: UnknownRecord): string[] {
  const written: unknown[] = Array.isArray(paths) ? paths : [path ?? file];
  return written.map((each) => resolvePath(str(each))).filter(Boolean);
}

/** The dialog may be a web page's, which then has the file. And what is saved may replace one, or be run. */
export function pickingAsks(args: UnknownRecord, wrote?: (path: string) => boolean): boolean {
  const saves = args.mode === 'save' && args.overwrite !== true;
  return !saves || !filesNamed(args).every((path) => hasWayBack({ action: 'write', path }, wrote));
}

/** Why these paths cannot go into the dialog, or null. */
async function objectionTo(paths: string[], mode: DialogMode | null): Promise<string | null> {
  const refusal = paths.map((path) => refuse(path)).find(Boolean);
  if (refusal) return refusal;
  const isSeveral = paths.length > 1;
  if (isSeveral && mode === 'save') {
    return 'a Save dialog saves one file. Several paths only make sense in an Open dialog.';
  }
  if (!isSeveral && mode !== 'open') return null;
  const found = await Promise.all(paths.map(measure));
  const missing = paths.filter((_, index) => !found[index]?.isFile());
  if (missing.length === 0) return null;
  return `${missing.join(', ')} ${missing.length === 1 ? 'does' : 'do'} not exist, so there is nothing to open. HINT: files.search finds it by name.`;
}

function dialogFailure({
  error = 'the dialog did not accept it',
  title,
  message,
}: FileDialogResult): ToolResult {
  const windowsSaid = message && !error.includes(message) ? ` — Windows said: "${message}"` : '';
  return failed(`${error}${title ? ` (dialog: "${title}")` : ''}${windowsSaid}`);
}

function kindNote(said: DialogMode | null, found: DialogMode): string {
  if (!said || said === found) return '';
  return ` Note: you said ${said}, but the dialog on screen was ${found === 'open' ? 'an Open' : 'a Save'} dialog, so it was treated as one.`;
}

export async function pickFile(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const paths = filesNamed(args);
  const [path] = paths;
  if (!path) return failed('which file? give "path" as a full path, or "paths" for several.');
  const mode = parseDialogMode(args.mode);
  const objection = await objectionTo(paths, mode);
  if (objection) return failed(objection);
  const selection = paths.length > 1 ? openDialogSelection(paths) : { folder: '', names: path };
  if ('error' in selection) return failed(selection.error);

  const startedAt = Date.now();
  context.progress(said('Filling in the file dialog'));
  const dialog = await driveFileDialog({
    ...selection,
    mode: mode ?? '',
    overwrite: args.overwrite === true,
  });
  if (!dialog.ok) return dialogFailure(dialog);
  const kind = parseDialogMode(dialog.mode) ?? mode ?? 'open';
  const note = kindNote(mode, kind);
  if (kind === 'open') {
    const what = paths.length > 1 ? `${paths.length} files (${selection.names})` : path;
    return succeeded(
      `picked ${what} in "${dialog.title ?? 'the Open dialog'}", and the dialog closed.${note} That proves the dialog took it — not that the app has done anything with it yet. Check the app itself (page.attachments for a browser upload) before relying on it.`,
    );
  }

  const saved = await savedFile(path, startedAt, context.signal);
  if (!saved || saved.stale) {
    const why = saved
      ? `${saved.path} on disk is older than this save — it was not rewritten`
      : `no file appeared at ${path}`;
    return failed(
      `the Save dialog closed, but ${why} within ten seconds. The app may still be writing it, may have saved it under another name, or may have shown a message of its own. HINT: files.list the folder, or take a screen.capture.`,
    );
  }
  const replaced = dialog.replaced ? ', replacing the file that was there' : '';
  return {
    ok: true,
    text: `saved ${saved.path} through "${dialog.title ?? 'the Save dialog'}"${replaced}; the dialog closed and the file is on disk at ${binarySize(saved.bytes)}.${note}`,
    file: { path: saved.path, name: basename(saved.path), bytes: saved.bytes },
  };
}
