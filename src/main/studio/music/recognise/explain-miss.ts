// The one sentence that tells why no song was named.
import { asSaid, joined, said, type Sayable } from '../../../../shared/language/said.ts';
import {
  type EarState,
  hasSignal,
  LOUDER,
  MIC_LOW,
  playsNothing,
  silenceReason,
} from '../listening/levels.ts';
import type { HeardClip, LayerAttempt } from '../match.ts';
import type { QuickOutcome } from '../shazam/quick.ts';

/** What the person can wait for or set up. Any other state of the library explains nothing. */
const NOT_READY = /download|not loaded|could not start|no music|indexed/i;

const NOT_RECOGNISED = said('Shazam did not recognise this song');
const NOT_RECOGNISED_QUIET = joined([said('Shazam did not recognise it.'), LOUDER]);

export interface MissFacts {
  tried: readonly LayerAttempt[];
  /** What the local layers worked on. */
  heard: HeardClip | null;
  hint: string;
  /** Null when Shazam was not asked directly. */
  quick: Pick<QuickOutcome, 'status' | 'quiet'> | null;
  /** Over the whole capture; null when there was none. */
  ears: { loopback: EarState; microphone: EarState } | null;
}

/** That Shazam was not asked explains nothing. */
function shazamNote(tried: readonly LayerAttempt[]): Sayable {
  const last = tried.findLast(({ source }) => source === 'shazam');
  return last && !last.skipped ? last.note : '';
}

const nothingMatches = (words: string) => said('nothing I have heard before matches "{words}"', { words });

export function explainMiss({ tried, heard, hint, quick, ears }: MissFacts): Sayable {
  if (!heard && ears && !hasSignal(ears.loopback) && !hasSignal(ears.microphone)) {
    if (!hint) return silenceReason(ears.loopback, ears.microphone);
    return playsNothing(ears.loopback)
      ? said('nothing is playing here, and nothing I have heard before matches "{words}"', { words: hint })
      : nothingMatches(hint);
  }
  const shazam = shazamNote(tried);
  if (!heard && !ears) {
    const layer = tried.find(({ source }) => source === 'lyrics' || source === 'library');
    if (shazam) return shazam;
    if (layer && NOT_READY.test(asSaid(layer.note).text)) return layer.note;
    return hint ? nothingMatches(hint) : said('I could not listen to this PC or the microphone');
  }
  const isQuiet = quick?.quiet || (heard?.source === 'microphone' && heard.level < MIC_LOW);
  if (quick && quick.status !== 'unavailable' && quick.status !== 'cancelled')
    return isQuiet ? NOT_RECOGNISED_QUIET : NOT_RECOGNISED;
  if (shazam) return shazam;
  if (isQuiet) return NOT_RECOGNISED_QUIET;
  return (
    tried.find(({ source }) => source === 'lyrics')?.note || said('I heard something but could not place it')
  );
}
