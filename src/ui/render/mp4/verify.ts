// Reads a finished video back before anybody gets it: its structure, its facts, every frame, and a player's view of it.
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { CheckReport, Grab, VideoFacts } from '../../../shared/video-render/port-messages.ts';
import { decodeAll } from './decode-check.ts';
import { inspect, type Inspection, type Mp4Track, OUTSIDE_DATA } from './inspect.ts';
import { openInPlayer } from './player-check.ts';
import { blobReader, type ByteReader, viewOf } from './read-box.ts';

export interface ExpectedVideo extends VideoFacts {
  frames: number;
  /** There should be a soundtrack. */
  audio: boolean;
}

export interface Verified {
  report: CheckReport;
  grabs: Grab[];
  decodeMs: number;
  playMs: number;
}

const FPS_TOLERANCE = 0.01;
const ROUNDING_SECONDS = 0.000001;
const SOUND_TOLERANCE_SECONDS = 0.25;
const PLAYER_TOLERANCE_SECONDS = 0.05;
const KEY_FRAME_SECONDS = 2;
const MOST_UNITS = 8;
const KEY_PICTURE = 5;

function secondsOf({ sttsTotal, timescale }: Mp4Track): number {
  return timescale > 0 ? sttsTotal / timescale : 0;
}

function fpsOf({ deltas, timescale }: Mp4Track): number {
  return deltas[0] ? timescale / deltas[0] : 0;
}

/** What the track says of itself against what was asked for. */
export function pictureProblems(track: Mp4Track, { width, height, fps, frames }: ExpectedVideo): string[] {
  const problems: string[] = [];
  const seconds = secondsOf(track);
  const expectedSeconds = frames / fps;
  if (track.width !== width || track.height !== height)
    problems.push(`the picture is ${track.width}×${track.height}, expected ${width}×${height}`);
  if (track.deltas.length > 1)
    problems.push(`the frame rate is not constant (${track.deltas.length} different frame lengths)`);
  if (Math.abs(fpsOf(track) - fps) > FPS_TOLERANCE)
    problems.push(`the frame rate is ${fpsOf(track).toFixed(3)}, expected ${fps}`);
  if (Math.abs(seconds - expectedSeconds) > 1 / fps + ROUNDING_SECONDS)
    problems.push(`it runs ${seconds.toFixed(3)} s, expected ${expectedSeconds.toFixed(3)} s`);
  if (track.sampleCount !== frames) problems.push(`it has ${track.sampleCount} frames, expected ${frames}`);
  if (!track.codec.startsWith('avc1')) problems.push(`the video codec is ${track.codec}, expected H.264`);
  return [...problems, ...keyFrameProblems(track.syncSamples, KEY_FRAME_SECONDS * fps)];
}

function keyFrameProblems(keys: readonly number[] | null, mostApart: number): string[] {
  if (!keys) return [];
  const gaps = keys.slice(1).map((key, at) => key - (keys[at] ?? key));
  const widest = gaps.reduce((most, gap) => Math.max(most, gap), 0);
  return [
    ...(keys[0] === 1 ? [] : ['the first frame is not a keyframe']),
    ...(widest > mostApart ? [`keyframes are ${widest} frames apart, more than ${mostApart}`] : []),
  ];
}

/** The types of the units in a sample, each after its length. A length that cannot be is listed as -1. */
function unitTypes(sample: Uint8Array): number[] {
  const view = viewOf(sample);
  const types: number[] = [];
  for (let at = 0; at + 4 <= sample.length && types.length < MOST_UNITS;) {
    const length = view.getUint32(at);
    const isPossible = length > 0 && at + 4 + length <= sample.length;
    types.push(isPossible ? view.getUint8(at + 4) & 0x1f : -1);
    if (!isPossible) break;
    at += 4 + length;
  }
  return types;
}

async function firstFrameProblems({ offsets, sizes }: Mp4Track, read: ByteReader): Promise<string[]> {
  const types = unitTypes(await read(offsets[0] ?? 0, sizes[0] ?? 0));
  return types.includes(KEY_PICTURE)
    ? []
    : [`the first frame holds no IDR picture (NAL types ${types.join()})`];
}

function soundProblems(sound: Mp4Track | undefined, { audio, frames, fps }: ExpectedVideo): string[] {
  if (!audio) return [];
  if (!sound) return ['the soundtrack is missing'];
  const seconds = secondsOf(sound);
  const expected = frames / fps;
  return Math.abs(seconds - expected) > SOUND_TOLERANCE_SECONDS
    ? [`the soundtrack runs ${seconds.toFixed(2)} s against ${expected.toFixed(2)} s of picture`]
    : [];
}

async function playerProblems(file: Blob, { width, height, fps, frames }: ExpectedVideo): Promise<string[]> {
  try {
    const seen = await openInPlayer(file);
    const isRightSize = seen.width === width && seen.height === height;
    const isRightLength = Math.abs(seen.duration - frames / fps) <= 1 / fps + PLAYER_TOLERANCE_SECONDS;
    return [
      ...(isRightSize ? [] : [`the player sees ${seen.width}×${seen.height}`]),
      ...(isRightLength ? [] : [`the player sees ${seen.duration.toFixed(3)} s`]),
    ];
  } catch (error) {
    return [`a player would not open it: ${errorMessage(error)}`];
  }
}

function reportOf({ tracks, fileSize, problems }: Inspection, { frames }: ExpectedVideo): CheckReport {
  const video = tracks.find(({ handler }) => handler === 'vide');
  const sound = tracks.find(({ handler }) => handler === 'soun');
  return {
    ok: problems.length === 0,
    width: video?.width ?? 0,
    height: video?.height ?? 0,
    fps: video ? fpsOf(video) : 0,
    durationSec: video ? secondsOf(video) : 0,
    frames: video?.sampleCount ?? 0,
    expectedFrames: frames,
    videoCodec: video?.codec ?? '',
    audioCodec: sound?.codec ?? null,
    bytes: fileSize,
    problems,
  };
}

export async function verify(
  file: Blob,
  expected: ExpectedVideo,
  { grab, onProgress }: { grab: readonly number[]; onProgress(frames: number): void },
): Promise<Verified> {
  const read = blobReader(file);
  const found = await inspect(read, file.size);
  const { problems, tracks } = found;
  const video = tracks.find(({ handler }) => handler === 'vide');
  if (!found.faststart) problems.push('the index is not at the front of the file (not faststart)');
  if (!video) {
    problems.push('there is no video track');
    return { report: reportOf(found, expected), grabs: [], decodeMs: 0, playMs: 0 };
  }
  const canDecode = video.config !== null && !problems.some((problem) => problem.endsWith(OUTSIDE_DATA));
  problems.push(...pictureProblems(video, expected), ...(await firstFrameProblems(video, read)));
  problems.push(
    ...soundProblems(
      tracks.find(({ handler }) => handler === 'soun'),
      expected,
    ),
  );

  const decodingFrom = performance.now();
  let grabs: Grab[] = [];
  if (canDecode) {
    try {
      const decoded = await decodeAll(video, read, grab, onProgress);
      grabs = decoded.grabs;
      if (decoded.frames !== expected.frames)
        problems.push(`${decoded.frames} frames decoded, expected ${expected.frames}`);
    } catch (error) {
      problems.push(`the video does not decode: ${errorMessage(error)}`);
    }
  }
  const playingFrom = performance.now();
  problems.push(...(await playerProblems(file, expected)));
  return {
    report: reportOf(found, expected),
    grabs,
    decodeMs: Math.round(playingFrom - decodingFrom),
    playMs: Math.round(performance.now() - playingFrom),
  };
}
