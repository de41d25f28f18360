// The text that will be typed: a translation, the words verbatim, or the words cleaned up.
import { said } from '../../../../shared/language/said.ts';
import { translateWithGroq } from '../../../speech/cleanup/calls/translate.ts';
import {
  detectTranslation,
  translationPrompt,
  type TranslationRequest,
} from '../../../speech/cleanup/translation-request.ts';
import { modelFailure } from '../../../core/account/local-api/process.ts';
import { logger } from '../../../core/log/logger.ts';
import { cleanUpAtRelease } from '../../cleanup/at-release.ts';
import { mark } from '../../timing/records.ts';
import type { Release } from '../release.ts';

const log = logger('translate');

function requestedTranslation({ intent, settings: { language } }: Release): TranslationRequest | null {
  if (intent.verbatim || !language.translateMode) return null;
  return detectTranslation(intent.text, language.target || 'en');
}

async function translate(release: Release, request: TranslationRequest): Promise<void> {
  log.info(`to ${request.target}: ${request.body.length} chars`);
  const original = release.withSpokenFormatting(request.body);
  const prompt = translationPrompt(request, release.style.instruction);
  const translation = await translateWithGroq(prompt, original, release.signal);
  release.signal.throwIfAborted();
  release.translated = true;
  release.finalText = translation || original;
  if (translation) return release.send('transcript:partial', translation);
  log.warn('failed — delivering the original text');
  release.showNotice(modelFailure(said('Could not translate to {language}.', { language: request.target })));
}

export async function makeFinalText(release: Release): Promise<void> {
  const translation = requestedTranslation(release);
  if (translation) {
    await translate(release, translation);
  } else if (release.intent.verbatim) {
    release.finalText = release.intent.text;
    release.send('transcript:partial', release.finalText);
  } else {
    await cleanUpAtRelease(release);
  }
  mark(release.id, 'cleanup');
}
