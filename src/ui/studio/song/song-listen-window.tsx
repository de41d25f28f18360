// The hidden page that listens for a song, to the computer and to the room at once, and decodes sound files.
import { useEffect } from 'react';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { dorvane } from '../../kit/bridge.ts';
import { captureSystemAudio } from '../../kit/sound/system-sound.ts';
import { openRawMicrophone } from '../../kit/sound/microphone.ts';
import { captureToChunks, decodeToMono, type RunningCapture } from './song-capture.ts';
import { onSongRequest, type SongRequest } from './song-messages.ts';

function serveSongRequests(): () => void {
  const { song } = dorvane;
  const running = new Map<string, RunningCapture>();

  async function listen(id: string, ms: number): Promise<void> {
    const capture = { ms, cancelled: false };
    running.set(id, capture);
    const [loopback, microphone] = await Promise.all([
      captureToChunks(captureSystemAudio, capture, (chunk) => song.chunk(id, 'loopback', chunk)),
      captureToChunks(openRawMicrophone, capture, (chunk) => song.chunk(id, 'microphone', chunk)),
    ]);
    running.delete(id);
    if (!capture.cancelled) song.heard(id, { loopback, microphone, ms });
  }

  function serve(request: SongRequest): void {
    const { id } = request;
    const capture = running.get(id);
    switch (request.kind) {
      case 'listen':
        listen(id, request.ms).catch((error: unknown) => song.failed(id, errorMessage(error)));
        break;
      case 'cancel':
        if (capture) capture.cancelled = true;
        break;
      case 'decode':
        decodeToMono(request.bytes).then(
          (samples) => song.decoded(id, samples),
          (error: unknown) => song.decoded(id, null, errorMessage(error)),
        );
    }
  }

  return onSongRequest(serve);
}

export function SongListenWindow() {
  useEffect(() => serveSongRequests(), []);
  return null;
}
