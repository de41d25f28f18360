// Asks Windows what really comes out of the speakers.
import { sleep } from '../../../../shared/basics/time.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { mediaStatus, type MediaSession } from '../../../abilities/desktop/system/media-session.ts';
import { sameTrack } from './track-title.ts';

const CONFIRM_MS = 6000;
const CONFIRM_POLL_MS = 600;

export async function playingNow(): Promise<MediaSession | null> {
  const status = await mediaStatus().catch(() => null);
  return status?.status === 'playing' ? status : null;
}

/** Looks every so often, until something is found, the time is over or the signal fires. */
export async function lookFor<Found>(
  ms: number,
  everyMs: number,
  look: () => Promise<Found | null>,
  signal?: AbortSignal,
): Promise<Found | null> {
  const deadline = Date.now() + ms;
  while (!signal?.aborted) {
    const found = await look();
    if (found || Date.now() + everyMs > deadline) return found;
    await sleep(everyMs, signal).catch(() => {});
  }
  return null;
}

export interface Confirmation {
  started: boolean;
  /** The title of another track that plays. */
  instead?: string;
}

export async function confirmPlaying(
  query: string,
  ms = CONFIRM_MS,
  signal?: AbortSignal,
): Promise<Confirmation> {
  let instead: string | undefined;
  const playing = await lookFor(
    ms,
    CONFIRM_POLL_MS,
    async () => {
      const { title, artist = '' } = (await playingNow()) ?? {};
      if (!title) return null;
      const isTheirs = artist !== '' && lettersAndDigits(artist) === lettersAndDigits(query);
      if (isTheirs || sameTrack(title, query)) return title;
      instead = title;
      return null;
    },
    signal,
  );
  return playing ? { started: true } : { started: false, instead };
}
