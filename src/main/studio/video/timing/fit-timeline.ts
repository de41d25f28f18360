// Lays a storyboard on frames, and fits it to its planned length.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import { resolveFormat } from '../../../../shared/video/formats.ts';
import {
  isCounted,
  type Storyboard,
  type StoryboardMeta,
  type StoryboardScene,
} from '../../../../shared/video/storyboard.ts';
import type {
  SceneVariation,
  Timeline,
  TimelineScene,
  VoiceClip,
} from '../../../../shared/video/timeline.ts';
import { CROSS, goesOn, sceneTiming, showsMedia, spokenSeconds, type SceneTiming } from './scene-timing.ts';
import { assignVariations } from './variation.ts';

/** The hold of a scene when the video must be shorter. */
const MIN_HOLD = 0.3;
/** The most that is added to one scene when the video is too short, in seconds. */
const MAX_EXTEND = 0.6;
/** Of its own time, where the user named the length: a calm card is better than a video that is too short for its place. */
const ASKED_EXTEND = 0.5;
/** How far from the planned length a video may be. */
const TOLERANCE = 0.1;
const DEFAULT_FPS = 30;

export interface FitOptions {
  projectId: string;
  fps?: number;
  /** By the id of the scene that is spoken over. Without them, the lines are still to be recorded. */
  voClips?: ReadonlyMap<string, VoiceClip>;
  brand?: BrandKit | null;
  /** More can still be asked of the plan, which is better than holding its words for long. */
  isDraft?: boolean;
}

interface TimedScene {
  scene: StoryboardScene;
  timing: SceneTiming;
  seconds: number;
}

interface Fitted {
  scenes: TimedScene[];
  notes: string[];
}

function lengthOf(scenes: readonly TimedScene[], cross: number): number {
  return sum(scenes.map(({ seconds }) => seconds)) - cross * Math.max(0, scenes.length - 1);
}

const within = ({ min, max }: SceneTiming, seconds: number) => clamp(seconds, min, max);

/** Shares what is missing to a length among the scenes, by how much longer each can be held. */
function holdLonger(
  timed: readonly TimedScene[],
  length: number,
  cross: number,
  longest: (entry: TimedScene) => number,
): TimedScene[] {
  const room = (entry: TimedScene) =>
    entry.timing.fixed && !entry.timing.pause ? 0 : Math.max(0, longest(entry) - entry.seconds);
  const missing = length - lengthOf(timed, cross);
  const share = clamp(missing / Math.max(sum(timed.map(room)), Number.EPSILON), 0, 1);
  return timed.map((entry) => ({ ...entry, seconds: entry.seconds + share * room(entry) }));
}

/** The user's own pictures stay, and so do the points of a list, whatever their number. */
function maySpare(scene: StoryboardScene, shape: StoryboardMeta['shape']): boolean {
  return scene.p !== 1 && !showsMedia(scene) && (scene.p === 3 || !isCounted(shape));
}

/** Words stand for as long as they take to read, whatever their template, and a little longer. */
function leisurely(timing: SceneTiming): number {
  const seconds = timing.base + timing.hold;
  return timing.pictured ? within(timing, seconds) : Math.max(timing.min, seconds);
}

/** Holds shrink first; then the least important scenes go, the last of them first. What that leaves is shared by all. */
function shorten(
  timed: readonly TimedScene[],
  { target_sec: target, shape }: StoryboardMeta,
  cross: number,
): Fitted {
  const notes: string[] = [];
  const longest = (1 + TOLERANCE) * target;
  let scenes = timed.map((entry) =>
    entry.timing.fixed ? entry : { ...entry, seconds: within(entry.timing, entry.timing.base + MIN_HOLD) },
  );
  for (const priority of [3, 2]) {
    for (const { scene } of scenes.slice(1).toReversed()) {
      if (lengthOf(scenes, cross) <= longest) break;
      if (scene.p !== priority || !maySpare(scene, shape)) continue;
      scenes = scenes.filter((kept) => kept.scene !== scene);
      notes.push(`dropped ${scene.id} (p${priority}) to fit ${target}s`);
    }
  }
  const length = lengthOf(scenes, cross);
  if (length > longest) {
    const excess = (length - target).toFixed(1);
    notes.push(`longer than the ${target}s target by ${excess}s; every scene left is a must-keep`);
  }
  return { scenes: holdLonger(scenes, target, cross, ({ timing }) => leisurely(timing)), notes };
}

/**
 * Pictures can be looked at for as long as their scenes may last, and words hardly longer than they are read. A voice
 * only takes a breath more, for a length that was asked for.
 */
function lengthen(
  timed: readonly TimedScene[],
  { target_sec: target, length_asked: isAsked }: StoryboardMeta,
  cross: number,
  isDraft: boolean,
): Fitted {
  const shortest = (1 - TOLERANCE) * target;
  const mayLast = ({ timing: { pictured, hook, max, fixed, pause = 0 }, seconds }: TimedScene) => {
    if (fixed) return seconds + (isAsked ? pause : 0);
    const more = isAsked && !isDraft ? ASKED_EXTEND * seconds : hook ? 0 : MAX_EXTEND;
    return (pictured ? max : seconds) + more;
  };
  const wanted = isAsked || timed.some(({ timing }) => timing.pictured && !timing.fixed) ? target : shortest;
  const scenes = holdLonger(timed, wanted, cross, mayLast);
  const length = lengthOf(scenes, cross);
  // Adding up the parts may miss the mark by a rounding error.
  if (length >= shortest - 1e-6) return { scenes, notes: [] };
  const note = `shorter than the ${target}s target (${length.toFixed(1)}s): not padded with filler`;
  return { scenes, notes: [note] };
}

/** Nothing goes for a length that only the plan had in mind, nor before it is known how long the voice takes. */
function fit(
  timed: TimedScene[],
  meta: StoryboardMeta,
  cross: number,
  { isRecorded, isDraft = false }: { isRecorded: boolean; isDraft?: boolean },
): Fitted {
  const { target_sec: target, length_asked: isAsked = true } = meta;
  const length = lengthOf(timed, cross);
  const tolerance = meta.length_asked ? 0 : TOLERANCE;
  if (length > (1 + tolerance) * target)
    return isAsked && isRecorded ? shorten(timed, meta, cross) : { scenes: timed, notes: [] };
  if (length < (1 - tolerance) * target) return lengthen(timed, meta, cross, isDraft);
  return { scenes: timed, notes: [] };
}

/** In seconds. Clips with their own sound that are faded into each other for longer talk at the same time. */
const HEARD_CROSS = 0.2;

function layOnFrames(
  scenes: readonly TimedScene[],
  variations: readonly SceneVariation[],
  { fps, cross, voClips }: { fps: number; cross: number; voClips?: FitOptions['voClips'] },
): TimelineScene[] {
  const crossFrames = Math.round(cross * fps);
  const laid: TimelineScene[] = [];
  for (const [index, variation] of variations.entries()) {
    const timed = scenes[index];
    if (!timed) break;
    const { id, t } = timed.scene;
    const before = laid.at(-1);
    const dur = Math.max(1, Math.round(timed.seconds * fps));
    const earlier = scenes[index - 1]?.scene;
    const isSameTake = goesOn(timed.scene, earlier);
    const areHeard = [timed.scene, earlier].every((scene) => scene?.t === 'clip' && scene.slots.volume !== 0);
    const longest = areHeard ? Math.round(HEARD_CROSS * fps) : crossFrames;
    const crossIn =
      before && !isSameTake ? Math.min(longest, Math.floor(dur / 2), Math.floor(before.dur / 2)) : 0;
    const start = before ? before.start + before.dur - crossIn : 0;
    const vo = voClips?.get(id);
    laid.push({
      id,
      t,
      index,
      start,
      dur,
      crossIn,
      variation,
      ...(isSameTake && { isSameTake }),
      ...(vo && { vo }),
    });
  }
  return laid;
}

export function fitTimeline({ meta, style, scenes }: Storyboard, options: FitOptions): Timeline {
  const { projectId, voClips, brand } = options;
  const fps = options.fps ?? meta.fps ?? DEFAULT_FPS;
  const { width, height } = resolveFormat(meta.format, fps);
  const cross = CROSS[style.energy];
  const voiceSeconds = ({ id, vo = '' }: StoryboardScene) =>
    voClips ? voClips.get(id)?.durSec : spokenSeconds(vo, meta);
  const timed = scenes.map((scene, position) => {
    const timing = sceneTiming(scene, position, { meta, style, scenes }, voiceSeconds(scene));
    return { scene, timing, seconds: leisurely(timing) };
  });
  const isRecorded = voClips !== undefined || !scenes.some(({ vo }) => vo);
  const fitted = fit(timed, meta, cross, { isRecorded, isDraft: options.isDraft });
  const kept = fitted.scenes.map(({ scene }) => scene);
  const variations = assignVariations(projectId, kept, brand);
  const laid = layOnFrames(fitted.scenes, variations, { fps, cross, voClips });
  const last = laid.at(-1);
  return {
    fps,
    width,
    height,
    totalFrames: last ? last.start + last.dur : 0,
    scenes: laid,
    notes: fitted.notes,
  };
}

export function timelineSeconds({ totalFrames, fps }: Pick<Timeline, 'totalFrames' | 'fps'>): number {
  return totalFrames / fps;
}
