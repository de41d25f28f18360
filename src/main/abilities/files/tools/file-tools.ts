// The tools for finding, changing and opening the user's files.
import { onFile, phraseOf } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { isExecutable } from '../../../agent/safety/executables.ts';
import { failingUnlessFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { placeOf } from '../../../agent/safety/place-names.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { asksForChange } from '../../../agent/tools/guards.ts';
import { fileLock } from '../../../agent/tools/sharing/resource-locks.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { waitForFile } from '../arriving/downloads.ts';
import { listFolder } from '../browsing/list.ts';
import { openWithDefault } from '../browsing/open.ts';
import { describeShots, findScreenshots } from '../browsing/screenshots.ts';
import { searchContent, searchFiles } from '../browsing/search.ts';
import {
  copyFile,
  deleteFile,
  holdsText,
  moveFile,
  refuseCopy,
  refuseText,
  writeFile,
} from '../changing/change.ts';

const LISTING_LIMIT_MS = 12 * SECOND_MS;
/** A film takes minutes to get onto a stick. */
const MOVING_LIMIT_MS = 30 * MINUTE_MS;

export const LOOKS = { answers: 'content', actionClass: 'read', verifier: ONLY_READS } as const;
const CHANGES = { actionClass: 'write', asks: 'changes' } as const;

export function clipped(result: ToolResult, maxChars?: number): ToolResult {
  return { ...result, text: clip(result.text, maxChars) };
}

async function listInTime(path: string): Promise<ToolResult> {
  const tooSlow = {
    ok: false,
    text: `Listing ${path} took longer than 12 seconds — the folder is very large. Do not list it again: act on the folder as a whole (delete, move or measure it in one step), or list a smaller folder inside it.`,
  };
  return clipped(await within(LISTING_LIMIT_MS, listFolder(path), tooSlow));
}

export const fileTools: readonly Tool[] = [
  {
    name: 'files.list',
    summary: serverPrompt('tool.files.list', 2),
    args: '{ "path": "downloads" }',
    step: 'look in a folder',
    counts: null,
    insteadOf: 'ls dir tree gci get-childitem',
    ...LOOKS,
    lane: 'quiet',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: (args) => listInTime(str(args.path)),
  },
  {
    name: 'files.search',
    summary: serverPrompt('tool.files.search', 2),
    args: '{ "folder": "~/Documents", "query": "invoice", "inside"?: true }',
    takes: ['folder', 'query', 'inside', 'limit'],
    step: 'search your files',
    ...LOOKS,
    lane: 'quiet',
    paths: ({ folder }) => [folder ?? '~'],
    ...KEEPS_TO_ITSELF,
    async run(args) {
      const [search, usual] = args.inside === true ? [searchContent, 20] : [searchFiles, 40];
      const limit = clamp(num(args.limit, usual), 1, 200);
      return clipped(await search(str(args.folder, '~'), str(args.query), limit));
    },
  },
  {
    name: 'files.screenshots',
    summary: serverPrompt('tool.files.screenshots', 1),
    args: '{ "limit": 2 }',
    step: 'find your screenshots',
    ...LOOKS,
    lane: 'no-screen-in-background',
    paths: () => ['pictures'],
    ...KEEPS_TO_ITSELF,
    async run(args) {
      const shots = await findScreenshots(clamp(num(args.limit, 5), 1, 20));
      return { ok: shots.length > 0, text: describeShots(shots) };
    },
  },
  {
    name: 'files.wait',
    summary: serverPrompt('tool.files.wait', 1),
    args: '{ "folder": "downloads", "name": "IMG-20260913.png", "timeoutMs": 30000 }',
    step: 'wait for the download',
    counts: null,
    actionClass: 'read',
    lane: 'quiet',
    timeoutMs: 135 * SECOND_MS,
    paths: ({ folder }) => [str(folder).trim() || 'downloads'],
    ...KEEPS_TO_ITSELF,
    ...verifiedBy(
      'the file is found on disk, complete and not empty',
      failingUnlessFound((args, { signal }) =>
        waitForFile({
          folder: str(args.folder),
          name: str(args.name ?? args.filename ?? args.file),
          timeoutMs: num(args.timeoutMs, 45_000),
          signal,
        }),
      ),
    ),
  },
  {
    name: 'files.open',
    summary: serverPrompt('tool.files.open', 1),
    args: '{ "path": "~/Downloads/report.pdf" }',
    step: (args) =>
      isExecutable(str(args.path))
        ? {
            text: 'run the program {name} without knowing what it does',
            values: { name: placeOf(resolvePath(str(args.path))) },
          }
        : phraseOf(onFile('open "{name}"', 'open a file'), args),
    actionClass: 'read',
    verifier: unverified('the system says only that it took the file, not that a window shows it'),
    lane: 'present',
    // Opening a program runs it.
    asks: ({ path }) => isExecutable(str(path)),
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: (args) => openWithDefault(str(args.path)),
  },
  {
    name: 'files.write',
    summary: serverPrompt('tool.files.write', 1),
    args: '{ "path": "~/Desktop/notes.txt", "text": "…", "utf8"?: true }',
    step: onFile('save "{name}"', 'save a file'),
    writes: 'path',
    words: 'written',
    counts: 'filesWritten',
    ...CHANGES,
    lane: 'quiet',
    paths: ['path'],
    lock: fileLock('path'),
    app: 'none',
    sends: 'none',
    changes: ({ path }) => [{ action: 'write', path: resolvePath(str(path)) }],
    asks: ({ path, text }, wrote) => {
      const change = { action: 'write', path: resolvePath(str(path)) } as const;
      return !holdsText(change.path, str(text)) && asksForChange(change, wrote);
    },
    refuses: async ({ path }) => refuseText(str(path)),
    ...verifiedBy(
      'the file is measured on disk after the write',
      failingUnlessFound(({ path, text, utf8 }, context) =>
        writeFile(str(path), str(text), { ...context, utf8: utf8 === true }),
      ),
    ),
  },
  {
    name: 'files.move',
    summary: serverPrompt('tool.files.move', 1),
    args: '{ "from": "~/Downloads/a.pdf", "to": "~/Documents/a.pdf" }',
    step: onFile('move "{name}"', 'move a file', 'from'),
    counts: 'filesMoved',
    ...CHANGES,
    lane: 'no-screen-in-background',
    paths: ['from', 'to'],
    lock: fileLock('from', 'to'),
    app: 'none',
    sends: 'none',
    timeoutMs: MOVING_LIMIT_MS,
    changes: ({ from, to }) => [{ action: 'move', path: resolvePath(str(from)), to: resolvePath(str(to)) }],
    ...verifiedBy(
      'the file is measured at its new place',
      failingUnlessFound((args, context) => moveFile(str(args.from), str(args.to), context)),
    ),
  },
  {
    name: 'files.copy',
    summary: serverPrompt('tool.files.copy', 1),
    args: '{ "from": "~/Pictures/trip", "to": "~/Desktop/trip" }',
    step: onFile('copy "{name}"', 'copy a file', 'from'),
    counts: 'filesMoved',
    ...CHANGES,
    lane: 'no-screen-in-background',
    paths: ['from', 'to'],
    lock: fileLock('from', 'to'),
    app: 'none',
    sends: 'none',
    timeoutMs: MOVING_LIMIT_MS,
    changes: ({ from, to }) => [
      { action: 'write', path: resolvePath(str(to)), from: resolvePath(str(from)) },
    ],
    refuses: ({ from, to, replace }) => refuseCopy(str(from), str(to), replace === true),
    ...verifiedBy(
      'the copy gets its name only once it is complete',
      failingUnlessFound((args, context) =>
        copyFile(str(args.from), str(args.to), context, args.replace === true),
      ),
    ),
  },
  {
    name: 'files.delete',
    summary: serverPrompt('tool.files.delete', 1),
    args: '{ "path": "~/Desktop/notes.txt" }',
    step: onFile('delete "{name}"', 'delete a file'),
    counts: 'filesMoved',
    ...CHANGES,
    verifier: unverified('the system takes the file to the Recycle Bin, and nothing looks for it there'),
    lane: 'no-screen-in-background',
    paths: ['path'],
    lock: fileLock('path'),
    app: 'none',
    sends: 'none',
    changes: ({ path }) => [{ action: 'delete', path: resolvePath(str(path)) }],
    run: (args, context) => deleteFile(str(args.path), context),
  },
];
