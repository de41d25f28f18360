// What the main process asks of the page that listens for songs, and what it tells the circle. Either window is made for
// its first message, which comes before the view's code has loaded.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { SongCircle } from '../../../shared/song/listening.ts';
import { dorvane } from '../../kit/bridge.ts';
import { earlyMessages } from '../../kit/data/early-messages.ts';

export type SongRequest =
  | { kind: 'listen'; id: string; ms: number }
  | { kind: 'cancel'; id: string }
  | { kind: 'decode'; id: string; bytes: Uint8Array };

function subscribe(take: (request: SongRequest) => void): Unsubscribe {
  const { song } = dorvane;
  const subscriptions = [
    song.onListen((id, ms) => take({ kind: 'listen', id, ms })),
    song.onCancel((id) => take({ kind: 'cancel', id })),
    song.onDecode((id, bytes) => take({ kind: 'decode', id, bytes })),
  ];
  return combinedUndo(subscriptions);
}

const requests = earlyMessages(subscribe);
const circles = earlyMessages<SongCircle>((take) => dorvane.song.onCircle(take));

export const holdSongRequests = requests.hold;
export const onSongRequest = requests.follow;
export const holdSongCircles = circles.hold;
export const onSongCircle = circles.follow;
