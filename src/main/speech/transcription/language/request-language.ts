// What is known of a clip's language before anything has been heard, and the model that follows from it.
import { asTrimmed } from '../../../../shared/basics/records.ts';
import {
  detectionIsAllowed,
  resolveChoice,
  transcribeLanguage,
} from '../../../../shared/language/languages.ts';
import { DEFAULT_WHISPER_MODEL } from '../../../../shared/settings/defaults.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import type { DictationClip } from '../clip.ts';
import { ARABIC_MODEL, isoLanguage } from './arabic-model.ts';

export type SpeechSettings = Pick<Settings, 'language' | 'whisperModel'>;

/** The language that the user asked for outright, or the empty text. */
export function resolveTranscribeLanguage(settings: SpeechSettings, clip?: DictationClip): string {
  if (!FLAGS.multilingual) return 'en';
  return clip?.forceLanguage?.trim() || transcribeLanguage(resolveChoice(settings.language));
}

/** What earlier pieces of the same dictation settled on, or the empty text. */
export function sessionLanguageOf(clip: DictationClip): string {
  return (clip.sessionLanguageNow?.() || clip.sessionLanguage || '').trim();
}

export function sessionPin(settings: SpeechSettings, clip: DictationClip): string {
  const language = sessionLanguageOf(clip);
  return FLAGS.multilingual && detectionIsAllowed(language, resolveChoice(settings.language)) ? language : '';
}

export function arabicInPlay(settings: SpeechSettings, clip: DictationClip): boolean {
  const known = [resolveTranscribeLanguage(settings, clip), sessionLanguageOf(clip)].map(isoLanguage);
  if (known.some((code) => code && code !== 'ar')) return false;
  return [...known, clip.sessionLanguage, clip.habitLanguage].some((code) => isoLanguage(code) === 'ar');
}

export function shortClipModel(settings: SpeechSettings): string {
  return asTrimmed(settings.whisperModel) || DEFAULT_WHISPER_MODEL;
}

export function dictationModel(settings: SpeechSettings, clip: DictationClip): string {
  return arabicInPlay(settings, clip) ? ARABIC_MODEL : shortClipModel(settings);
}
