// Tells what the recogniser invents over silence from what was said.
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import type { Segment } from '../../../speech/transcription/artefacts/segment-verdict.ts';

const NO_SPEECH_LIMIT = 0.6;
const MIN_LOGPROB = -1;
const FILLER_LOGPROB = -0.5;
const FILLER_NO_SPEECH = 0.25;
const STUCK_WORDS = 4;

const HALLUCINATIONS = [
  'thank you',
  'thanks for watching',
  'thank you for watching',
  'please subscribe',
  'you',
  'bye',
  'subtitles by the amara.org community',
];

function normalised(text: string, repair: boolean): string {
  const others = repair ? /[^\p{L}\p{N}\s]/gu : /[^\p{L}\p{N}\s.]/gu;
  return collapseSpaces(text.toLowerCase().replace(others, ''));
}

/** People do say "thank you", so a stock phrase goes only when the recogniser was not sure of it. */
function stockPhraseReason({ avg_logprob: logprob, no_speech_prob: noSpeech }: Segment): string | null {
  if (logprob === undefined && noSpeech === undefined) return 'stock phrase, unscored';
  if ((logprob ?? 0) <= FILLER_LOGPROB) return 'stock phrase, poorly scored';
  return (noSpeech ?? 0) >= FILLER_NO_SPEECH ? 'stock phrase over near-silence' : null;
}

/** Why a stretch is no speech, or null when it is. */
export function noiseReason(segment: Segment, repair = FLAGS.meetRepair): string | null {
  if (!segment.text.trim()) return 'empty';
  if ((segment.no_speech_prob ?? 0) > NO_SPEECH_LIMIT) return 'silence';
  if ((segment.avg_logprob ?? 0) < MIN_LOGPROB) return 'guesswork';
  const text = normalised(segment.text, repair);
  if (!text) return 'punctuation only';
  if (!repair && text === '.') return 'stock phrase';
  if (HALLUCINATIONS.some((phrase) => normalised(phrase, repair) === text)) {
    const reason = repair ? stockPhraseReason(segment) : 'stock phrase';
    if (reason) return reason;
  }
  const words = splitWords(text);
  return words.length >= STUCK_WORDS && new Set(words).size === 1 ? 'one word repeated' : null;
}

/** The stretches that were speech, and for the log how many were not and why. */
export function withoutNoise(segments: Segment[]): { kept: Segment[]; dropped: string } {
  const reasons = new Map<string, number>();
  const kept = segments.filter((segment) => {
    const reason = noiseReason(segment);
    if (reason) reasons.set(reason, (reasons.get(reason) ?? 0) + 1);
    return !reason;
  });
  const counts = [...reasons].map(([reason, count]) => `${count} ${reason}`).join(', ');
  return { kept, dropped: counts };
}
