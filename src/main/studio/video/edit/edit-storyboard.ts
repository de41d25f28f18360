// Changes a planned video as the user asks: by rule where the words allow it, else with a model.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asRecord,
  asTrimmed,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { renderFacts } from '../facts/fact-lists.ts';
import { CAPS, defaultAsk, TEMPERATURE, Unanswered } from '../model/ask.ts';
import { patchSystem, userWords } from '../model/prompts.ts';
import { BudgetError, meter, startEdit } from '../model/telemetry.ts';
import { leftOut } from '../plan/left-out.ts';
import { fixText, prepare, type ModelOptions, type Prepared, type PrepareOptions } from '../plan/prepare.ts';
import { parseAnswer } from '../storyboard/salvage.ts';
import { notDoneIn, validateSchema } from '../storyboard/schema.ts';
import { timelineSeconds } from '../timing/fit-timeline.ts';
import { applyPatch, type PatchOperation } from './apply-patch.ts';
import { routeEdit } from './route-edit.ts';

const QUESTION_MAX = 200;
const MAX_ATTEMPTS = 2;
const NOT_MADE = 'That change could not be made this time.';

export interface EditOptions extends PrepareOptions, ModelOptions {
  /** The project's pictures and clips, which its scenes keep. */
  assets?: readonly VideoAsset[];
  /** How long its scenes take as they are. */
  timeline?: Timeline | null;
  /** The titles of the music that it had, the one that plays now at the end. */
  songs?: readonly string[];
}

export interface MusicWish {
  /** What other music should be like, or the song that is named; false for none. */
  other?: string | false;
  /** In decibels; below 0 for quieter. */
  louder?: number;
}

export interface Edited extends Prepared {
  /** What was done; empty when the storyboard is as it was. */
  did: string;
  /** Whether it needed no model. */
  routed: boolean;
  /** What the user asked for and no scene can show. When it is all, nothing was changed. */
  notDone?: string[];
  /** The model's question. The storyboard is then as it was. */
  ask?: string;
  /** Absent where its music stays as it is. */
  music?: MusicWish;
}

/** Without operations when it asks. */
interface Answer extends Pick<Edited, 'ask' | 'music'> {
  ops: PatchOperation[];
  notDone: string[];
}

function operationsOf(value: unknown): PatchOperation[] {
  return asList(value)
    .filter(isRecord)
    .flatMap(({ op, path, from, value: given }) =>
      typeof op === 'string' && typeof path === 'string'
        ? [{ op, path, value: given, ...(typeof from === 'string' && { from }) }]
        : [],
    );
}

function musicWishIn({ music, music_db: louder }: UnknownRecord): MusicWish | undefined {
  const other = music === false ? false : asTrimmed(music) || undefined;
  const isLevelled = isFiniteNumber(louder) && louder !== 0;
  return other === undefined && !isLevelled ? undefined : { other, ...(isLevelled && { louder }) };
}

/** "s1 2.5, s2 4, 6.5 in all": until the next one begins, as a plan counts them. */
function secondsOfEach(timeline: Timeline): string {
  const { scenes, fps, totalFrames } = timeline;
  const each = scenes.map(
    ({ id, start }, at) => `${id} ${roundTo(((scenes[at + 1]?.start ?? totalFrames) - start) / fps, 1)}`,
  );
  return [...each, `${roundTo(timelineSeconds(timeline), 1)} in all`].join(', ');
}

/** Throws when the model cannot be asked. */
async function patchStoryboard(
  storyboard: Storyboard,
  facts: readonly Fact[],
  text: string,
  { ask = defaultAsk, signal, telemetry, timeline, songs = [] }: EditOptions,
): Promise<Answer> {
  const reply = await meter(telemetry, 'patch', () =>
    ask({
      system: patchSystem(),
      user: [
        `STORYBOARD:\n${JSON.stringify(storyboard)}`,
        ...(timeline ? [`SECONDS: ${secondsOfEach(timeline)}`] : []),
        ...(songs.length > 0 ? [`SONGS: ${JSON.stringify(songs)}`] : []),
        `FACTS:\n${renderFacts(facts)}`,
        `EDIT: ${userWords(text.trim())}`,
      ].join('\n\n'),
      json: true,
      maxTokens: CAPS.patch,
      temperature: TEMPERATURE.patch,
      label: 'video.patch',
      signal,
    }),
  );
  if (!reply.ok) throw new Unanswered(reply.error || 'the edit could not be made');
  const answer = asRecord(parseAnswer(reply.text));
  const question = cutText(asTrimmed(answer.ask), QUESTION_MAX);
  return question
    ? { ask: question, ops: [], notDone: [] }
    : {
        ops: operationsOf(answer.ops),
        notDone: notDoneIn(answer),
        music: musicWishIn(answer),
      };
}

/** Asks a second time when the first answer said nothing. */
async function askForPatch(
  storyboard: Storyboard,
  facts: readonly Fact[],
  text: string,
  options: EditOptions,
): Promise<Answer> {
  let answer: Answer = { ops: [], notDone: [] };
  for (let attempt = 1; attempt <= MAX_ATTEMPTS; attempt++) {
    try {
      answer = await patchStoryboard(storyboard, facts, text, options);
      if (answer.ask || answer.music !== undefined || answer.ops.length + answer.notDone.length > 0) break;
    } catch (error) {
      if (!(error instanceof BudgetError)) throw error;
      break;
    }
  }
  return answer;
}

/** What a change sets and a scene has no place for: "s2 font: Arial". Texts are looked for when all is checked. */
function withoutPlace(wanted: unknown, before: unknown, kept: unknown, name: string): string[] {
  // An empty value takes something away.
  if (wanted === before || !wanted) return [];
  if (kept === undefined) return [`${name}: ${cutText(JSON.stringify(wanted), QUESTION_MAX)}`];
  if (!isRecord(wanted)) return [];
  return Object.entries(wanted).flatMap(([part, value]) =>
    withoutPlace(value, asRecord(before)[part], asRecord(kept)[part], `${name} ${part}`),
  );
}

/** The patched storyboard, checked again. Throws when nothing was changed, or nothing is left. */
function patched(
  storyboard: Storyboard,
  operations: readonly PatchOperation[],
  assets: EditOptions['assets'],
): { result: ReturnType<typeof validateSchema>; applied: number; notDone: string[] } {
  const patch = applyPatch(storyboard, operations);
  const { lang, format } = storyboard.meta;
  const result = validateSchema(patch.storyboard, {
    lang,
    defaultFormat: format,
    assets,
    // Only a change that wants a voice writes lines for one.
    voiceover: true,
  });
  if (patch.applied === 0 || result.storyboard.scenes.length === 0) throw new Error(NOT_MADE);
  const ignored = asList(patch.storyboard.scenes).flatMap((given) => {
    const wanted = { ...asRecord(given) };
    // A clip has its seconds as its two ends.
    if (wanted.t === 'clip') delete wanted.sec;
    const [before, kept] = [storyboard, result.storyboard].map(({ scenes }) =>
      scenes.find(({ id }) => id === wanted.id),
    );
    return kept ? withoutPlace(wanted, before, kept, kept.id) : [];
  });
  return { result, applied: patch.applied, notDone: [...patch.skipped, ...ignored] };
}

/** A length that an edit has changed is the user's. */
function withAskedLength(changed: Storyboard, { meta }: Storyboard): Storyboard {
  if (changed.meta.target_sec === meta.target_sec) return changed;
  return { ...changed, meta: { ...changed.meta, length_asked: true } };
}

/** Throws a sentence for the user when the change cannot be made. The storyboard passed in stays as it was. */
export async function editStoryboard(
  storyboard: Storyboard,
  facts: readonly Fact[],
  text: string,
  options: EditOptions,
): Promise<Edited> {
  const { telemetry } = options;
  startEdit(telemetry);
  const routed = routeEdit(storyboard, text);
  if (routed) {
    if (telemetry && /seed|mode|preset/.test(routed.did)) telemetry.restyles++;
    const changed = withAskedLength(routed.storyboard, storyboard);
    return { ...prepare(changed, facts, options), did: routed.did, routed: true };
  }

  const { ask, ops, notDone, music } = await askForPatch(storyboard, facts, text, options);
  if (ask || (ops.length === 0 && (notDone.length > 0 || music !== undefined))) {
    const unchanged = prepare(storyboard, facts, { ...options, telemetry: null });
    return { ...unchanged, did: '', notDone, ask, music, routed: false };
  }
  const { result, applied, notDone: ignored } = patched(storyboard, ops, options.assets);
  const meta = { ...storyboard.meta, ...result.storyboard.meta };
  // A number that the user names in the request for the change may be shown.
  const request = [options.request, text].filter(Boolean).join('\n');
  const changed = withAskedLength({ ...result.storyboard, meta }, storyboard);
  const checked = await fixText(changed, facts, { ...options, request });
  if (checked.storyboard.scenes.length === 0) throw new Error(NOT_MADE);
  return {
    ...checked,
    issues: [...result.issues, ...checked.issues],
    did: counted(applied, 'change'),
    music,
    notDone: [...notDone, ...ignored],
    leftOut: [
      ...leftOut({ scenes: result.refused }, checked.storyboard, checked.timeline),
      ...checked.leftOut,
    ],
    routed: false,
  };
}
