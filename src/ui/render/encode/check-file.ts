// Reads a finished video back before anybody gets it: what it says of itself, every frame, and a player's view of it.
import type { Input, VideoSample } from 'mediabunny';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Grab, VideoFacts } from '../../../shared/video-render/port-messages.ts';
import { openMedia } from '../../../shared/media/open-media.ts';
import { openInPlayer } from './player-check.ts';

interface ExpectedVideo extends VideoFacts {
  frames: number;
  /** There should be a soundtrack. */
  audio: boolean;
  /** The frames of which pictures are wanted. */
  grab: readonly number[];
}

const TOLD_FRAMES = 100;
const JPEG_QUALITY = 0.92;
/** In seconds. */
const [FRAME_TOLERANCE, SOUND_TOLERANCE, PLAYER_TOLERANCE] = [0.001, 0.25, 0.05];

async function toJpeg(picture: VideoSample): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(picture.displayWidth, picture.displayHeight);
  const brush = canvas.getContext('2d');
  if (brush) picture.draw(brush, 0, 0);
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: JPEG_QUALITY });
  return new Uint8Array(await jpeg.arrayBuffer());
}

/** Whether the index follows the file's first box. A player can then begin before it has the whole file. */
async function beginsWithIndex(file: Blob): Promise<boolean> {
  const first = new DataView(await file.slice(0, 4).arrayBuffer()).getUint32(0);
  return (await file.slice(first + 4, first + 8).text()) === 'moov';
}

async function soundProblem(video: Input, { audio, frames, fps }: ExpectedVideo): Promise<string> {
  const sound = audio ? await video.getPrimaryAudioTrack() : null;
  if (!sound) return audio ? 'the soundtrack is missing' : '';
  const [seconds, expected] = [await sound.computeDuration(), frames / fps];
  return Math.abs(seconds - expected) > SOUND_TOLERANCE
    ? `the soundtrack runs ${seconds.toFixed(2)} s against ${expected.toFixed(2)} s of picture`
    : '';
}

async function playerProblem(file: Blob, { width, height, fps, frames }: ExpectedVideo): Promise<string> {
  try {
    const seen = await openInPlayer(file);
    if (seen.width !== width || seen.height !== height) return `the player sees ${seen.width}×${seen.height}`;
    const isRightLength = Math.abs(seen.duration - frames / fps) <= 1 / fps + PLAYER_TOLERANCE;
    return isRightLength ? '' : `the player sees ${seen.duration.toFixed(3)} s`;
  } catch (error) {
    return `a player would not open it: ${errorMessage(error)}`;
  }
}

/** Each frame has to come at its time, so their rate and their number are right too. */
async function decodeAll(
  video: Input,
  { width, height, fps, frames, grab }: ExpectedVideo,
  onProgress: (frames: number) => void,
): Promise<{ problem: string; grabs: Grab[] }> {
  const { VideoSampleSink } = await import('mediabunny');
  const grabs: Grab[] = [];
  const track = await video.getPrimaryVideoTrack();
  if (!track) return { problem: 'there is no video track', grabs };
  const size = [await track.getDisplayWidth(), await track.getDisplayHeight()];
  if (size[0] !== width || size[1] !== height)
    return { problem: `the picture is ${size.join('×')}, expected ${width}×${height}`, grabs };

  let frame = 0;
  try {
    for await (using picture of new VideoSampleSink(track).samples()) {
      if (Math.abs(picture.timestamp - frame / fps) > FRAME_TOLERANCE)
        return { problem: `frame ${frame} is shown at ${picture.timestamp.toFixed(3)} s`, grabs };
      if (grab.includes(frame)) grabs.push({ frame, jpeg: await toJpeg(picture) });
      if (++frame % TOLD_FRAMES === 0) onProgress(frame);
    }
  } catch (error) {
    return { problem: `the video does not decode: ${errorMessage(error)}`, grabs };
  }
  return { problem: frame === frames ? '' : `${frame} frames decoded, expected ${frames}`, grabs };
}

/** Without problems, the video is as it should be. */
export async function checkFile(
  file: Blob,
  expected: ExpectedVideo,
  onProgress: (frames: number) => void,
): Promise<{ problems: string[]; grabs: Grab[] }> {
  using video = await openMedia(({ BlobSource }) => new BlobSource(file));
  if (!(await video.canRead())) return { problems: ['it is no video file'], grabs: [] };
  const { problem, grabs } = await decodeAll(video, expected, onProgress);
  const problems = [
    (await beginsWithIndex(file)) ? '' : 'the index is not at the front of the file',
    problem,
    await soundProblem(video, expected),
    await playerProblem(file, expected),
  ];
  return { problems: problems.filter(Boolean), grabs };
}
