// Turns the recogniser's reading into a transcript, by throwing away what it invented.
import { shortClipVerdict, snapShortClip } from '../../../../shared/transcription/short-clips.ts';
import { logger } from '../../../core/log/logger.ts';
import { looksLikeWrongScript, scriptsForDetected } from '../allowed-scripts.ts';
import {
  describeDropped,
  describeSegments,
  keepConfidentSpeech,
  REPORT_LINE_BREAK,
} from '../artefacts/confidence.ts';
import { stripHallucinations } from '../artefacts/hallucinations.ts';
import type { DictationClip } from '../clip.ts';
import { stripPrimerEcho } from '../prompt/echo.ts';
import type { Reading, SpeechRequest } from './request.ts';

const log = logger('transcribe');

function confidentText(
  { text, language, segments }: Reading,
  { model, language: pin }: SpeechRequest,
): string {
  const kept = keepConfidentSpeech(segments);
  if (segments.length > 0) {
    const heard = `${language && ` heard as ${language}`} (${pin ? `pinned ${pin}` : 'detected'})`;
    log.info(
      `${segments.length} segment(s) from ${model}${heard}:${REPORT_LINE_BREAK}${describeSegments(segments)}`,
    );
  }
  if (kept.dropped.length > 0) {
    log.warn(
      `dropped ${kept.dropped.length} low-confidence segment(s) from ${model}: ${describeDropped(kept.dropped)}`,
    );
  }
  return (kept.text || text).trim();
}

function withoutPrimer(heard: string): string {
  const { text, removed } = stripPrimerEcho(heard);
  if (removed) log.warn(`the Arabic primer came back in the transcript — cut ${removed.length} chars`);
  return text;
}

function withoutArtefacts(heard: string, model: string): string {
  const { text, removed } = stripHallucinations(heard);
  if (removed.length === 0) return heard;
  log.warn(`removed ${removed.length} silence artefact(s) from ${model}`);
  return text;
}

function fittedToClip(
  text: string,
  { durationMs, heardSpeech = true }: DictationClip,
  model: string,
): string {
  const { drop, reason } = shortClipVerdict(text, durationMs, heardSpeech);
  if (drop) {
    log.warn(`dropping what came back from ${model}: ${reason}`);
    return '';
  }
  const snap = snapShortClip(text, durationMs);
  if (snap.snapped)
    log.info(
      `a ${Math.round(durationMs)}ms clip of ${text.length} chars was read as one of the short answers`,
    );
  return snap.text;
}

/** `primed`: the reading may come from a request that carried the Arabic primer. */
export function filterReading(
  reading: Reading,
  clip: DictationClip,
  request: SpeechRequest,
  primed: boolean,
): string {
  const { model, language: pin } = request;
  const confident = confidentText(reading, request);
  const text = primed ? withoutPrimer(confident) : confident;
  if (looksLikeWrongScript(text, scriptsForDetected(pin || reading.language))) {
    log.warn(`discarded a non-English hallucination from ${model}: ${text.length} chars`);
    return '';
  }
  return fittedToClip(withoutArtefacts(text, model), clip, model);
}
