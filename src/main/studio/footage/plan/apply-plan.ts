// Carries out a plan, one step after the other. The order matters: what is cut decides what is played, and where the
// captions stand decides where the graphics go.
import { sum } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { counted } from '../../../../shared/text/strings.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { closingMs, resolveEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import { createTelemetry, type VideoTelemetry } from '../../video/model/telemetry.ts';
import type { FootageAskOptions } from '../describe/ask-footage.ts';
import { chapterTitle } from '../describe/description-text.ts';
import { clearCuts, cutFillers, cutSilences, cutStretch, heardWords, trim } from '../edits/cuts.ts';
import { type Edited, inSeconds, lastStretch, playedMs } from '../edits/operation.ts';
import {
  addOverlay,
  nothingToCaption,
  setCaptions,
  setFormat,
  turnPicture,
  withoutTwins,
} from '../edits/picture.ts';
import { chapterRanges, makeShort, momentRange, withOwnGraphics } from '../edits/shorts.ts';
import { levelStretch, muteStretch, setAudio, unmute } from '../edits/sound.ts';
import { uprightTurn, withFocus } from '../opening/find-focus.ts';
import { pickGraphics } from '../picks/graphics.ts';
import { pickLowerThird } from '../picks/name-title.ts';
import { pickShorts } from '../picks/shorts.ts';
import type { EditPlan, Place, Stretch } from '../request/edit-plan.ts';
import type { MusicLimits } from '../../video-projects/slots.ts';
import { saveEdl } from '../store/edl-store.ts';
import { type FootageCache, pausesOf } from '../store/footage-cache.ts';
import { FIRST_SOURCE, keepsShape, newId } from '../store/new-edl.ts';
import type { FootageSegment, FootageWord } from '../words/align-words.ts';
import { hearFillers, hearWords } from '../words/exact/hear-words.ts';
import { type FoundCut, wordCuts } from '../words/find-cuts.ts';
import { LONG_PAUSE_MS, pauseAt } from '../words/pause-at.ts';
import { phrasesAt } from '../words/phrase-at.ts';
import { shownSilently } from '../words/shown-silently.ts';
import { whollyMuted } from '../words/wholly-muted.ts';
import { chooseMusic } from './choose-music.ts';
import { ownVoice } from './own-voice.ts';
import { describeText } from './describe-footage.ts';

/** How long a graphic stays. */
export const GRAPHIC_MS = {
  lower_third: 5000,
  stat_callout: 3500,
  title_overlay: 3000,
  logo: 3000,
  image_focus: 4000,
} as const;
/** A name comes this long after the first word. */
const AFTER_FIRST_WORD_MS = 400;
const AFTER_SEGMENT_START_MS = 250;
/** What goes with words of the pauses beside them. */
const BREATH_MS = 250;
/** A transcript tells when a line begins to a tenth of a second. */
const STAMP_MS = 100;
const END_CARD_MS = 4000;
const LONGEST_PROGRESS_MS = 600_000;
const CHAPTER_LABEL_CHARS = 16;
const USUAL_END_LINE = 'Thanks for watching';

export interface PlanResult {
  /** Not yet saved. */
  edl: EDL;
  did: string[];
  /** What of the plan cannot be done, and why. */
  missing: string[];
  /** Shorts and parts, which are saved. */
  extra: EDL[];
  /** A question for the user. */
  ask?: string;
  /** What is in the recording. */
  answer?: string;
}

interface PlanOptions extends FootageAskOptions, MusicLimits {
  /** Ends at the first step that cannot be done. */
  wholly?: boolean;
}

/** What the steps share. */
interface Work extends PlanResult {
  cache: FootageCache;
  readonly plan: EditPlan;
  readonly request: string;
  readonly options: PlanOptions;
  readonly sourceId: string;
}

type Step = (work: Work) => void | Promise<void>;

export function telemetryFor(edl: EDL): VideoTelemetry {
  return createTelemetry(edl.id, playedMs(edl) / 1000);
}

export function firstGraphicMs({ words }: FootageCache): number {
  return (words[0]?.s ?? 0) + AFTER_FIRST_WORD_MS;
}

function take(work: Work, { edl, did, isMissing }: Edited): void {
  work.edl = edl;
  work.did.push(did);
  if (isMissing) work.missing.push(did);
}

const miss = (work: Work, did: string) => take(work, { edl: work.edl, did, isMissing: true });

/** Then a graphic is for each short and part too, at a time of its own. */
const isForEach = ({ plan }: Work) => Boolean(plan.shorts ?? plan.chapters);

function takeOver(work: Work, { edl, did }: Edited): void {
  take(work, { edl, did: isForEach(work) ? `${did} to each` : did });
}

function putBack(work: Work): void {
  const { undo } = work.plan;
  if (!undo) return;
  const reason = { silences: 'silence', fillers: 'filler', all: undefined } as const;
  take(work, clearCuts(work.edl, reason[undo]));
}

/** From pause to pause, as long as it then is a stretch. */
function betweenPauses({ cache }: Work, { fromMs, toMs }: Stretch, isKept: boolean): [number, number] {
  const { words, durationMs } = cache;
  const from = pauseAt(fromMs, isKept ? 'after' : 'before', words, durationMs);
  const to = pauseAt(toMs, isKept ? 'before' : 'after', words, durationMs);
  return from < to ? [from, to] : [fromMs, toMs];
}

/** Whatever is kept, cut or muted by its words begins and ends with them. */
async function hearChosen(work: Work): Promise<void> {
  const { keep = [], mute = [], level, words: cut = [] } = work.plan;
  const said = [...keep, ...mute, ...(level?.places ?? [])].flatMap((place) =>
    'said' in place ? place.said : [],
  );
  work.cache = await hearWords(work.cache, [...cut, ...said]);
}

type SaidPlace = FoundCut & { words: FootageWord[] };

/** Words that follow each other, with their share of the pauses beside them. */
function placeOf({ words }: FootageCache, said: FootageWord[]): SaidPlace[] {
  const indices = said.map(({ i }) => i);
  return wordCuts(words, indices, 0).map((found) => ({ ...found, words: said }));
}

/** Each place where a phrase is said. */
function whereSaid(work: Work, phrase: string): SaidPlace[] {
  const { cache } = work;
  const places = phrasesAt(phrase, cache.words).flatMap((said) => placeOf(cache, said));
  if (places.length === 0) miss(work, `Could not find "${phrase}" in what's said`);
  return places;
}

/** With a breath at either side, where it is quiet there. */
const withBreath = ({ startMs, endMs, words }: SaidPlace): [number, number] => [
  Math.max(startMs, (words[0]?.s ?? 0) - BREATH_MS),
  Math.min(endMs, (words.at(-1)?.e ?? Infinity) + BREATH_MS),
];

function keptAt(work: Work, place: Place): [number, number][] {
  if (!('said' in place)) return [betweenPauses(work, place, true)];
  return whereSaid(work, place.said).slice(0, 1).map(withBreath);
}

/** What ends with the last words has no use for the quiet behind them. In a long rest something else is shown. */
function withRest({ words, durationMs }: FootageCache, { endMs, words: said }: SaidPlace): number {
  const isLast = said.at(-1)?.i === words.at(-1)?.i;
  return isLast && durationMs - endMs < LONG_PAUSE_MS ? durationMs : endMs;
}

/**
 * A stretch that begins or ends with words takes as much of the pauses beside them as a cut of these words. They are
 * named by what is said, or by the time of their line in the transcript.
 */
function withPauses(work: Work, stretch: Stretch): [number, number] {
  const { words, segments } = work.cache;
  const line = segments.findIndex(({ start }) => Math.abs(start - stretch.fromMs) <= STAMP_MS / 2);
  const first = words.find(({ s, seg }) => s === stretch.fromMs || seg === line);
  const last = words.find(({ e }) => e === stretch.toMs);
  const begins = first ? placeOf(work.cache, [first]).map(({ startMs }) => startMs) : [];
  const ends = last ? placeOf(work.cache, [last]).map((place) => withRest(work.cache, place)) : [];
  const [from, to] = betweenPauses(work, stretch, false);
  return [Math.min(from, ...begins), Math.max(to, ...ends)];
}

function cutStretches(work: Work): void {
  const { keep = [], cut = [] } = work.plan;
  const kept = keep.flatMap((place) => keptAt(work, place)).toSorted(([one], [other]) => one - other);
  const [first] = kept;
  if (first) take(work, trim(work.edl, first[0], Math.max(...kept.map(([, to]) => to))));
  for (const [at, [from]] of kept.slice(1).entries()) {
    const before = Math.max(...kept.slice(0, at + 1).map(([, to]) => to));
    const apart = cutStretch(work.edl, before, from);
    if (from > before && playedMs(apart.edl) < playedMs(work.edl)) take(work, apart);
  }
  for (const stretch of cut) take(work, cutStretch(work.edl, ...withPauses(work, stretch)));
}

function silence(work: Work): void {
  const { mute } = work.plan;
  if (mute?.length === 0) take(work, unmute(work.edl));
  const silenced = (stretch: readonly [number, number], phrase?: string) =>
    take(work, muteStretch(work.edl, ...whollyMuted(stretch, work.cache.words), phrase));
  for (const place of mute ?? []) {
    if (!('said' in place)) silenced(betweenPauses(work, place, false));
    else for (const found of whereSaid(work, place.said)) silenced(withBreath(found), place.said);
  }
}

function setLevels(work: Work): void {
  const { places, gainDb } = work.plan.level ?? { places: [], gainDb: 0 };
  for (const place of places) {
    const stretches =
      'said' in place ? whereSaid(work, place.said).map(withBreath) : [betweenPauses(work, place, false)];
    for (const [from, to] of stretches) take(work, levelStretch(work.edl, from, to, gainDb));
  }
}

function limitSize(work: Work): void {
  const { maxMb } = work.plan;
  if (maxMb) take(work, { edl: { ...work.edl, maxMb }, did: `Its file is to have at most ${maxMb} MB` });
}

/** What is heard of each line, and for how long. */
function linesHeard({ edl, cache: { segments, words } }: Work): string {
  const lines = Map.groupBy(heardWords(edl, words), ({ seg }) => seg);
  return Array.from(lines, ([seg, said]) => {
    const [inMs, outMs] = [said[0]?.s ?? 0, said.at(-1)?.e ?? 0];
    const ranges = edl.ranges.map((range) => ({ ...range, inMs, outMs }));
    const seconds = inSeconds(playedMs({ ...edl, ranges: ranges.slice(0, 1) }));
    return `\n${exactStamp(inMs)}–${exactStamp(outMs)} (${seconds}) ${segments[seg]?.text.trim() ?? ''}`;
  }).join('');
}

/** Which of it matters is for whoever asks to choose. */
function limitLength(work: Work): void {
  const { plan, edl, cache, sourceId } = work;
  if (!plan.maxSeconds || plan.shorts) return;
  const lengthOf = (one: EDL) => resolveEdl(one, { [sourceId]: cache.words }).durationMs;
  const [length, most] = [lengthOf(edl), SECOND_MS * plan.maxSeconds];
  if (length <= most) return;
  const tight = lengthOf(cutSilences(edl, pausesOf(cache), cache.words).edl);
  const cut = tight < length ? `, or ${exactStamp(tight)} with its silences cut` : '';
  const choose = `{ "cut": { "silences": true, "keep": [{ "from": "0:04.2", "to": "0:09.8" }, …] } }`;
  miss(
    work,
    `It would be ${exactStamp(length)} long${cut}, and may be ${exactStamp(most)}. Choose what stays: ${choose}. What it says now:${linesHeard(work)}`,
  );
}

async function turnUpright(work: Work): Promise<void> {
  const { turn } = work.plan;
  if (!turn) return;
  const degrees = turn === 'upright' ? await uprightTurn(work.edl, work.options.signal) : turn;
  if (degrees) take(work, turnPicture(work.edl, degrees));
  else work.ask = 'To which side should the picture be turned, to the left or to the right?';
}

function cutPhrases(work: Work): void {
  const { plan, sourceId } = work;
  for (const phrase of plan.words ?? []) {
    const said = whereSaid(work, phrase);
    const left = said.filter(({ words }) => heardWords(work.edl, words).length > 0);
    const chosen = plan.every ? left : left.slice(0, 1);
    if (said.length > 0 && left.length === 0) work.did.push(`"${phrase}" is cut already`);
    if (chosen.length === 0) continue;
    const found = chosen.map((place) => ({
      sourceId,
      startMs: place.startMs,
      endMs: withRest(work.cache, place),
      reason: 'words' as const,
    }));
    const where = chosen.map(({ words }) => exactStamp(words[0]?.s ?? 0)).join(', ');
    const others = left.length - chosen.length;
    const again =
      others > 0 ? `. It is said ${counted(others, 'more time')}, which "every": true cuts too` : '';
    take(work, {
      edl: { ...work.edl, cuts: [...work.edl.cuts, ...found] },
      did: `Cut "${phrase}" at ${where}${again}`,
    });
  }
}

async function cutWhatIsFound(work: Work): Promise<void> {
  const { plan, cache } = work;
  if (plan.silences)
    take(work, cutSilences(work.edl, pausesOf(cache), cache.words, { shown: await shownSilently(cache) }));
  if (plan.fillers) take(work, cutFillers(work.edl, await hearFillers(cache)));
}

/** Looked for before the frame changes, or anything is laid over the picture. */
async function findFace(work: Work): Promise<void> {
  const { format, fit, focus, shorts, stats, graphics, lowerThird, captions, endCard, turn } = work.plan;
  const wasDrawnOver = work.edl.captions.enabled || work.edl.overlays.length > 0;
  const isDrawnOver =
    captions?.on || stats || graphics || lowerThird || endCard !== undefined || (turn && wasDrawnOver);
  const isCropped = format ?? (turn && !keepsShape(work.edl) && work.edl.reframe.mode === 'fill');
  const follows = Boolean((isCropped && !fit) || shorts) && focus === undefined;
  if (follows || isDrawnOver) work.edl = await withFocus(work.edl, { signal: work.options.signal, follows });
}

function frame(work: Work): void {
  const { format, fit, focus } = work.plan;
  if (!format && !fit && focus === undefined) return;
  const mode = fit ? 'fit' : undefined;
  take(work, setFormat(work.edl, format ?? work.edl.output.format, { mode, x: focus }));
}

function caption(work: Work): void {
  const { captions } = work.plan;
  if (!captions) return;
  const { on: enabled, style, position } = captions;
  const isSilent = enabled && work.cache.words.length === 0;
  take(work, isSilent ? nothingToCaption(work.edl) : setCaptions(work.edl, { enabled, style, position }));
}

function mix(work: Work): void {
  const { music, volumeDb, musicStepDb } = work.plan;
  if (music !== undefined) take(work, setAudio(work.edl, { music }));
  if (volumeDb) take(work, setAudio(work.edl, { gainDb: work.edl.audio.gainDb + volumeDb }));
  const present = work.edl.audio.music;
  if (musicStepDb && present) take(work, setAudio(work.edl, { musicDb: present.gainDb + musicStepDb }));
  else if (musicStepDb) miss(work, 'There is no music in this edit yet');
}

async function findVoice(work: Work): Promise<void> {
  const voiced = await ownVoice(work.edl, work.options.signal);
  if (voiced?.did) take(work, voiced);
  else if (voiced) work.edl = voiced.edl;
}

async function nameSpeaker(work: Work): Promise<void> {
  const { plan, cache, request, options, sourceId } = work;
  if (!plan.lowerThird) return;
  const named = await pickLowerThird(cache.segments, request, options);
  if (!named) {
    work.ask ??= 'What name (and role) should the lower third show?';
    return;
  }
  const { name, title } = named;
  const slots: SlotValues = { name, ...(title && { title }), pos: plan.namePlace ?? 'auto' };
  const time = plan.nameTime ?? { atMs: firstGraphicMs(cache) };
  const durMs = GRAPHIC_MS.lower_third;
  const added = addOverlay(work.edl, { t: 'lower_third', slots, sourceId, ...time, durMs });
  takeOver(work, { ...added, edl: withoutTwins(work.edl, added.edl) });
}

interface Decorated {
  edl: EDL;
  did: string[];
  by: 'model' | 'code';
}

/** Puts graphics where `segments` give a reason for them. */
async function decorate(edl: EDL, segments: readonly FootageSegment[], work: Work): Promise<Decorated> {
  const { plan, request, options, sourceId } = work;
  const { picks, by } = await pickGraphics(segments, request, options);
  const decorated: Decorated = { edl, did: [], by };
  for (const { seg, t, slots } of picks) {
    if (!plan.graphics && t !== 'stat_callout') continue;
    const atMs = (segments[seg]?.start ?? 0) + AFTER_SEGMENT_START_MS;
    const overlay = { t, slots: { ...slots, pos: 'auto' }, sourceId, atMs, durMs: GRAPHIC_MS[t] };
    const added = addOverlay(decorated.edl, overlay);
    decorated.edl = added.edl;
    decorated.did.push(added.did);
  }
  return decorated;
}

/** Of one video, or of several shorts. */
function tellGraphics(work: Work, decorated: readonly Decorated[]): void {
  const { plan, did } = work;
  const count = sum(decorated.map((video) => video.did.length));
  const isRead = decorated.some(({ by }) => by === 'model');
  const how = isRead ? 'chosen by reading the transcript' : 'chosen by the numbers said';
  if (count > 0) did.push(`(${count} graphics, ${how})`);
  else if (plan.shorts && plan.stats)
    did.push('No numbers are said in the shorts, so there are no stats to show');
  else if (plan.stats) miss(work, 'No numbers are said in this video, so there are no stats to show');
  else did.push('Found no moment that needs a graphic');
}

/** Shorts get their own, so that each has what was asked for. */
async function addGraphics(work: Work): Promise<void> {
  const { stats, graphics, shorts } = work.plan;
  if (!(stats || graphics) || shorts) return;
  const decorated = await decorate(work.edl, work.cache.segments, work);
  work.edl = decorated.edl;
  work.did.push(...decorated.did);
  tellGraphics(work, [decorated]);
}

function addOver(work: Work, t: TemplateId, slots: SlotValues, atMs: number, durMs: number): void {
  takeOver(work, addOverlay(work.edl, { t, slots, sourceId: work.sourceId, atMs, durMs }));
}

function showProgress(work: Work): void {
  const { code, model, durationMs } = work.cache;
  const length = playedMs(work.edl);
  if (!work.plan.progress) return;
  if (length > LONGEST_PROGRESS_MS) {
    miss(work, 'The video is too long for a progress bar');
    return;
  }
  const chapters = code.chapters.map(({ startMs }, at) => ({
    label: chapterTitle(code, model, at).slice(0, CHAPTER_LABEL_CHARS),
    at: Math.min(1, startMs / Math.max(1, durationMs)),
  }));
  const slots: SlotValues = { pos: 'top', ...(chapters.length > 1 && { chapters }) };
  addOver(work, 'progress_bar', slots, playedPieces(work.edl)[0]?.inMs ?? 0, length);
}

const PHONE_NUMBER = /^(.*?\p{L}.*?)[\s,،:;–-]*(\+?\p{Nd}[\p{Nd}\s()./-]{4,15}\p{Nd})$/u;

/** A telephone number stands by itself, where it is seen. */
function closingTexts(text: string): SlotValues {
  const [, line, button] = PHONE_NUMBER.exec(text) ?? [];
  return line && button ? { line, button } : { line: text };
}

function close(work: Work): void {
  const { endCard, endLogo, endPlace } = work.plan;
  if (endCard === undefined) return;
  const line = endCard || (endLogo ? '' : USUAL_END_LINE);
  const slots = { ...closingTexts(line), ...(endLogo && { image: endLogo }), pos: endPlace ?? 'center' };
  const last = lastStretch(work.edl, Math.max(END_CARD_MS, closingMs(slots)));
  if (!last) return;
  const over = endPlace !== undefined && ({ mode: 'overlay' } as const);
  const { edl } = addOverlay(work.edl, { t: 'end_card', ...over, slots, ...last });
  const where = `${over ? 'over the last seconds' : 'after the end'}${isForEach(work) ? ' of each' : ''}`;
  take(work, { edl, did: `Added the closing card ${where}` });
}

async function findMusic(work: Work): Promise<void> {
  const { plan, edl, request, options } = work;
  if (plan.musicMissing) take(work, await chooseMusic(edl, request, options));
}

async function makeShorts(work: Work): Promise<void> {
  const { plan, cache, request, options, edl, sourceId } = work;
  if (!plan.shorts) return;
  const { count, seconds } = plan.shorts;
  const { picks, by } = await pickShorts(cache.segments, count, seconds, request, options);
  const fillers = await hearFillers(cache);
  const graphics: Decorated[] = [];
  let made = 0;
  for (const [index, { from, to, title, why }] of picks.entries()) {
    const upTo = (last: number): EDL | null => {
      const range = momentRange(cache.words, from, last, cache.durationMs, sourceId);
      if (!range) return null;
      const short = makeShort(edl, [range], {
        id: `${newId()}${index}`,
        name: `${edl.name} short ${index + 1}`,
        note: title || why,
        format: plan.format ?? '9:16',
      });
      const cut = cutFillers(cutSilences(short, pausesOf(cache), cache.words).edl, fillers).edl;
      return playedMs(cut) > SECOND_MS * seconds && last > from ? upTo(last - 1) : cut;
    };
    const tight = upTo(to);
    if (!tight) continue;
    const isCaptioned = plan.captions?.on !== false;
    let finished = isCaptioned ? setCaptions(tight, { style: plan.captions?.style }).edl : tight;
    if (plan.stats || plan.graphics) {
      const decorated = await decorate(finished, cache.segments.slice(from, to + 1), work);
      graphics.push(decorated);
      finished = decorated.edl;
    }
    work.extra.push(saveEdl(withOwnGraphics(finished, edl)));
    made++;
  }
  const how = by === 'model' ? 'the strongest moments' : 'by the numbers and questions said';
  if (made > 0) work.did.push(`Picked ${counted(made, 'short')} (${how})`);
  else miss(work, 'Found no moment long enough for a short');
  if (graphics.length > 0) tellGraphics(work, graphics);
}

function splitByChapter(work: Work): void {
  const { plan, edl, sourceId } = work;
  const { code, model } = work.cache;
  if (!plan.chapters) return;
  if (code.chapters.length <= 1) {
    miss(work, 'It is one chapter; there is nothing to split');
    return;
  }
  for (const [index, range] of chapterRanges(code.chapters, sourceId).entries()) {
    const part = makeShort(edl, [range], {
      id: `${newId()}${index}`,
      name: `${edl.name} part ${index + 1}`,
      note: chapterTitle(code, model, index),
    });
    work.extra.push(saveEdl(withOwnGraphics(part, edl)));
  }
  work.did.push(`Split it into ${code.chapters.length} parts by chapter`);
}

async function describe(work: Work): Promise<void> {
  if (work.plan.describe) work.answer = await describeText(work.cache, work.options);
}

const STEPS: readonly Step[] = [
  putBack,
  hearChosen,
  cutStretches,
  cutPhrases,
  cutWhatIsFound,
  silence,
  setLevels,
  turnUpright,
  findFace,
  frame,
  caption,
  mix,
  findVoice,
  nameSpeaker,
  addGraphics,
  showProgress,
  close,
  findMusic,
  limitSize,
  limitLength,
  makeShorts,
  splitByChapter,
  describe,
];

/** `cache` is that of the edit's first source. Whoever calls saves the edit that comes back. */
export async function applyPlan(
  edl: EDL,
  cache: FootageCache,
  plan: EditPlan,
  request: string,
  options: PlanOptions = {},
): Promise<PlanResult> {
  const sourceId = edl.sources[0]?.id ?? FIRST_SOURCE;
  const work: Work = { edl, did: [], missing: [], extra: [], cache, plan, request, options, sourceId };
  for (const step of STEPS) {
    await step(work);
    if (options.wholly && work.missing.length > 0) break;
  }
  const { did, missing, extra, ask, answer } = work;
  return { edl: work.edl, did, missing, extra, ...(ask && { ask }), ...(answer && { answer }) };
}
