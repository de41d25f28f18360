// An edit as every editor's file and script is written from it: pieces laid end to end, in whole frames. All frames,
// also those in a source, are counted at the timeline's rate.
import type { Box, EDL, Reframe } from '../../../../shared/video/footage/edl.ts';
import { musicSpans, type ResolvedEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import { baseName, msToFrames } from './notation.ts';

/** A timeline without a name, and its files. */
export const UNNAMED = 'Dorvane edit';
/** The recording itself lies on track 1. */
const FIRST_OVERLAY_TRACK = 2;

export interface TimelineClip {
  path: string;
  name: string;
  srcIn: number;
  recIn: number;
  frames: number;
  /** In the source, as exactly as it is known. */
  inMs: number;
  outMs: number;
  /** Of the whole source. */
  srcFrames: number;
  hasAudio: boolean;
  width: number;
  height: number;
  /** The source's own rate. */
  srcFps: number;
  /** The part of the picture that is shown. */
  crop: Box;
}

/** A graphic that was drawn as numbered pictures. */
export interface OverlaySequence {
  id: string;
  dir: string;
  /** With one counter: "frame_%05d.png". */
  pattern: string;
  first: number;
  count: number;
}

export interface TimelineOverlay extends OverlaySequence {
  recIn: number;
  frames: number;
  /** Of the video tracks: 2 and up. */
  track: number;
}

export interface TimelineMusic {
  path: string;
  name: string;
  recIn: number;
  frames: number;
  /** Of the whole file; null when it could not be measured. */
  fileFrames: number | null;
  gainDb: number;
  /** It should be quieter while someone talks. */
  duck: boolean;
}

export interface TimelineCaption {
  startMs: number;
  endMs: number;
  text: string;
}

export interface NeutralTimeline {
  name: string;
  fps: number;
  width: number;
  height: number;
  totalFrames: number;
  clips: TimelineClip[];
  /** By their start. */
  overlays: TimelineOverlay[];
  music: TimelineMusic | null;
  captions: TimelineCaption[];
  lang: string;
  dir: 'ltr' | 'rtl';
  reframe: Reframe['mode'];
  /** The ids of graphics that were not drawn. */
  missingOverlays: string[];
}

export interface TimelineOptions {
  overlays?: readonly OverlaySequence[];
  musicDurationMs?: number | null;
}

function clipsOf(edl: EDL, { segments, fps }: ResolvedEdl): TimelineClip[] {
  const sources = new Map(edl.sources.map((source) => [source.id, source]));
  const lengths = new Map(edl.sources.map(({ id, durationMs }) => [id, msToFrames(durationMs, fps)]));
  // A piece is whole frames long, so the last one can end a frame after its source.
  for (const { sourceId, inMs, frames } of segments)
    lengths.set(sourceId, Math.max(lengths.get(sourceId) ?? 0, msToFrames(inMs, fps) + frames));

  return segments.flatMap(({ sourceId, inMs, outMs, startFrame, frames, crop }) => {
    const source = sources.get(sourceId);
    if (!source) return [];
    const { path, hasAudio, width, height } = source;
    return {
      path,
      name: baseName(path),
      srcIn: msToFrames(inMs, fps),
      recIn: startFrame,
      frames,
      inMs,
      outMs,
      srcFrames: lengths.get(sourceId) ?? frames,
      hasAudio,
      width,
      height,
      srcFps: source.fps || fps,
      crop,
    };
  });
}

/** Each goes to the lowest track that is free at its start. */
function onTracks(overlays: readonly Omit<TimelineOverlay, 'track'>[]): TimelineOverlay[] {
  const ends: number[] = [];
  return overlays
    .toSorted((one, other) => one.recIn - other.recIn)
    .map((overlay) => {
      const free = ends.findIndex((end) => end <= overlay.recIn);
      const at = free === -1 ? ends.length : free;
      ends[at] = overlay.recIn + overlay.frames;
      return { ...overlay, track: at + FIRST_OVERLAY_TRACK };
    });
}

function musicOf(edl: EDL, resolved: ResolvedEdl, durationMs: number | null): TimelineMusic | null {
  const { path, gainDb, duck } = edl.audio.music ?? {};
  const { fps } = resolved;
  // A timeline has one piece of music, which begins with the first of its parts.
  const [{ startMs, endMs } = { startMs: 0, endMs: 0 }] = musicSpans(edl, resolved);
  const recIn = msToFrames(startMs, fps);
  const frames = msToFrames(endMs, fps) - recIn;
  if (!path || frames < 1) return null;
  const fileFrames = durationMs ? msToFrames(durationMs, fps) : null;
  return {
    path,
    name: baseName(path),
    recIn,
    frames: fileFrames ? Math.min(fileFrames, frames) : frames,
    fileFrames,
    gainDb: gainDb ?? 0,
    duck: duck ?? false,
  };
}

/** How long a timeline is that holds no graphics: a closing card would leave its last seconds empty. */
export function framesWithoutGraphics({ clips, music }: Pick<NeutralTimeline, 'clips' | 'music'>): number {
  return Math.max(0, ...[...clips, ...(music ? [music] : [])].map(({ recIn, frames }) => recIn + frames));
}

export function buildTimeline(
  edl: EDL,
  resolved: ResolvedEdl,
  { overlays = [], musicDurationMs = null }: TimelineOptions = {},
): NeutralTimeline {
  const { fps, width, height, totalFrames } = resolved;
  const drawn = new Map(overlays.filter(({ count }) => count > 0).map((overlay) => [overlay.id, overlay]));
  const placed = resolved.overlays.flatMap(({ id, startFrame: recIn, frames }) => {
    const sequence = drawn.get(id);
    return sequence ? { ...sequence, recIn, frames: Math.min(frames, sequence.count) } : [];
  });
  return {
    name: edl.name || UNNAMED,
    fps,
    width,
    height,
    totalFrames,
    clips: clipsOf(edl, resolved),
    overlays: onTracks(placed),
    music: musicOf(edl, resolved, musicDurationMs),
    captions: resolved.captions.map(({ startMs, endMs, text }) => ({ startMs, endMs, text })),
    lang: edl.captions.lang,
    dir: edl.captions.dir,
    // A picture that is wider than the frame, for all who are in it, would be cropped by an editor.
    reframe: resolved.segments.some(({ dest }) => dest.h < 1) ? 'fit' : edl.reframe.mode,
    missingOverlays: resolved.overlays.flatMap(({ id }) => (drawn.has(id) ? [] : id)),
  };
}
