// Turns a model's answer into a well-formed storyboard. Nothing in the answer is trusted, and nothing here throws.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isRecord,
  oneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { modeOf } from '../../../../shared/video/colour/asked-colours.ts';
import { GENDERS } from '../../../../shared/speech/voices.ts';
import { normalizeHex } from '../../../../shared/video/colour/oklch.ts';
import { parseFormat, type FormatId } from '../../../../shared/video/formats.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS } from '../../../../shared/video/scenes/templates.ts';
import {
  ENERGIES,
  LOGO_CORNERS,
  LOGO_PLACES,
  FADES,
  MODES,
  OVERFLOWS,
  PRESET_DEFAULT_MODE,
  PRESET_IDS,
  PRIORITIES,
  SHAPES,
  STORYBOARD_VERSION,
  type AskedColours,
  type PresetId,
  type Storyboard,
  type StoryboardMeta,
  type StoryboardScene,
  type StoryboardStyle,
} from '../../../../shared/video/storyboard.ts';
import { isRtlLang } from '../../../../shared/language/direction.ts';
import { detectLang } from '../facts/language.ts';
import { coerceSlots, readNumber } from './coerce-slots.ts';
import { asPoints } from './convert-scene.ts';
import type { Issue } from './issue.ts';

/** Stands for a missing title, and is never shown. */
export const UNTITLED = 'Untitled';
const TITLE_MAX = 80;
const ARC_MAX = 24;
const MAX_ASSUMPTIONS = 2;
/** Of what the user is told, which is a sentence however short it was to be. */
const REMARK_MAX = 120;
const MAX_NOT_DONE = 6;
const VOICE_LINE_MAX = 240;
/** Beyond these, a voice no longer sounds like somebody who talks. */
const VOICE_SPEED = { slowest: 0.7, fastest: 1.3 } as const;
const MIN_TARGET_SEC = 5;
const MAX_TARGET_SEC = 1800;
/** More refused scenes than this share call for another answer. */
const MAX_REJECTED_SHARE = 0.3;
/** Less of a picture's width than this was hardly meant. */
const LEAST_SUBJECT = 0.1;
/** For how long one scene may be seen. */
const SCENE_SEC = { least: 0.5, most: 60 } as const;
const FACT_ID = /^f\d+$/;
const LANGUAGE = /^[a-z]{2,3}(?:-[a-z\d]+)?$/i;
/** What is offered where the model names too few other looks. */
const ALTERNATIVES: readonly PresetId[] = ['midnight', 'clean_product', 'glossy_grid'];

export interface SchemaOptions {
  assets?: readonly VideoAsset[];
  defaultFormat?: FormatId;
  lang?: string;
  voiceover?: boolean;
}

export interface SchemaResult {
  storyboard: Storyboard;
  issues: Issue[];
  /** How many scenes the answer held, and how many of them were refused. */
  total: number;
  rejected: number;
  /** Why, for asking again. */
  errors: string[];
  /** What the refused ones would have shown, as it was given. */
  refused: Refused[];
}

type Refused = Pick<StoryboardScene, 'id' | 't'> & { slots: Record<string, unknown> };

/** A number, or a text that is one, when it is among the choices. */
function numericChoice<const T extends number, const F>(
  value: unknown,
  choices: readonly T[],
  fallback: F,
): T | F {
  return oneOf(readNumber(value), choices, fallback);
}

function factIds(values: readonly unknown[]): string[] {
  const ids = values.map((value) => toText(value).trim().toLowerCase());
  return [...new Set(ids.filter((id) => FACT_ID.test(id)))];
}

/** In seconds. */
function defaultTarget(format: FormatId): number {
  return format === '16:9' ? 60 : 40;
}

function partOf(value: unknown): StoryboardMeta['part'] {
  const { index, total } = asRecord(value);
  const parts = readNumber(total);
  return parts > 1 ? { index: readNumber(index) || 1, total: parts } : undefined;
}

/** What is no part of a picture's width is left out, and the picture is shown whole. */
function subjectsOf(value: unknown): StoryboardMeta['subjects'] {
  const subjects = Object.entries(asRecord(value)).flatMap(([id, part]) => {
    const [from = NaN, to = NaN] = asList(part).map(readNumber);
    return from >= 0 && to <= 1 && to - from >= LEAST_SUBJECT ? [[id, [from, to]] as const] : [];
  });
  return subjects.length > 0 ? Object.fromEntries(subjects) : undefined;
}

const remarks = (value: unknown) =>
  asList(value)
    .map((entry) => cutText(collapseSpaces(toText(entry)), REMARK_MAX))
    .filter(Boolean);

/** What a plan, or a change of one, says that it cannot show. */
export function notDoneIn({ not_done: given }: UnknownRecord): string[] {
  return remarks(typeof given === 'string' ? [given] : given).slice(0, MAX_NOT_DONE);
}

function voiceOf(value: unknown): StoryboardMeta['voice'] {
  const given = asRecord(value);
  const gender = oneOf(given.gender, GENDERS, undefined);
  const speed = readNumber(given.speed);
  if (!gender && !(speed > 0)) return undefined;
  return {
    ...(gender && { gender }),
    ...(speed > 0 && { speed: clamp(speed, VOICE_SPEED.slowest, VOICE_SPEED.fastest) }),
  };
}

export function normalizeMeta(raw: unknown, options: SchemaOptions = {}): StoryboardMeta {
  const given = asRecord(raw);
  const title = cutText(collapseSpaces(toText(given.title)), TITLE_MAX);
  const format = parseFormat(given.format) ?? options.defaultFormat ?? '9:16';
  const written = asString(given.lang).trim();
  const lang = LANGUAGE.test(written) ? written.toLowerCase() : (options.lang ?? detectLang(title));
  const seconds = readNumber(given.target_sec);
  const shape = oneOf(given.shape, SHAPES, 'explainer');
  const overflow = oneOf(given.overflow, OVERFLOWS, 'none');
  const assumptions = remarks(given.assumptions).slice(0, MAX_ASSUMPTIONS);
  const notDone = notDoneIn(given);
  const part = partOf(given.part);
  const subjects = subjectsOf(given.subjects);
  const voice = voiceOf(given.voice);
  return {
    title: title || UNTITLED,
    lang,
    dir: isRtlLang(lang) ? 'rtl' : 'ltr',
    format,
    target_sec:
      seconds > 0 && seconds < Infinity
        ? Math.round(clamp(seconds, MIN_TARGET_SEC, MAX_TARGET_SEC))
        : defaultTarget(format),
    shape,
    arc: cutText(asString(given.arc).trim(), ARC_MAX) || shape,
    overflow,
    ...(overflow === 'series' && Array.isArray(given.next) && { next: factIds(given.next) }),
    ...(assumptions.length > 0 && { assumptions }),
    ...(voice && { voice }),
    ...(given.only_words === true && { only_words: true }),
    ...(given.subtitles === true && { subtitles: true }),
    ...(notDone.length > 0 && { not_done: notDone }),
    ...(subjects && { subjects }),
    ...(typeof given.length_asked === 'boolean' && { length_asked: given.length_asked }),
    ...(given.fps === 60 && { fps: 60 }),
    ...(part && { part }),
  };
}

/** Undefined when none is a colour. */
function coloursOf(value: unknown): AskedColours | undefined {
  const given = asRecord(value);
  const colours: AskedColours = {};
  for (const part of ['background', 'letters', 'accent'] as const) {
    const colour = normalizeHex(given[part]);
    if (colour) colours[part] = colour;
  }
  return Object.keys(colours).length > 0 ? colours : undefined;
}

function logoOf(value: unknown, assets: SchemaOptions['assets'] = []): StoryboardStyle['logo'] {
  const given = asRecord(value);
  const at = oneOf(given.at, LOGO_PLACES, undefined);
  const image = assets.find(({ id, kind }) => id === given.image && kind === 'image')?.id;
  const corner = oneOf(given.corner, LOGO_CORNERS, undefined);
  return at && { at, ...(corner && { corner }), ...(image && { image }) };
}

export function normalizeStyle(raw: unknown, { assets }: SchemaOptions = {}): StoryboardStyle {
  const given = asRecord(raw);
  const preset = oneOf(given.preset, PRESET_IDS, 'glossy_grid');
  const colors = coloursOf(given.colors);
  const logo = logoOf(given.logo, assets);
  const mode = oneOf(given.mode, MODES, PRESET_DEFAULT_MODE[preset]);
  const fade = oneOf(given.fade, FADES, undefined);
  const named = asList(given.alts).map((alt) => oneOf(alt, PRESET_IDS, preset));
  const others = new Set([...named, ...ALTERNATIVES]);
  others.delete(preset);
  return {
    preset,
    mode: colors ? modeOf(colors, mode) : mode,
    ...(colors && { colors }),
    seed: normalizeHex(given.seed),
    energy: numericChoice(given.energy, ENERGIES, 2),
    ...(logo && { logo }),
    ...(fade && { fade }),
    alts: [...others].slice(0, 2),
  };
}

export type CoercedScene =
  | { scene: StoryboardScene; error?: undefined; refused?: undefined }
  | { scene?: undefined; error: string; refused?: Refused };

/** For how long the plan wants a scene to be seen; 0 where it leaves that to the program. */
function secondsOf(value: unknown): number {
  const seconds = readNumber(value);
  return seconds > 0 && seconds < Infinity ? clamp(seconds, SCENE_SEC.least, SCENE_SEC.most) : 0;
}

/** `position` counts from 0. */
export function coerceScene(raw: unknown, position: number, options: SchemaOptions = {}): CoercedScene {
  if (!isRecord(raw)) return { error: `scene ${position + 1} is not an object` };
  const id = asString(raw.id).trim() || `s${position + 1}`;
  const named = toText(raw.t ?? raw.template);
  const t = oneOf(named.trim().toLowerCase().replace(/[ -]+/g, '_'), TEMPLATE_IDS, null);
  if (!t) return { error: `${id}: unknown template "${named}"` };
  if (TEMPLATE_DEFS[t].overlay) return { error: `${id}: ${t} is an overlay, not a scene` };
  const cited = typeof raw.src === 'string' ? raw.src.split(/[\s,]+/) : asList(raw.src);
  const vo = options.voiceover ? cutText(collapseSpaces(asString(raw.vo)), VOICE_LINE_MAX) : '';
  const sec = secondsOf(raw.sec);
  const variant = oneOf(raw.variant, TEMPLATE_DEFS[t].variants, undefined);
  const ground = normalizeHex(raw.ground);
  const rest = {
    id,
    p: numericChoice(raw.p, PRIORITIES, 2),
    src: factIds(cited),
    ...(variant && { variant }),
    ...(ground && { ground }),
    ...(vo && { vo }),
    ...(sec > 0 && t !== 'clip' && { sec }),
  };
  const { slots, error } = coerceSlots(t, raw.slots, options.assets ?? []);
  // A clip says itself for how long it plays. Only where `sec` asks for it does it stay on its last picture.
  if (slots && t === 'clip') {
    const { durationSec } = options.assets?.find(({ id: asset }) => asset === slots.video) ?? {};
    slots.to = sec > 0 ? asNumber(slots.from) + sec : Math.min(asNumber(slots.to), durationSec ?? Infinity);
  }
  if (slots) return { scene: { ...rest, t, slots } };
  const given = asRecord(raw.slots);
  const scene = asPoints({ ...rest, t, slots: given });
  return scene ? { scene } : { error: `${id} (${t}): ${error}`, refused: { id, t, slots: given } };
}

/** The id, or one made from the scene's place when another scene has it. */
function freeId(id: string, position: number, taken: ReadonlySet<string>): string {
  let free = id;
  for (let count = taken.size; taken.has(free); count++) free = `s${position + 1}_${count}`;
  return free;
}

export function validateSchema(value: unknown, options: SchemaOptions = {}): SchemaResult {
  const answer = asRecord(value);
  const entries = asList(answer.scenes);
  const errors: string[] = [];
  if (!isRecord(value)) errors.push('the answer was not one JSON object');
  if (entries.length === 0) errors.push('scenes is missing or empty');

  const issues: Issue[] = [];
  const scenes: StoryboardScene[] = [];
  const refusedScenes: Refused[] = [];
  const taken = new Set<string>();
  for (const [position, entry] of entries.entries()) {
    const { scene, error, refused } = coerceScene(entry, position, options);
    if (scene) {
      const id = freeId(scene.id, position, taken);
      taken.add(id);
      scenes.push({ ...scene, id });
    } else {
      errors.push(error);
      if (refused) refusedScenes.push(refused);
      issues.push({ check: 1, message: `rejected ${error}`, fixed: true });
    }
  }
  return {
    storyboard: {
      v: STORYBOARD_VERSION,
      meta: normalizeMeta(answer.meta, options),
      style: normalizeStyle(answer.style, options),
      scenes,
    },
    issues,
    total: entries.length,
    rejected: entries.length - scenes.length,
    errors,
    refused: refusedScenes,
  };
}

export function needsReask({ storyboard, total, rejected }: SchemaResult): boolean {
  return storyboard.scenes.length === 0 || rejected > MAX_REJECTED_SHARE * total;
}
