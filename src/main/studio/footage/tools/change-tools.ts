// One kind of change each. Its tool keeps the edit and saves no video; `footage.edit` takes several of them.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isOneOf,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { EDL, Reframe } from '../../../../shared/video/footage/edl.ts';
import { FADE_MS } from '../../../../shared/video/footage/fades.ts';
import { OVERLAY_POSITIONS, positionNamed } from '../../../../shared/video/footage/overlay-positions.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { collapseInLines, quotedList } from '../../../../shared/text/strings.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { loadBrandKit } from '../../video/brand/brand-kit.ts';
import { brandLogoDataUrl } from '../../video/brand/logo.ts';
import { pathArguments, textArgument } from '../../video-projects/tools/arguments.ts';
import { clearCuts, cutFillers, cutSilences } from '../edits/cuts.ts';
import { type Edited, inSeconds } from '../edits/operation.ts';
import { addOverlay, removeOverlay, setFades, setFormat, withoutTwins } from '../edits/picture.ts';
import { type AudioOptions, musicUnderPart, setAudio } from '../edits/sound.ts';
import { withFocus } from '../opening/find-focus.ts';
import { applyPlan, firstGraphicMs, GRAPHIC_MS } from '../plan/apply-plan.ts';
import { chooseMusic } from '../plan/choose-music.ts';
import { ownVoice } from '../plan/own-voice.ts';
import type { EditPlan, GraphicTime, Place, Stretch } from '../request/edit-plan.ts';
import { momentIn } from '../request/moments.ts';
import { type FootageCache, pausesOf } from '../store/footage-cache.ts';
import { FIRST_SOURCE } from '../store/new-edl.ts';
import { hearFillers, hearWords } from '../words/exact/hear-words.ts';
import { shownSilently } from '../words/shown-silently.ts';
import { changeCaptions } from './change-captions.ts';
import { carryOutPlan } from './carry-out.ts';
import type { ChangeName } from './fields.ts';
import { type Call, findEdit, keep, limitsOf, Question, Refusal, transcriptOf } from './target.ts';

const LONGEST_TASK = 300;
const LONGEST_PHRASE = 120;
const LONGEST_CLOSING = 80;
/** What of the picture is kept in view along the side that is cropped. */
const FOCUS: Readonly<Record<string, Partial<Reframe>>> = {
  left: { x: 0.25 },
  right: { x: 0.75 },
  top: { y: 0.25 },
  bottom: { y: 0.75 },
  center: { x: 0.5, y: 0.5 },
};

/** A time, "first word", "last word", "start", "end", or the words that are said there, of which `side` is meant. */
function momentOf(value: unknown, cache: FootageCache, side: 'start' | 'end' = 'start'): number | null {
  return momentIn(textArgument(value, LONGEST_PHRASE).replaceAll('"', ''), side, cache);
}

const phrasesOf = (value: unknown): string[] =>
  [value].flat().flatMap((phrase) => textArgument(phrase, LONGEST_PHRASE) || []);

/** The recording, with exact times for the words by which a call names its moments. */
function heardFor(edl: EDL, ...places: unknown[]): Promise<FootageCache> {
  const moments = places.flatMap((place) => {
    const { at, from, to } = asRecord(place);
    return [at, from, to].flatMap(phrasesOf);
  });
  return hearWords(transcriptOf(edl), moments);
}

/** By the words that are said there, or by its ends. Null where neither names one. */
function placesOf(value: unknown, cache: FootageCache, start?: 0): Place[] | null {
  const { words, from, to } = asRecord(value);
  const phrases = phrasesOf(words);
  if (phrases.length > 0) return phrases.map((phrase) => ({ said: phrase }));
  const fromMs = textArgument(from) ? momentOf(from, cache) : (start ?? null);
  const toMs = momentOf(to, cache, 'end');
  return fromMs === null || toMs === null || toMs <= fromMs ? null : [{ fromMs, toMs }];
}

function keptPlaces(value: unknown, cache: FootageCache): Place[] {
  const places = placesOf(value, cache, 0);
  if (!places)
    throw new Refusal(
      '"keep" is {"from": "0:10", "to": "0:40"} or {"words": "as it was said"}, or a list of these',
    );
  return places;
}

/** Null where no time is given. `ends` are those of a stretch of which only one is named. */
function stretchIn(
  { from, to }: Call['args'],
  cache: FootageCache,
  ends: Partial<Stretch> = {},
): Stretch | null {
  if (![from, to].some((time) => textArgument(time))) return null;
  const fromMs = textArgument(from) ? momentOf(from, cache) : ends.fromMs;
  const toMs = textArgument(to) ? momentOf(to, cache, 'end') : ends.toMs;
  const unknown = fromMs === null ? from : toMs === null ? to : undefined;
  if (unknown !== undefined)
    throw new Refusal(`"${textArgument(unknown)}" is neither a time like "0:10" nor said in it`);
  if (typeof fromMs !== 'number' || typeof toMs !== 'number' || toMs <= fromMs)
    throw new Refusal('"from"/"to" are times like "0:10" and "0:40"');
  return { fromMs, toMs };
}

function cutPlan({ words: phrases, every, keep }: Call['args'], cache: FootageCache): EditPlan {
  const words = phrasesOf(phrases);
  const kept = [keep].flat().filter(isRecord);
  return {
    ...(kept.length > 0 && { keep: kept.flatMap((place) => keptPlaces(place, cache)) }),
    ...(words.length > 0 && { words }),
    ...(every === true && { every }),
  };
}

async function cut(given: EDL, { args }: Call): Promise<Edited> {
  const cache = await heardFor(given, args, ...[args.keep].flat());
  let edl = given;
  const did: string[] = [];
  const take = (edited: Edited) => {
    edl = edited.edl;
    did.push(edited.did);
  };
  const undo = textArgument(args.undo, 12);
  // What is found by itself is cut or put back between "from" and "to". They cut a whole stretch only by themselves.
  const isFound = undo !== '' || args.silences === true || args.fillers === true;
  const stretch = stretchIn(args, cache, isFound ? { fromMs: 0, toMs: cache.durationMs } : {});
  const within = (isFound && stretch) || undefined;
  const reasons: Record<string, 'silence' | 'filler'> = { silences: 'silence', fillers: 'filler' };
  if (undo) take(clearCuts(edl, reasons[undo], within));
  const plan = { ...cutPlan(args, cache), ...(stretch && !isFound && { cut: [stretch] }) };
  const planned = await applyPlan(edl, cache, plan, '');
  edl = planned.edl;
  did.push(...planned.did);
  const minMs = isFiniteNumber(args.min_ms) ? { minMs: args.min_ms } : {};
  if (args.silences === true) {
    const shown = await shownSilently(cache);
    take(cutSilences(edl, pausesOf(cache), cache.words, { ...minMs, within, shown }));
  }
  if (args.fillers === true) take(cutFillers(edl, await hearFillers(cache), within));
  if (did.length === 0)
    throw new Refusal(
      'say what to cut: "silences": true, "fillers": true, "words", "from"/"to", "keep" or "undo"',
    );
  return {
    edl,
    did: did.join('. '),
    ...(planned.missing.length > 0 && { isMissing: true }),
  };
}

const TURNS = [90, 180, 270, 'upright'] as const;

async function turnBy(given: unknown, edl: EDL, call: Call): Promise<Edited> {
  const turn = TURNS.find((known) => String(known) === textArgument(String(given), 12));
  if (!turn) throw new Refusal('"turn" is 90, 180 or 270 degrees clockwise, or "upright"');
  const turned = await applyPlan(edl, transcriptOf(edl), { turn }, '', limitsOf(call));
  if (turned.ask) throw new Question(turned.ask);
  return { edl: turned.edl, did: turned.did.join('. ') };
}

async function reframe(edl: EDL, call: Call): Promise<Edited> {
  const { turn, ...args } = call.args;
  if (turn === undefined) return changeFrame(edl, call);
  const turned = await turnBy(turn, edl, call);
  if (!['format', 'fit', 'focus'].some((name) => name in args)) return turned;
  const framed = await changeFrame(turned.edl, { ...call, args });
  return { ...framed, did: `${turned.did}. ${framed.did}` };
}

function focusIn(focus: unknown): Partial<Reframe> | undefined {
  const [from, to] = asList(focus).filter(isFiniteNumber);
  const isStretch = from !== undefined && to !== undefined && to > from;
  const middle = isStretch ? (from + to) / 2 : focus;
  if (!isFiniteNumber(middle)) return FOCUS[textArgument(middle, 12).toLowerCase()];
  const at = clamp(middle, 0, 1);
  return { x: at, y: at, ...(isStretch && { width: to - from, height: to - from }) };
}

async function changeFrame(edl: EDL, { args, context }: Call): Promise<Edited> {
  const isPlaced = args.fit !== undefined || args.focus !== undefined;
  const format = textArgument(args.format, 12) || (isPlaced && edl.output.format);
  if (!format) throw new Refusal('"format" is 9:16, 16:9, 1:1, 4:5 or WIDTHxHEIGHT');
  const place = focusIn(args.focus);
  const fits = typeof args.fit === 'boolean' ? args.fit : !place && edl.reframe.mode === 'fit';
  const mode = fits ? 'fit' : 'fill';
  const follows = !place && mode !== 'fit';
  const looked =
    follows || place?.x === undefined ? await withFocus(edl, { signal: context.signal, follows }) : edl;
  return setFormat(looked, format, { mode, ...place });
}

function placeOf({ position, pos }: Call['args']): string {
  const place = positionNamed(textArgument(position) || textArgument(pos));
  if (['', 'auto'].includes(place) || isOneOf(place, OVERLAY_POSITIONS)) return place;
  throw new Refusal('"position" is top, bottom, left, right, center, or a corner such as "top right"');
}

interface Graphic {
  t: keyof typeof GRAPHIC_MS;
  mode?: 'card';
  slots: SlotValues;
}

/** What was given line by line keeps its lines. */
const linesArgument = (value: unknown) => collapseInLines(asString(value));

/** What is to stand in the picture is never cut short. Arabic vowel marks take no room. */
function shownText(args: Call['args'], name: string, longest: number): string {
  const text = linesArgument(args[name]);
  const length = text.replaceAll(/\p{M}/gu, '').length;
  if (length > longest)
    throw new Refusal(`"${name}" has room for ${longest} characters, and this has ${length}: "${text}"`);
  return text;
}

const PICTURE_FILE = /\.(?:png|jpe?g|webp|gif|bmp|svg)$/i;

/** The logo that a call names, or else the one that the user's videos have. */
function logoOf({ image }: Call['args']): string | undefined {
  const given = textArgument(image);
  const logo = given ? pathArguments(image)[0] : loadBrandKit()?.logo;
  if (given && !brandLogoDataUrl({ logo }))
    throw new Refusal(`there is no PNG, SVG, JPEG or WebP file of at most 5 MB at ${given}`);
  return logo;
}

/** Null for a kind that needs the whole recording. */
function graphicFor(kind: string, args: Call['args']): Graphic | null {
  if (kind === 'title') {
    const title = shownText(args, 'text', 70);
    if (!title) throw new Refusal('"text" is the title');
    return { t: 'title_overlay', slots: { title, ...(args.size === 'small' && { size: 'small' }) } };
  }
  if (kind === 'stat') {
    const { value } = args;
    if (!isFiniteNumber(value)) throw new Refusal('"value" is the number');
    const suffix = shownText(args, 'suffix', 6);
    const label = shownText(args, 'label', 28) || ' ';
    return { t: 'stat_callout', slots: { value, label, ...(suffix && { suffix }) } };
  }
  if (kind === 'picture') {
    const [image] = pathArguments(args.image);
    if (!image || !PICTURE_FILE.test(image) || !statOrNull(image)?.isFile())
      throw new Refusal('"image" is the full path of a PNG, JPEG, WebP, GIF or SVG file that is there');
    return { t: 'image_focus', slots: { image }, mode: 'card' };
  }
  if (kind === 'logo') {
    const image = logoOf(args);
    if (!image) throw new Refusal('"image" is the full path of the logo');
    const { size } = args;
    return { t: 'logo', slots: { image, ...((size === 'small' || size === 'large') && { size }) } };
  }
  if (kind !== 'lower_third') return null;
  const name = shownText(args, 'name', 40) || shownText(args, 'text', 40);
  if (!name) return null;
  const title = shownText(args, 'title', 60);
  return { t: 'lower_third', slots: { name, ...(title && { title }) } };
}

/**
 * When a graphic comes and, with "from" or "to", until when it stays. Their end that is not named is that of the
 * recording. Null when no time is given.
 */
function timeOf(edl: EDL, args: Call['args'], cache: FootageCache): GraphicTime | null {
  const [at, from, to] = ['at', 'from', 'to'].map((name) => {
    const value = args[name] ?? '';
    const ms = value === '' ? undefined : momentOf(value, cache, name === 'to' ? 'end' : 'start');
    if (ms === null)
      throw new Refusal(`"${name}" is a time like "0:10", "start", "end", or words that are said`);
    return ms;
  });
  const isStaying = from !== undefined || to !== undefined;
  if (!isStaying && at === undefined) return null;
  const [atMs, untilMs] = [from ?? at ?? 0, to ?? cache.durationMs];
  if (isStaying && untilMs <= atMs) throw new Refusal('"to" is a later time than "from"');
  if (playedPieces(edl).every(({ outMs }) => outMs <= atMs))
    throw new Refusal(
      `nothing is played of the recording from ${inSeconds(atMs)} on, so it would never show`,
    );
  return { atMs, ...(isStaying && { untilMs }) };
}

/** A page after the end, unless a place over the picture is named. A logo needs the page, and so does the middle. */
function closingCard(endCard: string, args: Call['args']): EditPlan {
  if (args.image !== undefined) return { endCard, endLogo: logoOf(args) };
  const endPlace = placeOf(args);
  return ['', 'auto', 'center'].includes(endPlace) ? { endCard } : { endCard, endPlace };
}

const PLANNED: Readonly<Record<string, (text: string, args: Call['args']) => EditPlan>> = {
  lower_third: () => ({ lowerThird: true }),
  end_card: closingCard,
  progress: () => ({ progress: true }),
  stats_auto: () => ({ stats: true }),
};

async function planGraphic(edl: EDL, kind: string, call: Call): Promise<Edited> {
  const { args, context } = call;
  const plan = PLANNED[kind]?.(shownText(args, 'text', LONGEST_CLOSING), args);
  if (!plan)
    throw new Refusal(
      '"kind" is lower_third, title, stat, logo, picture, fade, end_card, progress or stats_auto',
    );
  const cache = await heardFor(edl, args);
  const placed = ['at', 'from', 'to', 'position', 'pos'].filter((name) => (args[name] ?? '') !== '');
  if (plan.lowerThird) {
    plan.nameTime = timeOf(edl, args, cache) ?? undefined;
    plan.namePlace = placeOf(args) || undefined;
  }
  const request = textArgument(context.task, LONGEST_TASK);
  const { edl: changed, did, missing, ask } = await carryOutPlan(edl, cache, plan, request, call);
  if (ask) throw new Question(ask);
  const isOwn = placed.length > 0 && !plan.lowerThird && !plan.endPlace;
  const own = isOwn ? [`It has a time and a place of its own, so ${quotedList(placed)} changed nothing`] : [];
  return {
    edl: changed,
    did: [...did, ...own].join('. '),
    ...(missing.length > 0 && { isMissing: true }),
  };
}

/** A logo belongs to all of the video. */
const usualTime = (t: Graphic['t'], cache: FootageCache): GraphicTime =>
  t === 'logo' ? { atMs: 0, untilMs: cache.durationMs } : { atMs: firstGraphicMs(cache) };

/** In until "to", and out after "from"; at both ends unless one is named. */
async function fade(edl: EDL, args: Call['args']): Promise<Edited> {
  const cache = await heardFor(edl, args);
  const [at, to] = [args.from ?? args.at, args.to].map((value) => {
    const ms = textArgument(value) ? momentOf(value, cache) : undefined;
    if (ms === null)
      throw new Refusal('a fade is "at" the "start" or the "end", or "from" one time "to" another');
    return ms;
  });
  if (at === undefined && to === undefined) return setFades(edl, { inMs: FADE_MS, outMs: FADE_MS });
  const played = (fromMs: number, toMs: number) =>
    sum(
      playedPieces(edl).map(({ inMs, outMs }) => Math.max(0, Math.min(outMs, toMs) - Math.max(inMs, fromMs))),
    );
  const isIn = (at ?? 0) < cache.durationMs / 2;
  if (isIn) return setFades(edl, { inMs: to === undefined ? FADE_MS : played(0, to) });
  const lastMs = at === undefined ? 0 : played(at, cache.durationMs);
  return setFades(edl, { outMs: lastMs || FADE_MS });
}

async function overlay(edl: EDL, call: Call): Promise<Edited> {
  const { args } = call;
  if (args.remove === true)
    return { edl: { ...removeOverlay(edl).edl, fades: undefined }, did: 'Removed the graphics' };
  const kind = textArgument(args.kind, 20);
  if (kind === 'fade') return fade(edl, args);
  const graphic = graphicFor(kind, args);
  if (!graphic) return planGraphic(edl, kind, call);
  const cache = await heardFor(edl, args);
  const { t, slots, mode } = graphic;
  const place = placeOf(args);
  return addOverlay(await withFocus(edl, call.context), {
    t,
    ...(mode && { mode }),
    slots: { ...slots, pos: place || 'auto' },
    sourceId: edl.sources[0]?.id ?? FIRST_SOURCE,
    ...(timeOf(edl, args, cache) ?? usualTime(t, cache)),
    durMs: GRAPHIC_MS[t],
  });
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
function mutePlan(value: unknown, cache: FootageCache): EditPlan {
  if (value === undefined) return {};
  if (value === false) return { mute: [] };
  if (value === true) return { mute: [{ fromMs: 0, toMs: cache.durationMs }] };
  const mute = placesOf(value, cache);
  if (!mute)
    throw new Refusal(
      '"mute" is {"words": "as they were said"}, {"from": "0:04", "to": "0:07"}, true for the whole recording, or false',
    );
  return { mute };
}

/** A number is for the whole recording, and none of a plan's. */
function levelPlan(value: unknown, cache: FootageCache): EditPlan {
  if (!isRecord(value)) return {};
  const places = placesOf(value, cache);
  if (!places || !isFiniteNumber(value.db))
    throw new Refusal('"volume" is a number, or {"db": 6, "from": "0:04", "to": "0:07"} for a part');
  return { level: { places, gainDb: value.db } };
}

/** "words", or "from" and "to", say where all that stands beside them holds. By themselves they are those of the music. */
async function audio(edl: EDL, call: Call): Promise<Edited> {
  const { words, from, to, ...args } = call.args;
  const [phrase = ''] = phrasesOf(words);
  const [first, last] = [from, to].map((moment) => textArgument(moment) || phrase);
  if (!first && !last) return changeAudio(edl, { ...call, args });
  const ends = { from: first || 'start', to: last || 'end' };
  const place = phrase ? { words } : ends;
  const { music, mute, volume } = args;
  const placed = {
    ...args,
    ...(mute === true && { mute: place }),
    ...(isFiniteNumber(volume) && { volume: { db: volume, ...place } }),
  };
  if (args.music_level !== undefined && !music)
    throw new Refusal(
      '"music_level" holds for all of the music, which is quieter by itself while somebody talks',
    );
  const isAlone = Object.keys(args).length === 0;
  const changed = isAlone ? { edl, did: '' } : await changeAudio(edl, { ...call, args: placed });
  const isOfMusic = Boolean(music) || (mute === undefined && volume === undefined);
  const stretch = isOfMusic && stretchIn(ends, await heardFor(edl, ends));
  if (changed.isMissing || !stretch) return changed;
  const { path, parts } = edl.audio.music ?? {};
  const isSame = Boolean(music) && path === changed.edl.audio.music?.path;
  const limited = musicUnderPart(changed.edl, stretch, isSame ? parts : []);
  return { ...limited, did: [changed.did, limited.did].filter(Boolean).join('. ') };
}

async function changeAudio(edl: EDL, call: Call): Promise<Edited> {
  const changed = await changeParts(edl, call);
  const voiced = await ownVoice(changed.edl, call.context.signal);
  if (!voiced) return changed;
  return { ...changed, edl: voiced.edl, did: [changed.did, voiced.did].filter(Boolean).join('. ') };
}

/** What is changed by its place in the recording, and then all else. */
async function changeParts(edl: EDL, call: Call): Promise<Edited> {
  const { mute, volume, ...others } = call.args;
  if (mute === undefined && !isRecord(volume)) return changeSound(edl, call);
  const cache = await heardFor(edl, mute, volume);
  const plan = { ...mutePlan(mute, cache), ...levelPlan(volume, cache) };
  const placed = await applyPlan(edl, cache, plan, '');
  const did = placed.did.join('. ');
  const left = isRecord(volume) ? others : { ...others, volume };
  const isAll = ['music', 'music_level', 'volume', 'sfx'].every((name) => left[name] === undefined);
  if (isAll || placed.missing.length > 0)
    return { edl: placed.edl, did, ...(placed.missing.length > 0 && { isMissing: true }) };
  const changed = await changeSound(placed.edl, { ...call, args: left });
  return { ...changed, did: `${did}. ${changed.did}` };
}

async function changeSound(edl: EDL, call: Call): Promise<Edited> {
  const { args, context } = call;
  const { music, music_level: level, volume, sfx } = args;
  const levels: AudioOptions = {
    ...(isFiniteNumber(volume) && { gainDb: asNumber(volume) }),
    ...(typeof sfx === 'boolean' && { sfx }),
  };
  if (music === true || CHOOSE.test(textArgument(music))) {
    const chosen = await chooseMusic(edl, textArgument(context.task, LONGEST_TASK), limitsOf(call));
    if (Object.keys(levels).length === 0) return chosen;
    const mixed = setAudio(chosen.edl, levels);
    return { ...chosen, edl: mixed.edl, did: `${chosen.did}. ${mixed.did}` };
  }
  const musicDb = isFiniteNumber(level) ? { musicDb: level } : {};
  return setAudio(edl, { ...levels, ...musicOf(music), ...musicDb });
}

type Change = (edl: EDL, call: Call) => Promise<Edited>;

export const CHANGES: Readonly<Record<ChangeName, Change>> = {
  cut,
  captions: changeCaptions,
  reframe,
  overlay,
  audio,
};

const keeping =
  (change: Change) =>
  async (call: Call): Promise<ToolResult> => {
    const found = await findEdit(call);
    const { edl, did } = await change(found, call);
    return keep(withoutTwins(found, edl), did);
  };

export const runCut = keeping(cut);
export const runReframe = keeping(reframe);
export const runOverlay = keeping(overlay);
export const runAudio = keeping(audio);
