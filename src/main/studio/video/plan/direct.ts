// Has a model write the storyboard of a new video, in parts when it is long, and asks again when an answer is no use.
import { basename } from 'node:path';
import { sum } from '../../../../shared/basics/numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import type {
  Storyboard,
  StoryboardMeta,
  StoryboardScene,
  StoryboardStyle,
} from '../../../../shared/video/storyboard.ts';
import type { Timeline, VoiceClip } from '../../../../shared/video/timeline.ts';
import { withoutCopyNumber } from '../../../abilities/files/free-name.ts';
import { bannedWords, brandLine } from '../brand/brand-kit.ts';
import {
  CAPS,
  defaultAsk,
  TEMPERATURE,
  Unanswered,
  type Ask,
  type AskReply,
  type AskRequest,
} from '../model/ask.ts';
import { picturesOf } from '../model/pictures.ts';
import {
  directorSystem,
  directorUser,
  reaskLead,
  type PartDescriptor,
  type PlanEnvironment,
} from '../model/prompts.ts';
import { BudgetError, createTelemetry, meter, type VideoTelemetry } from '../model/telemetry.ts';
import { newProjectId } from '../project-id.ts';
import type { Issue } from '../storyboard/issue.ts';
import { firstText } from '../storyboard/leaves.ts';
import { parseOrSalvage, scanPartial } from '../storyboard/salvage.ts';
import {
  coerceScene,
  needsReask,
  normalizeMeta,
  normalizeStyle,
  validateSchema,
  type SchemaOptions,
  type SchemaResult,
} from '../storyboard/schema.ts';
import { fitTimeline, timelineSeconds } from '../timing/fit-timeline.ts';
import { spokenSeconds, spokenWords } from '../timing/scene-timing.ts';
import { leftOut } from './left-out.ts';
import { fixText, type Prepared } from './prepare.ts';
import { rearranged } from './rearranged.ts';

/** A longer video is directed in parts. */
const LONG_SEC = 120;
const PART_SEC = 90;
const MAX_PARTS = 12;
/** Seconds that a scene takes on average. */
const SCENE_SEC = 3.5;
const MIN_SCENES = 2;
/** A cut-off answer with as many scenes is good enough. */
const ENOUGH_SALVAGED = 4;
/** By which share of the asked length a plan may miss it. */
const MAX_OFF = 0.15;
/** After that, a voice seems to have broken off. */
const LONGEST_SILENCE_SEC = 3;
const MAX_PROBLEMS = 8;
/** By which the shapes of a picture and of its smaller copy differ at most. */
const SAME_SHAPE = 0.02;
const MAX_SNIPPETS = 6;
const CAME_BACK_EMPTY = 'the video plan came back empty';

/** What the facts say, and in which language. */
export interface DirectorFacts {
  facts: readonly Fact[];
  factsText: string;
  assets: readonly VideoAsset[];
  lang: string;
}

interface DirectorEnvironment extends Pick<
  PlanEnvironment,
  'destination' | 'lang' | 'voiceover' | 'defaultFormat'
> {
  targetSec?: number;
  fps?: number;
}

/** What of the answer's frame has been read so far; empty until it is complete. */
interface PreviewHead {
  meta: StoryboardMeta | Record<string, never>;
  style: StoryboardStyle | Record<string, never>;
}

export interface DirectOptions {
  request: string;
  /** What the agent has told of the video, with what it has found out for it. */
  topic?: string;
  env: DirectorEnvironment;
  brand?: BrandKit | null;
  projectId?: string;
  ask?: Ask;
  signal?: AbortSignal;
  telemetry?: VideoTelemetry | null;
  voClips?: ReadonlyMap<string, VoiceClip>;
  /** Called for each scene while the answer streams in. `index` is its place in the whole video. */
  onScene?: (scene: StoryboardScene, index: number, head: PreviewHead) => void;
}

export interface Directed extends Pick<
  Prepared,
  'storyboard' | 'timeline' | 'issues' | 'leftOut' | 'rearranged'
> {
  telemetry: VideoTelemetry;
}

type PlannedPart = Pick<SchemaResult, 'storyboard' | 'issues' | 'refused'>;

/** Everything that directing one part needs to know of the whole. */
interface PartWork extends DirectOptions {
  facts: DirectorFacts;
  ask: Ask;
  telemetry: VideoTelemetry;
  /** Seconds for this part; 0 when no length was asked for. */
  seconds: number;
  part?: PartDescriptor;
  /** How many scenes the earlier parts have. */
  offset: number;
}

interface ReadAnswer extends SchemaResult {
  salvaged: boolean;
}

function readAnswer({ raw, text }: AskReply, options: SchemaOptions): ReadAnswer {
  const { value, salvaged } = parseOrSalvage(raw ?? text);
  const result = validateSchema(value, options);
  if (salvaged) {
    const message = `answer cut off at the cap: kept ${result.storyboard.scenes.length} complete scenes`;
    result.issues.push({ check: 1, message, fixed: true });
  }
  return { ...result, salvaged };
}

/** Reports each scene once, as soon as it is complete. */
function previewer({ onScene, offset }: PartWork, options: SchemaOptions): AskRequest['onText'] {
  if (!onScene) return undefined;
  let handled = 0;
  return (text) => {
    const found = scanPartial(text);
    const fresh = found.scenes.slice(handled);
    if (fresh.length === 0) return;
    const head: PreviewHead = {
      meta: found.meta ? normalizeMeta(found.meta, options) : {},
      style: found.style ? normalizeStyle(found.style) : {},
    };
    for (const raw of fresh) {
      const position = handled++;
      const { scene } = coerceScene(raw, position, options);
      if (scene) onScene(scene, offset + position, head);
    }
  };
}

async function firstAnswer(work: PartWork, request: AskRequest): Promise<AskReply> {
  const reply = await meter(work.telemetry, 'director', () => work.ask(request));
  if (!reply.ok) throw new Unanswered(reply.error || 'the video plan could not be made');
  return reply;
}

/** Null when the better answer did not come. */
async function askAgain(
  { ask, telemetry }: PartWork,
  { user = '', onText: _, ...request }: AskRequest,
  first: AskReply,
  problems: readonly string[],
): Promise<AskReply | null> {
  const complaint = [reaskLead(), ...problems.map((problem) => `- ${problem}`)].join('\n');
  try {
    const reply = await meter(telemetry, 'reask', () =>
      ask({
        ...request,
        label: 'video.reask',
        turns: [
          { role: 'user', text: user },
          { role: 'assistant', text: first.raw ?? first.text },
          { role: 'user', text: complaint },
        ],
      }),
    );
    return reply.ok ? reply : null;
  } catch (error) {
    if (error instanceof BudgetError) return null;
    throw error;
  }
}

/** Its scenes, fitted to the length that was asked for. */
function timelineOf({ storyboard }: ReadAnswer, { facts, part, seconds }: PartWork): Timeline {
  const { meta, style, scenes } = storyboard;
  const fitted = {
    ...storyboard,
    meta: seconds > 0 ? { ...meta, target_sec: seconds, length_asked: true } : meta,
    scenes: part ? scenes : withAllPictures(scenes, withoutLogo(facts.assets, style)),
  };
  return fitTimeline(fitted, { projectId: '', isDraft: true });
}

/** The scenes of a narrated video in which nothing is heard for long, and for how many seconds. */
function silences(answer: ReadAnswer, work: PartWork): { id: string; seconds: number }[] {
  const { meta, scenes } = answer.storyboard;
  if (!scenes.some(({ vo }) => vo)) return [];
  const { scenes: laid, fps } = timelineOf(answer, work);
  return scenes.flatMap(({ id, t, vo = '', sec }) => {
    const { dur = 0 } = laid.find((scene) => scene.id === id) ?? {};
    const seconds = dur / fps - spokenSeconds(vo, meta);
    return t === 'clip' || sec || seconds <= LONGEST_SILENCE_SEC ? [] : [{ id, seconds }];
  });
}

const silenceProblem = ({ id, seconds }: { id: string; seconds: number }) =>
  `${id} is silent for ${Math.round(seconds)} s, while people read: let its \`vo\` say what stands there, or leave it out if that was said before`;

/** What is wrong with the length of a plan. A short one may be all that there is to show, but a voice can say more. */
function lengthProblem(answer: ReadAnswer, work: PartWork): string | undefined {
  const { seconds, facts, env } = work;
  const { meta, scenes } = answer.storyboard;
  if (seconds === 0 || scenes.length === 0) return undefined;
  const taken = timelineSeconds(timelineOf(answer, work));
  const said = splitWords(scenes.map(({ vo = '' }) => vo).join(' ')).length;
  // Where the user's own words are all that there is, their pages are held longer.
  const hasMore = facts.factsText !== '' && facts.facts.length > scenes.length;
  const isShort = taken < (1 - MAX_OFF) * seconds && (said > 0 || hasMore);
  if (!isShort && taken <= (1 + MAX_OFF) * seconds) return undefined;
  const told = `${Math.round(seconds)} seconds were asked for, and these scenes take about ${Math.round(taken)}`;
  const room = spokenWords(seconds, scenes.length, env.lang ?? meta.lang);
  const words = said > 0 ? ` (all \`vo\` together have ${said} words, and room for ${room})` : '';
  const given = isShort
    ? '. Where REQUEST gives the words, give their scenes `sec` instead'
    : ', unless REQUEST gives the words';
  return `${told}: tell ${isShort ? 'more' : 'less'}${words}${given}`;
}

/** Whether a plan that only takes its time otherwise than the first one comes nearer to what is wanted. */
function isNearer(second: ReadAnswer, first: ReadAnswer, work: PartWork): boolean {
  const missedBy = (answer: ReadAnswer) => {
    const missed = work.seconds > 0 ? timelineSeconds(timelineOf(answer, work)) - work.seconds : 0;
    return Math.abs(missed) + sum(silences(answer, work).map(({ seconds }) => seconds));
  };
  return !needsReask(second) && missedBy(second) < missedBy(first);
}

async function directPart(work: PartWork): Promise<PlannedPart> {
  const { facts, env, brand, request, topic, seconds, part, telemetry, signal } = work;
  const lang = env.lang ?? facts.lang;
  const scenes = seconds > 0 ? Math.max(MIN_SCENES, Math.round(seconds / SCENE_SEC)) : undefined;
  const options: SchemaOptions = {
    assets: facts.assets,
    defaultFormat: env.defaultFormat,
    lang,
    voiceover: env.voiceover,
  };
  const { ids, images } = await picturesOf(facts.assets);
  const asked: AskRequest = {
    system: directorSystem(),
    ...(images.length > 0 && { images }),
    user: directorUser({
      brandLine: brandLine(brand),
      avoid: bannedWords(brand),
      factsText: facts.factsText,
      assets: facts.assets,
      seen: ids,
      env: {
        ...env,
        lang,
        scenes,
        ...(scenes && env.voiceover && { words: spokenWords(seconds, scenes, lang) }),
        part,
      },
      topic,
      request,
    }),
    json: true,
    maxTokens: CAPS.director,
    temperature: TEMPERATURE.director,
    role: 'execute',
    label: 'video.director',
    signal,
    onText: previewer(work, options),
  };

  const reply = await firstAnswer(work, asked);
  let answer = readAnswer(reply, options);
  const isUseless = needsReask(answer);
  telemetry.firstTryValid ??= !isUseless && answer.errors.length === 0 && !answer.salvaged;

  const { target_sec, length_asked } = answer.storyboard.meta;
  const fitted = seconds === 0 && length_asked ? { ...work, seconds: target_sec } : work;
  const misfits = [lengthProblem(answer, fitted) ?? [], silences(answer, fitted).map(silenceProblem)].flat();
  const hasEnough = answer.salvaged && answer.storyboard.scenes.length >= ENOUGH_SALVAGED;
  const isBroken = isUseless || (reply.truncated && !hasEnough);
  if (isBroken || misfits.length > 0) {
    const problems = reply.truncated
      ? ['the answer was cut off: fewer, shorter scenes']
      : answer.errors.slice(0, MAX_PROBLEMS);
    if (!reply.truncated) problems.push(...misfits);
    const second = await askAgain(work, asked, reply, problems);
    const better = second && readAnswer(second, options);
    const hasMore = better && better.storyboard.scenes.length >= answer.storyboard.scenes.length;
    if (better && (isBroken ? hasMore : isNearer(better, answer, fitted))) answer = better;
  }
  if (answer.storyboard.scenes.length === 0) throw new Error(CAME_BACK_EMPTY);
  return answer;
}

const isCta = ({ t }: StoryboardScene) => TEMPLATE_DEFS[t].cta === true;

/** A later part's scenes, fit to follow others: only the last part calls to action. */
function continued(scenes: readonly StoryboardScene[], { index, total }: PartDescriptor): StoryboardScene[] {
  return scenes
    .filter((scene) => index === total || !isCta(scene))
    .map((scene) => ({
      ...scene,
      id: `p${index}${scene.id}`,
      p: TEMPLATE_DEFS[scene.t].hook ? 2 : scene.p,
    }));
}

async function directParts(work: Omit<PartWork, 'part' | 'offset'>, total: number): Promise<PlannedPart> {
  let merged: Storyboard | undefined;
  const issues: Issue[] = [];
  const refused: PlannedPart['refused'] = [];
  const snippets: string[] = [];
  for (let index = 1; index <= total && !work.signal?.aborted; index++) {
    const part = total > 1 ? { index, total, earlier: snippets.slice(-MAX_SNIPPETS) } : undefined;
    const planned = await directPart({ ...work, part, offset: merged?.scenes.length ?? 0 });
    const { scenes } = planned.storyboard;
    issues.push(...planned.issues);
    refused.push(...planned.refused);
    snippets.push(...scenes.map(firstText).filter(Boolean));
    if (merged && part) merged.scenes.push(...continued(scenes, part));
    else merged = { ...planned.storyboard, scenes: part ? scenes.filter((scene) => !isCta(scene)) : scenes };
  }
  if (!merged) throw new Error('the video plan was cancelled');
  return { storyboard: merged, issues, refused };
}

/** "IMG 2130 (1).jpg" beside "IMG 2130.jpg", in the same shape. */
function isCopyOf(one: VideoAsset, other: VideoAsset): boolean {
  const names = [one, other].map(({ path }) => withoutCopyNumber(path));
  const [first, second] = [one, other].map(({ width = 0, height = 0 }) => width / Math.max(1, height));
  return one.id !== other.id && names[0] === names[1] && Math.abs((first ?? 0) - (second ?? 0)) < SAME_SHAPE;
}

/** The logo has a place of its own. */
const withoutLogo = (assets: readonly VideoAsset[], { logo }: StoryboardStyle) =>
  assets.filter(({ id }) => id !== logo?.image);

/** What the scenes show nothing of. No copy is missed. */
function unseen(scenes: readonly StoryboardScene[], assets: readonly VideoAsset[]): VideoAsset[] {
  const shown = new Set(scenes.flatMap(({ slots }) => Object.values(slots)));
  return assets.filter(
    (asset) => !shown.has(asset.id) && !assets.some((other) => shown.has(other.id) && isCopyOf(asset, other)),
  );
}

/** A scene for each of the user's pictures that the plan left out, behind those that it shows. */
function withAllPictures(
  scenes: readonly StoryboardScene[],
  assets: readonly VideoAsset[],
): StoryboardScene[] {
  const missing = unseen(scenes, assets).filter(({ kind }) => kind === 'image');
  if (missing.length === 0) return [...scenes];
  const added = missing.map(({ id }): StoryboardScene => ({
    id: `picture_${id}`,
    t: 'image_focus',
    p: 2,
    slots: { image: id },
    src: [],
  }));
  const last = scenes.findLastIndex(({ t }) => t === 'image_focus');
  const end = scenes.findLastIndex(({ t }) => !TEMPLATE_DEFS[t].payoff && !TEMPLATE_DEFS[t].cta);
  return scenes.toSpliced((last < 0 ? end : last) + 1, 0, ...added);
}

/** Throws a sentence for the user when no plan can be made. */
export async function direct(facts: DirectorFacts, options: DirectOptions): Promise<Directed> {
  const { request, env, brand, projectId = newProjectId(), ask = defaultAsk, signal, voClips } = options;
  const length = env.targetSec ?? 0;
  const parts = length > LONG_SEC ? Math.min(MAX_PARTS, Math.ceil(length / PART_SEC)) : 1;
  const telemetry = options.telemetry ?? createTelemetry(projectId, length);
  telemetry.parts = parts;

  const planned = await directParts({ ...options, facts, ask, telemetry, seconds: length / parts }, parts);
  const { part: _, ...meta } = planned.storyboard.meta;
  // "Rest it for 20 minutes" is no length of a video: where the caller names none, the plan says whether REQUEST does.
  meta.length_asked = length > 0 || meta.length_asked === true;
  if (length > 0) meta.target_sec = length;
  if (env.fps === 60) meta.fps = 60;
  telemetry.targetSec = meta.target_sec;

  const given = planned.storyboard.scenes;
  const assets = withoutLogo(facts.assets, planned.storyboard.style);
  const scenes = withAllPictures(given, assets);
  const checked = await fixText({ ...planned.storyboard, meta, scenes }, facts.facts, {
    projectId,
    fps: meta.fps,
    brand,
    request,
    telemetry,
    ask,
    signal,
    voClips,
  });
  // The checks may have found nothing that a fact carries.
  if (checked.storyboard.scenes.length === 0) throw new Error(CAME_BACK_EMPTY);
  const { storyboard, timeline } = checked;
  const inTime = new Set(timeline.scenes.map(({ id }) => id));
  const seen = storyboard.scenes.filter(({ id }) => inTime.has(id));
  const lost = [
    ...unseen(seen, assets).map(({ path }) => basename(path)),
    ...leftOut({ scenes: planned.refused }, storyboard, timeline),
    ...checked.leftOut,
  ];
  return {
    storyboard,
    timeline,
    issues: [...planned.issues, ...checked.issues],
    leftOut: lost,
    rearranged: rearranged(given, seen, assets),
    telemetry,
  };
}
