// Opens a recording: by its own frames where the container and the codec allow it, else by seeking a player.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { withTimeout } from '../../../shared/basics/time.ts';
import { fetchMoov } from '../mp4/read-box.ts';
import type { FootageDecoder } from './decoder.ts';
import { decodeLimits, FrameDecoder } from './frame-decoder.ts';
import { rangedReader, remoteFileSize } from './ranged-file.ts';
import { openSeekDecoder } from './seek-decoder.ts';
import { type Rotation, videoTrackOf, type VideoTrackRecord } from './video-track.ts';

const SUPPORT_LIMIT_MS = 8000;

/** Containers whose index is read here. A file without an ending may be one. */
const INDEXED = ['', 'mp4', 'm4v', 'mov', '3gp', 'qt'];

export interface OpenOptions {
  /** The file's name, which the address does not tell. */
  pathHint?: string;
  fps?: number;
  preferSoftware?: boolean;
  /** How far its pictures are turned besides, in degrees clockwise. */
  turn?: Rotation;
}

const ROTATIONS = [0, 90, 180, 270] as const;

async function supportedConfig(
  { codec, width, height, description }: VideoTrackRecord,
  preferSoftware: boolean,
): Promise<VideoDecoderConfig | undefined> {
  const config: VideoDecoderConfig = {
    codec,
    codedWidth: width,
    codedHeight: height,
    ...(description && { description }),
    optimizeForLatency: false,
  };
  const inSoftware: VideoDecoderConfig = { ...config, hardwareAcceleration: 'prefer-software' };
  for (const wanted of preferSoftware ? [inSoftware, config] : [config]) {
    const asked = VideoDecoder.isConfigSupported(wanted);
    const answer = await withTimeout(asked, SUPPORT_LIMIT_MS, 'the decoder did not answer').catch(
      (error: unknown) => console.warn(`[decoder] ${wanted.codec}: ${errorMessage(error)}`),
    );
    if (answer?.supported) return wanted;
  }
  return undefined;
}

async function openFrameDecoder(url: string, preferSoftware: boolean): Promise<FootageDecoder | undefined> {
  const read = rangedReader(url, decodeLimits.readMs);
  const index = await fetchMoov(read, await remoteFileSize(url));
  const track = index && videoTrackOf(index);
  const config = track ? await supportedConfig(track, preferSoftware) : undefined;
  return track && config ? new FrameDecoder(track, read, config) : undefined;
}

export async function openDecoder(url: string, options: OpenOptions): Promise<FootageDecoder> {
  const decoder = await openAsRecorded(url, options);
  const { turn = 0 } = options;
  decoder.rotation = ROTATIONS[((decoder.rotation + turn) / 90) % ROTATIONS.length] ?? 0;
  return decoder;
}

async function openAsRecorded(
  url: string,
  { pathHint = '', fps, preferSoftware = false }: OpenOptions,
): Promise<FootageDecoder> {
  const ending = pathHint.includes('.') ? pathHint.slice(pathHint.lastIndexOf('.') + 1).toLowerCase() : '';
  if (INDEXED.includes(ending) && 'VideoDecoder' in globalThis) {
    try {
      const exact = await openFrameDecoder(url, preferSoftware);
      if (exact) return exact;
    } catch (error) {
      console.warn(`[decoder] WebCodecs path unavailable, seeking instead: ${errorMessage(error)}`);
    }
  }
  return openSeekDecoder(url, fps);
}
