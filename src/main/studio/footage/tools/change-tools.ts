// The tools for one kind of change each. They keep the edit, and save no video.
import {
  asNumber,
  asRecord,
  isFiniteNumber,
  isOneOf,
  isRecord,
  oneOf,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { CAPTION_POSITIONS, CAPTION_STYLES } from '../../../../shared/video/captions/preferences.ts';
import type { CaptionCue } from '../../../../shared/video/footage/caption-lines.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { pathArguments, textArgument } from '../../video-projects/tools/arguments.ts';
import { clearCuts, cutFillers, cutSilences } from '../edits/cuts.ts';
import type { Edited } from '../edits/operation.ts';
import {
  addOverlay,
  editCaptionLine,
  graphicPlace,
  removeOverlay,
  setCaptions,
  setFormat,
} from '../edits/picture.ts';
import { type AudioOptions, setAudio } from '../edits/sound.ts';
import { resolveWithCaptions } from '../export/export-footage.ts';
import { withFocus } from '../opening/find-focus.ts';
import { applyPlan, firstGraphicMs, GRAPHIC_MS } from '../plan/apply-plan.ts';
import { chooseMusic } from '../plan/choose-music.ts';
import type { EditPlan, Stretch } from '../request/edit-plan.ts';
import { parseTime } from '../request/times.ts';
import { envelopeOf, type FootageCache } from '../store/footage-cache.ts';
import { FIRST_SOURCE } from '../store/new-edl.ts';
import { carryOutPlan } from './edit-tool.ts';
import { type Call, findEdit, findEditAndCache, keep, limitsOf, Refusal } from './target.ts';

const LONGEST_TIME = 12;
const LONGEST_TASK = 300;
/** How early or late a time may name a caption. */
const CAPTION_SLACK_MS = 300;
const FOCUS: Readonly<Record<string, number>> = { left: 0.25, center: 0.5, right: 0.75 };

const timeIn = (value: unknown) => parseTime(textArgument(value, LONGEST_TIME));

/**
 * The line that is said at a time. Transcripts round to whole seconds, so one of these means the line that begins
 * around it, rather than the one before that has not quite ended.
 */
function lineAt(lines: readonly CaptionCue[], ms: number): number {
  const away = lines.map(({ startMs }) => Math.abs(startMs - ms));
  const nearest = away.indexOf(Math.min(...away));
  if (ms % SECOND_MS === 0 && (away[nearest] ?? Infinity) <= SECOND_MS / 2) return nearest;
  const shown = lines.findLastIndex(({ startMs, endMs }) => startMs <= ms && ms < endMs);
  if (shown !== -1) return shown;
  return lines.findIndex(
    ({ startMs, endMs }) => startMs - CAPTION_SLACK_MS <= ms && ms < endMs + CAPTION_SLACK_MS,
  );
}

/** As `at` takes it. Rounded up, so that the line has begun. */
const exactTime = (ms: number) => `${(Math.ceil(ms / 100) / 10).toFixed(1)} s`;

function correctCaption(edl: EDL, at: unknown, text: string): ToolResult {
  const ms = timeIn(at);
  if (ms === null) throw new Refusal('"at" is a time like "0:12"');
  const { captions: lines } = resolveWithCaptions(edl);
  const index = lineAt(lines, ms);
  const [line, next] = [lines[index], lines[index + 1]];
  const when = textArgument(at, LONGEST_TIME);
  if (!line) throw new Refusal(`no caption is on screen at ${when}`);
  const keys = line.words.map(({ key }) => key);
  const after = next ? `. The next line, at "${exactTime(next.startMs)}", is "${next.text}"` : '';
  return keep(
    editCaptionLine(edl, keys, text).edl,
    `Changed the caption at ${when} to "${text.slice(0, 80)}". It was "${line.text}"${after}`,
  );
}

export async function runCaptions(call: Call): Promise<ToolResult> {
  const { args } = call;
  const edl = await findEdit(call);
  if (textArgument(args.at, LONGEST_TIME) && typeof args.text === 'string')
    return correctCaption(edl, args.at, textArgument(args.text));
  const style = textArgument(args.style, 12);
  if (style && !isOneOf(style, CAPTION_STYLES)) throw new Refusal(`"style" is ${CAPTION_STYLES.join(', ')}`);
  const enabled = args.on !== false;
  const position = oneOf(textArgument(args.position, 8), CAPTION_POSITIONS, undefined);
  const looked = enabled && !position ? await withFocus(edl, call.context) : edl;
  const { edl: changed, did } = setCaptions(looked, {
    enabled,
    style: oneOf(style, CAPTION_STYLES, undefined),
    position,
    ...(isFiniteNumber(args.size) && { scale: args.size }),
  });
  return keep(changed, did);
}

function keptStretch(value: unknown): Stretch {
  const { from, to } = asRecord(value);
  const [fromMs, toMs] = [textArgument(from, LONGEST_TIME) ? timeIn(from) : 0, timeIn(to)];
  if (fromMs === null || toMs === null) throw new Refusal('"keep" is {"from": "0:10", "to": "0:40"}');
  return { fromMs, toMs };
}

function cutPlan({ from, to, words: phrase, keep: kept }: Call['args']): EditPlan {
  const words = textArgument(phrase, 120);
  const plan: EditPlan = {
    ...(isRecord(kept) && { keep: [keptStretch(kept)] }),
    ...(words && { words }),
  };
  const isTimed = [from, to].some((time) => textArgument(time, LONGEST_TIME));
  if (!isTimed) return plan;
  const [fromMs, toMs] = [timeIn(from), timeIn(to)];
  if (fromMs === null || toMs === null || toMs <= fromMs)
    throw new Refusal('"from"/"to" are times like "0:10" and "0:40"');
  return { ...plan, cut: [{ fromMs, toMs }] };
}

export async function runCut(call: Call): Promise<ToolResult> {
  const { args } = call;
  const found = await findEditAndCache(call);
  const { cache } = found;
  let { edl } = found;
  const did: string[] = [];
  const take = (edited: Edited) => {
    edl = edited.edl;
    did.push(edited.did);
  };
  const undo = textArgument(args.undo, 12);
  const reasons: Record<string, 'silence' | 'filler'> = { silences: 'silence', fillers: 'filler' };
  if (undo) take(clearCuts(edl, reasons[undo]));
  const minMs = isFiniteNumber(args.min_ms) ? { minMs: args.min_ms } : {};
  if (args.silences === true) take(cutSilences(edl, envelopeOf(cache), cache.words, minMs));
  if (args.fillers === true) take(cutFillers(edl, cache.words));
  const cut = await applyPlan(edl, cache, cutPlan(args), '');
  ({ edl } = cut);
  did.push(...cut.did);
  if (did.length === 0)
    throw new Refusal(
      'say what to cut: "silences": true, "fillers": true, "words", "from"/"to", "keep" or "undo"',
    );
  return keep(edl, did.join('. '));
}

export async function runReframe(call: Call): Promise<ToolResult> {
  const { args } = call;
  const edl = await findEdit(call);
  const format = textArgument(args.format, 12);
  if (!format) throw new Refusal('"format" is 9:16, 16:9, 1:1, 4:5 or WIDTHxHEIGHT');
  const x = isFiniteNumber(args.focus) ? args.focus : FOCUS[textArgument(args.focus, 12).toLowerCase()];
  const mode = typeof args.fit === 'boolean' ? (args.fit ? 'fit' : 'fill') : undefined;
  const follows = x === undefined && mode !== 'fit';
  const looked = follows ? await withFocus(edl, { signal: call.context.signal, follows }) : edl;
  const { edl: changed, did } = setFormat(looked, format, { mode, x });
  return keep(changed, did);
}

interface Graphic {
  t: keyof typeof GRAPHIC_MS;
  slots: SlotValues;
}

/** Null for a kind that needs the whole recording. */
function graphicFor(kind: string, args: Call['args']): Graphic | null {
  if (kind === 'title') {
    const title = textArgument(args.text, 42);
    if (!title) throw new Refusal('"text" is the title');
    return { t: 'title_overlay', slots: { title } };
  }
  if (kind === 'stat') {
    const { value } = args;
    if (!isFiniteNumber(value)) throw new Refusal('"value" is the number');
    const suffix = textArgument(args.suffix, 6);
    const label = textArgument(args.label, 28) || ' ';
    return { t: 'stat_callout', slots: { value, label, ...(suffix && { suffix }) } };
  }
  const name = textArgument(args.name, 28) || textArgument(args.text, 28);
  if (kind !== 'lower_third' || !name) return null;
  const title = textArgument(args.title, 40);
  return { t: 'lower_third', slots: { name, ...(title && { title }) } };
}

const PLANNED: Readonly<Record<string, (text: string) => EditPlan>> = {
  lower_third: () => ({ lowerThird: true }),
  end_card: (endCard) => ({ endCard }),
  progress: () => ({ progress: true }),
  stats_auto: () => ({ stats: true }),
};

async function planGraphic(edl: EDL, cache: FootageCache, kind: string, call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const plan = PLANNED[kind]?.(textArgument(args.text, 36));
  if (!plan) throw new Refusal('"kind" is lower_third, title, stat, end_card, progress or stats_auto');
  const request = textArgument(context.task, LONGEST_TASK);
  const result = await carryOutPlan(edl, cache, plan, request, call);
  if (result.ask) return succeeded(`ASK the user: ${result.ask}`);
  return keep(result.edl, result.did.join('. ') || 'The video is too long for a progress bar');
}

export async function runOverlay(call: Call): Promise<ToolResult> {
  const { args } = call;
  const { edl, cache } = await findEditAndCache(call);
  if (args.remove === true) return keep(removeOverlay(edl).edl, 'Removed the graphics');
  const kind = textArgument(args.kind, 20);
  const graphic = graphicFor(kind, args);
  if (!graphic) return planGraphic(edl, cache, kind, call);
  const { t, slots } = graphic;
  const { edl: changed, did } = addOverlay(edl, {
    t,
    slots: {
      ...slots,
      pos: textArgument(args.position, 8) || textArgument(args.pos, 8) || graphicPlace(edl),
    },
    sourceId: edl.sources[0]?.id ?? FIRST_SOURCE,
    atMs: timeIn(args.at) ?? firstGraphicMs(cache),
    durMs: GRAPHIC_MS[t],
  });
  return keep(changed, did);
}

const CHOOSE = /^(?:auto|choose|pick)$/i;

function musicOf(value: unknown): Pick<AudioOptions, 'music'> {
  if (value === null || value === false) return { music: null };
  const text = textArgument(value);
  if (!text) return {};
  const [file] = pathArguments(value);
  if (!file || !statOrNull(file)?.isFile()) throw new Refusal(`there is no music file at ${text}`);
  return { music: file };
}

/** True for all of it, false to hear all of it again. */
function mutePlan(value: unknown, durationMs: number): EditPlan {
  if (value === false) return { mute: [] };
  if (value === true) return { mute: [{ fromMs: 0, toMs: durationMs }] };
  const { from, to } = asRecord(value);
  const [fromMs, toMs] = [timeIn(from), timeIn(to)];
  if (fromMs === null || toMs === null || toMs <= fromMs)
    throw new Refusal('"mute" is {"from": "0:04", "to": "0:07"}, true for the whole recording, or false');
  return { mute: [{ fromMs, toMs }] };
}

export async function runAudio(call: Call): Promise<ToolResult> {
  const { mute, ...others } = call.args;
  if (mute === undefined) return changeSound(call);
  const { edl, cache } = await findEditAndCache(call);
  const muted = await applyPlan(edl, cache, mutePlan(mute, cache.durationMs), '');
  const kept = keep(muted.edl, muted.did.join('. '));
  const isAll = !['music', 'music_level', 'volume', 'sfx'].some((name) => name in others);
  return isAll ? kept : changeSound({ ...call, args: { ...others, id: edl.id } });
}

async function changeSound(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const edl = await findEdit(call);
  const { music, music_level: level, volume, sfx } = args;
  const levels: AudioOptions = {
    ...(isFiniteNumber(volume) && { gainDb: asNumber(volume) }),
    ...(typeof sfx === 'boolean' && { sfx }),
  };
  if (music === true || CHOOSE.test(textArgument(music))) {
    const chosen = await chooseMusic(edl, textArgument(context.task, LONGEST_TASK), limitsOf(call));
    if (Object.keys(levels).length === 0) return keep(chosen.edl, chosen.did);
    const mixed = setAudio(chosen.edl, levels);
    return keep(mixed.edl, `${chosen.did}. ${mixed.did}`);
  }
  const musicDb = isFiniteNumber(level) ? { musicDb: level } : {};
  const { edl: changed, did } = setAudio(edl, { ...levels, ...musicOf(music), ...musicDb });
  return keep(changed, did);
}
