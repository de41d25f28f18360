// The agent's tools for editing the user's recordings. What does the work is loaded when one is first called.
import { onFile } from '../../../shared/agent/step-words.ts';
import { asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { pathsAmong } from '../../../shared/agent/tool-facts.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../agent/reasoning/goal/coverage.ts';
import { showingWhatItFound, verifiedBy } from '../../agent/tools/checked.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { changesIn } from './request/edit-plan.ts';
import { CHANGE_FIELDS, EDIT_FIELDS } from './tools/fields.ts';
import { loadedRun } from './tools/loaded-run.ts';

/** A recording is opened and heard by whichever tool first meets it, and a long export takes as long. */
const TIMEOUT_MS = 20 * MINUTE_MS;
/** An editor that the edit goes on to may have to start first, and then builds it. */
const EDITOR_MS = 10 * MINUTE_MS;

const EVERY = {
  lane: 'quiet',
  timeoutMs: TIMEOUT_MS,
  paths: pathsAmong('media', 'path', 'file', 'music', 'image'),
  ...KEEPS_TO_ITSELF,
} as const;
const READS = { ...EVERY, actionClass: 'read', verifier: ONLY_READS } as const;
const KEEPS = {
  ...EVERY,
  actionClass: 'write',
  verifier: unverified('it changes the edit, and the video shows it only once it is exported'),
} as const;
const SAVES = {
  ...EVERY,
  answers: 'file',
  actionClass: 'write',
} as const;

const pathsWithEdits = (args: UnknownRecord) =>
  [args, ...changesIn(args).flatMap(Object.values)].flatMap((fields) => EVERY.paths(asRecord(fields)));

const saving = (run: Tool['run']) =>
  verifiedBy('the finished file is decoded from its first frame to its last', showingWhatItFound(run));

const editing = () => import('./tools/edit-tool.ts');
const changing = () => import('./tools/change-tools.ts');
const viewing = () => import('./tools/video-tools.ts');

export const footageToolSpecs: readonly Tool[] = [
  {
    name: 'footage.edit',
    summary: serverPrompt('tool.footage.edit', 1),
    args: String.raw`{ "request"?: "caption it and cut the silences", "edits"?: [{ "cut": { "words": "as I said" } }, { "captions": { "position": "top" } }], "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "seconds"?: 60, "max_mb"?: 16, "app"?: "capcut", "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, 'request', 'change', 'edits', 'seconds', 'max_mb', 'app'],
    step: 'edit your recording',
    ...SAVES,
    timeoutMs: TIMEOUT_MS + EDITOR_MS,
    paths: pathsWithEdits,
    ...saving(loadedRun('footage.edit', async () => (await editing()).runEdit)),
  },
  {
    name: 'footage.open',
    summary: serverPrompt('tool.footage.open', 1),
    args: String.raw`{ "path": "C:\\Users\\me\\Videos\\talk.mp4" }`,
    takes: EDIT_FIELDS,
    step: onFile('open "{name}"', 'open a file'),
    ...READS,
    run: loadedRun('footage.open', async () => (await viewing()).runOpen),
  },
  {
    name: 'footage.describe',
    summary: serverPrompt('tool.footage.describe', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "id"?: "f…", "look"?: true }`,
    takes: [...EDIT_FIELDS, 'look'],
    step: 'see what is in your recording',
    ...READS,
    run: loadedRun('footage.describe', async () => (await viewing()).runDescribe),
  },
  {
    name: 'footage.captions',
    summary: serverPrompt('tool.footage.captions', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "on"?: true, "style"?: "karaoke", "position"?: "bottom", "size"?: 1.1, "at"?: "0:12", "text"?: "fixed words", "lines"?: true, "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, ...CHANGE_FIELDS.captions],
    step: 'change the captions',
    ...KEEPS,
    run: loadedRun('footage.captions', async () => (await import('./tools/change-captions.ts')).runCaptions),
  },
  {
    name: 'footage.cut',
    summary: serverPrompt('tool.footage.cut', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "silences"?: true, "fillers"?: true, "words"?: "as I said", "from"?: "0:10", "to"?: "0:25", "keep"?: { "from": "0:00", "to": "1:30" }, "undo"?: "silences", "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, ...CHANGE_FIELDS.cut],
    step: 'cut your recording',
    ...KEEPS,
    run: loadedRun('footage.cut', async () => (await changing()).runCut),
  },
  {
    name: 'footage.shorts',
    summary: serverPrompt('tool.footage.shorts', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "count"?: 3, "seconds"?: 60, "format"?: "9:16", "edits"?: [{ "overlay": { "kind": "lower_third", "name": "…" } }] }`,
    takes: [...EDIT_FIELDS, 'count', 'seconds', 'format', 'edits'],
    step: 'make shorts of your recording',
    ...SAVES,
    paths: pathsWithEdits,
    ...saving(loadedRun('footage.shorts', async () => (await editing()).runShorts)),
  },
  {
    name: 'footage.reframe',
    summary: serverPrompt('tool.footage.reframe', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "format"?: "9:16", "fit"?: true, "focus"?: "left", "turn"?: 90, "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, ...CHANGE_FIELDS.reframe],
    step: 'reframe your recording',
    ...KEEPS,
    run: loadedRun('footage.reframe', async () => (await changing()).runReframe),
  },
  {
    name: 'footage.overlay',
    summary: serverPrompt('tool.footage.overlay', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "kind": "lower_third", "name"?: "…", "title"?: "Founder", "text"?: "…", "size"?: "small", "value"?: 40, "label"?: "growth", "image"?: "C:\\Users\\me\\logo.png", "at"?: "0:05", "from"?: "start", "to"?: "end", "position"?: "bottom", "remove"?: true, "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, ...CHANGE_FIELDS.overlay],
    step: 'put a graphic over your recording',
    ...KEEPS,
    run: loadedRun('footage.overlay', async () => (await changing()).runOverlay),
  },
  {
    name: 'footage.audio',
    summary: serverPrompt('tool.footage.audio', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "music"?: "C:\\Users\\me\\Music\\bed.mp3" | true (choose for me), "music_level"?: -20, "volume"?: 2, "mute"?: true, "from"?: "0:04", "to"?: "0:07", "words"?: "as I said", "sfx"?: false, "id"?: "f…" }`,
    takes: [...EDIT_FIELDS, ...CHANGE_FIELDS.audio],
    step: 'change the sound of your recording',
    ...KEEPS,
    run: loadedRun('footage.audio', async () => (await changing()).runAudio),
  },
  {
    name: 'footage.export',
    summary: serverPrompt('tool.footage.export', 1),
    args: String.raw`{ "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "id"?: "f…", "format"?: "9:16", "captions"?: false, "max_mb"?: 16, "wait"?: true }`,
    takes: [...EDIT_FIELDS, 'format', 'captions', 'max_mb', 'wait'],
    step: 'save your recording',
    ...SAVES,
    ...saving(loadedRun('footage.export', async () => (await viewing()).runExportTool)),
  },
  {
    name: 'footage.status',
    summary: serverPrompt('tool.footage.status', 1),
    args: '{ "id"?: "f…" }',
    takes: EDIT_FIELDS,
    step: 'see how far the edit is',
    counts: null,
    ...READS,
    run: loadedRun('footage.status', async () => (await viewing()).runStatus),
  },
];
