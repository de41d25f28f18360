// The hidden page that listens for a song, to the computer and to the room at once, and decodes sound files.
import { useEffect } from 'react';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { dorvane } from '../../kit/bridge.ts';
import { captureSystemAudio } from '../../kit/sound/system-sound.ts';
import { openRawMicrophone } from '../../kit/sound/microphone.ts';
import { captureToChunks, decodeToMono, type SongRequest } from './song-capture.ts';

function serveSongRequests(): () => void {
  const { song } = dorvane;
  const running = new Map<string, SongRequest & { finish(): void }>();

  async function listen(id: string, ms: number): Promise<void> {
    const { promise: finished, resolve: finish } = Promise.withResolvers<void>();
    const request = { ms, cancelled: false, finished, finish };
    running.set(id, request);
    const [loopback, microphone] = await Promise.all([
      captureToChunks(captureSystemAudio, request, (chunk) => song.chunk(id, 'loopback', chunk)),
      captureToChunks(openRawMicrophone, request, (chunk) => song.chunk(id, 'microphone', chunk)),
    ]);
    running.delete(id);
    if (!request.cancelled) song.heard(id, { loopback, microphone, ms });
  }

  const subscriptions = [
    song.onListen((id, ms) => {
      listen(id, ms).catch((error: unknown) => song.failed(id, errorMessage(error)));
    }),
    song.onFinish((id) => running.get(id)?.finish()),
    song.onCancel((id) => {
      const request = running.get(id);
      if (request) request.cancelled = true;
    }),
    song.onDecode((id, bytes) => {
      decodeToMono(bytes).then(
        (samples) => song.decoded(id, samples),
        (error: unknown) => song.decoded(id, null, errorMessage(error)),
      );
    }),
  ];
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe();
  };
}

export function SongListenWindow() {
  useEffect(() => serveSongRequests(), []);
  return null;
}
