// Asks Shazam's tag service about a stretch of sound, through its signature.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { SONG_SAMPLE_RATE } from '../../../../shared/song/listening.ts';
import type { SongMatch } from '../match.ts';
import { type ShazamSigner } from './signer.ts';
import {
  shazamTagBody,
  SHAZAM_TAG_HEADERS,
  shazamTagUrl,
  songFromTagResponse,
  type SongSignature,
  type TaggedSong,
} from './tag-request.ts';

export const DIRECT_TIMEOUT_MS = 3500;
const CONFIDENCE = 0.95;
const SIGNATURE_URI = 'data:audio/vnd.shazam.sig;base64,';

/** "no-match" is Shazam's answer. "unavailable" means that this way of asking does not work now. */
export interface DirectOutcome {
  status: 'matched' | 'no-match' | 'unavailable' | 'cancelled';
  note: Sayable;
  ms: number;
  match?: SongMatch;
}

type Answer = Omit<DirectOutcome, 'ms'>;

interface DirectOptions {
  signal: AbortSignal;
  timeoutMs: number;
  signer: ShazamSigner;
}

const CANCELLED: Answer = { status: 'cancelled', note: 'cancelled' };
const unavailable = (note: Sayable): Answer => ({ status: 'unavailable', note });

/** `"Title" by Artist`, as the notes name a song. */
export function quotedSong({ title, artist }: Pick<TaggedSong, 'title' | 'artist'>): string {
  return `"${title}"${artist ? ` by ${artist}` : ''}`;
}

function readAnswer(answer: unknown, seconds: string): Answer {
  if (!isRecord(answer) || !Array.isArray(answer.matches))
    return unavailable(said("Shazam's answer had an unexpected shape"));
  const song = songFromTagResponse(answer);
  if (!song) return { status: 'no-match', note: `Shazam did not recognise ${seconds}s of audio` };
  return {
    status: 'matched',
    note: `Shazam: ${quotedSong(song)} from ${seconds}s`,
    match: { ...song, source: 'shazam', confidence: CONFIDENCE, app: 'Shazam' },
  };
}

async function askTagService(signature: SongSignature, options: DirectOptions): Promise<Answer> {
  const { signal, timeoutMs } = options;
  const limit = AbortSignal.timeout(Math.max(1, timeoutMs));
  try {
    const response = await fetch(shazamTagUrl(), {
      method: 'POST',
      headers: SHAZAM_TAG_HEADERS,
      body: JSON.stringify(shazamTagBody(signature)),
      signal: AbortSignal.any([limit, signal]),
    });
    if (!response.ok) return unavailable(said('Shazam answered {status}', { status: response.status }));
    const text = await response.text();
    let answer: unknown;
    try {
      answer = JSON.parse(text);
    } catch {
      return unavailable(said("Shazam's answer was not readable"));
    }
    return readAnswer(answer, (signature.samplems / SECOND_MS).toFixed(1));
  } catch (error) {
    if (signal.aborted) return CANCELLED;
    if (limit.aborted)
      return unavailable(said('Shazam did not answer within {time}', { time: `${timeoutMs}ms` }));
    return unavailable(said('Shazam could not be reached — {fault}', { fault: errorMessage(error) }));
  }
}

async function recognise(samples: Float32Array, options: DirectOptions): Promise<Answer> {
  let signature: SongSignature;
  try {
    signature = await options.signer.sign(samples, SONG_SAMPLE_RATE);
  } catch (error) {
    return unavailable(said('the signature could not be made — {fault}', { fault: errorMessage(error) }));
  }
  if (!signature.uri.startsWith(SIGNATURE_URI)) return unavailable(said('the signer produced no signature'));
  return askTagService(signature, options);
}

/** Never rejects. */
export async function recogniseDirect(samples: Float32Array, options: DirectOptions): Promise<DirectOutcome> {
  if (options.signal.aborted) return { ...CANCELLED, ms: 0 };
  const startedAt = Date.now();
  const answer = await recognise(samples, options);
  return { ...answer, ms: Date.now() - startedAt };
}
