// Recording and decoding sound as plain samples, for recognising a song.
import { rmsOf } from '../../../shared/audio/levels.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { concatFloat32 } from '../../../shared/basics/typed-arrays.ts';
import { SONG_SAMPLE_RATE, type SongCapture } from '../../../shared/song/listening.ts';
import { listeningContext } from '../../kit/sound/listening-context.ts';
import { stopTracks } from '../../kit/sound/microphone.ts';
import { decodeMono } from '../../kit/sound/mono.ts';
import { tapSamples } from '../../kit/sound/pcm-tap.ts';

const CHUNK_SAMPLES = SONG_SAMPLE_RATE / 4;

function stateOf({ readyState, muted }: MediaStreamTrack): SongCapture['track'] {
  return readyState === 'live' && muted ? 'muted' : readyState;
}

export interface RunningCapture {
  ms: number;
  cancelled: boolean;
}

const failed = (error: string): SongCapture => ({ pcm: new Float32Array(), level: 0, error });

export async function captureToChunks(
  openSource: () => Promise<MediaStream>,
  capture: RunningCapture,
  onChunk: (chunk: Float32Array) => void,
): Promise<SongCapture> {
  let stream: MediaStream | undefined;
  let context: AudioContext | undefined;
  try {
    stream = await openSource();
    if (capture.cancelled) return failed('cancelled');
    const [track] = stream.getAudioTracks();
    if (!track) return failed('no audio track');

    const chunks: Float32Array[] = [];
    context = listeningContext({ sampleRate: SONG_SAMPLE_RATE });
    await tapSamples(context, stream, CHUNK_SAMPLES, (chunk) => {
      chunks.push(chunk);
      onChunk(chunk);
    });
    if (capture.cancelled) return failed('cancelled');
    await sleep(capture.ms);
    const pcm = concatFloat32(chunks);
    return { pcm, level: pcm.length > 0 ? rmsOf(pcm) : 0, track: stateOf(track) };
  } catch (error) {
    return failed(errorMessage(error));
  } finally {
    stopTracks(stream);
    context?.close().catch(() => undefined);
  }
}

export function decodeToMono(bytes: Uint8Array): Promise<Float32Array> {
  return decodeMono(new OfflineAudioContext(1, 1, SONG_SAMPLE_RATE), bytes);
}
