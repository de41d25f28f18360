// A small clip costs little to send twice, so a request that stays silent is doubled rather than waited out.
import { logger } from '../../../core/log/logger.ts';
import type { DictationClip, TranscribeOptions } from '../clip.ts';
import type { SpeechSettings } from '../language/request-language.ts';
import { hedged } from '../races.ts';
import { transcribeWithGroq } from './client.ts';

const log = logger('route');

const HEDGE_MAX_BYTES = 96 * 1024;
const SHORT_CLIP_HEDGE_BYTES = 16 * 1024;
const SHORT_CLIP_HEDGE_MS = 900;
const HEDGE_AFTER_MS = 1500;

function hedgeDelayFor(bytes: number): number {
  return bytes > 0 && bytes <= SHORT_CLIP_HEDGE_BYTES ? SHORT_CLIP_HEDGE_MS : HEDGE_AFTER_MS;
}

/** The clip's `onLanguage` is not called: only the winner's language counts, and that is in the answer. */
export function transcribeOnCloud(
  settings: SpeechSettings,
  clip: DictationClip,
  signal: AbortSignal,
  options?: TranscribeOptions,
): Promise<{ text: string; language: string }> {
  async function request(own: AbortSignal) {
    let language = '';
    const onLanguage = (code: string) => void (language = code);
    const text = await transcribeWithGroq(settings, { ...clip, onLanguage }, own, options);
    return { text, language };
  }

  const bytes = clip.audioBuffer.byteLength;
  const afterMs = hedgeDelayFor(bytes);
  return hedged(request, {
    signal,
    enabled: bytes > 0 && bytes <= HEDGE_MAX_BYTES,
    afterMs,
    onHedge: () => log.info(`no answer in ${afterMs}ms — sending the clip again alongside the first`),
    onHedgeWon: () => log.info('the second request answered first'),
  });
}
