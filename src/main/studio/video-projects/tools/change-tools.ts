// `video.edit`, `video.restyle`, `video.export` and `video.status`: they work on a video that has been planned.
import {
  asString,
  isFiniteNumber,
  isOneOf,
  oneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { MODES, PRESET_IDS } from '../../../../shared/video/storyboard.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { leftOutNote, notDoneNote } from '../../video/plan/left-out.ts';
import { rearrangedNote } from '../../video/plan/rearranged.ts';
import {
  changeMusicLevel,
  editVideo,
  formatVideo,
  restyleVideo,
  takeChangedFiles,
} from '../projects/changes.ts';
import { startExport, waitForExport } from '../projects/exports.ts';
import { latestToChange, limitVideo, loadPlanned } from '../projects/live-videos.ts';
import { statusLine } from '../projects/status-line.ts';
import type { VoiceOutcome } from '../projects/voice.ts';
import {
  badArguments,
  limitsOf,
  sizeArgument,
  unattendedRun,
  textArgument,
  voiceNote,
  videoIdOf,
} from './arguments.ts';
import { withPages } from './look-at-pages.ts';
import { savedLater } from './saved-later.ts';

const NO_VIDEO = 'there is no video yet. Make one with video.make first.';
const LONGEST_STYLE = 30;
const LONGEST_FORMAT = 12;
const COLOUR = /^#[0-9a-f]{6}$/i;

interface Change {
  id: string;
  did: string;
  voice?: VoiceOutcome;
  notDone?: string[];
  leftOut?: string[];
  rearranged?: string[];
}

async function afterChange(
  { id, did, voice, notDone, leftOut = [], rearranged = [] }: Change,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  const song = loadPlanned(id)?.music?.title;
  const note =
    (song && !did.includes(song) ? ` Its music is "${song}".` : '') +
    (voice ? voiceNote(voice) : '') +
    notDoneNote(notDone) +
    leftOutNote(leftOut) +
    rearrangedNote(rearranged);
  await takeChangedFiles(id);
  if (!startExport(id, { unattended: unattendedRun(context), runId: context.runId }))
    return failed(`${did}, but saving it could not start: ${statusLine(id)}${note}`);
  if (args.wait !== true)
    return savedLater(
      `${did}.${note} Saving the new version on its own card, which plays it when ready. Do not wait for it.`,
    );
  const exported = await waitForExport(id, context.signal);
  if (!exported.ok) return failed(`${did}, but saving it failed: ${exported.why}${note}`);
  const { file, lacks = '' } = exported;
  const notes = note + lacks;
  return { ok: true, text: `${did}. Saved and verified: ${file.path}${notes && `.${notes}`}`, file };
}

export async function runEdit(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const id = videoIdOf(args.id, latestToChange);
  if (!id) return failed(NO_VIDEO);
  const { music_db: louder } = args;
  const didLevel = isFiniteNumber(louder) ? await changeMusicLevel(id, louder) : '';
  if (didLevel === null) return failed('that video has no music.');
  if (didLevel && !args.change) return afterChange({ id, did: didLevel }, args, context);
  const change = [args.change, args.edit, context.task].map((text) => asString(text).trim()).find(Boolean);
  if (!change) return badArguments('say the change in "change", e.g. "make the hook a question".');
  context.progress(said('Changing the video'));
  const { signal } = context;
  const edited = await editVideo(id, change, { signal, mayRead: limitsOf(context).mayRead });
  if (edited.ok) return withPages(id, await afterChange({ id, ...edited }, args, context));
  if ('why' in edited) {
    if (!didLevel) return failed(edited.why);
    return afterChange(
      { id, did: `${didLevel}, but did nothing else: ${edited.why.replace(/\.$/, '')}` },
      args,
      context,
    );
  }
  return succeeded(`The change needs one answer first. Ask the user exactly this: ${edited.ask}`);
}

export async function runRestyle(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const id = videoIdOf(args.id, latestToChange);
  if (!id) return failed(NO_VIDEO);
  const preset = textArgument(args.style, LONGEST_STYLE);
  const mode = oneOf(args.mode, MODES, undefined);
  const colour = textArgument(args.color);
  const seed = COLOUR.test(colour) ? colour.toLowerCase() : undefined;
  if (preset && !isOneOf(preset, PRESET_IDS))
    return badArguments(`"style" is one of ${PRESET_IDS.join(', ')}. For a change in words use video.edit.`);
  if (!preset && !mode && !seed)
    return badArguments('give "style", "mode" or "color" — or use video.edit for a change in words.');
  const did = await restyleVideo(id, { ...(preset && { preset }), mode, seed });
  if (!did) return failed('that video has no plan yet.');
  return withPages(id, await afterChange({ id, did }, args, context));
}

export async function runExportTool(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const id = videoIdOf(args.id, latestToChange);
  if (!id) return failed(NO_VIDEO);
  const format = textArgument(args.format, LONGEST_FORMAT);
  if (format && !(await formatVideo(id, format)))
    return badArguments('"format" is 9:16, 16:9, 1:1, 4:5 or WIDTHxHEIGHT.');
  limitVideo(id, sizeArgument(args).maxMb);
  const isChanged = await takeChangedFiles(id);
  if (!startExport(id, { unattended: unattendedRun(context), runId: context.runId }))
    return failed(statusLine(id));
  const shown = (answer: ToolResult) => (format || isChanged ? withPages(id, answer) : answer);
  if (args.wait === false)
    return shown(savedLater('Saving in the background; it plays by itself when ready. Do not wait for it.'));
  context.progress(said('Saving the video'));
  const exported = await waitForExport(id, context.signal);
  if (!exported.ok) return failed(exported.why);
  const { file, lacks } = exported;
  return shown({ ok: true, text: `Saved and verified: ${file.path}${lacks ? `.${lacks}` : ''}`, file });
}

export async function runStatus(args: UnknownRecord): Promise<ToolResult> {
  const id = videoIdOf(args.id);
  return succeeded(id ? statusLine(id) : 'There are no videos yet.');
}
