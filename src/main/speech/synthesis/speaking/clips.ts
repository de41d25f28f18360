// Clips for whoever plays them: a sentence of the reader, a voice note, a preview.
import { errorMessage, type OkResult } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import {
  DEFAULT_LANGUAGE,
  DEFAULT_VOICE,
  engineFor,
  espeakFor,
  voicesFor,
} from '../../../../shared/speech/voices.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { logger } from '../../../core/log/logger.ts';
import { loadKokoro, voiceFailure } from '../models/kokoro-model.ts';
import { piperFilesComplete } from '../models/piper-files.ts';
import { synthesise } from '../models/voice-process.ts';
import { dominantLanguage } from '../text/language-runs.ts';
import { speechPieces } from '../text/speech-pieces.ts';
import type { VoiceClip } from '../worker/protocol.ts';
import { localVoice, needsKokoro, primaryLanguage, runsOf } from './plan.ts';
import { voicePlayer } from './player.ts';
import { speakable } from './speakable.ts';

const log = logger('tts');

const PREVIEW = "Hi — this is how I'll sound when I tell you what I've done.";

/**
 * The text as it stands, in the voice of the language that most of it is in. Waits for a voice that must be fetched.
 * Rejects with a `SaidError` when there is no voice for it.
 */
export async function readerClip(
  text: string,
  voice: string,
  speed: number,
  isWanted?: () => boolean,
): Promise<VoiceClip> {
  const language = dominantLanguage(text, primaryLanguage());
  if (!espeakFor(language)) {
    const { label } = voicesFor(language) ?? {};
    throw new SaidError(
      label
        ? said('Reading {language} aloud is not supported yet.', { language: said(label) })
        : said('Reading this language aloud is not supported yet.'),
    );
  }
  if (engineFor(language) === 'kokoro' && !(await loadKokoro(true))) throw new SaidError(voiceFailure());
  const spoken = localVoice(language, voice, speed, await piperFilesComplete(language));
  if (!spoken) throw new SaidError(said('There is no local voice for this language yet.'));
  return synthesise({ ...spoken, text }, isWanted);
}

/** In order. What has no local voice is left out, and everything where that is the text's own language. */
export async function voiceNoteClips(text: string, voice = DEFAULT_VOICE, speed = 1): Promise<VoiceClip[]> {
  const words = speakable(text);
  const runs = runsOf(words);
  const main = dominantLanguage(words, primaryLanguage());
  const hasKokoro = needsKokoro(runs) && (await loadKokoro(true));
  const clips: VoiceClip[] = [];
  for (const run of runs) {
    const files = await piperFilesComplete(run.language).catch(() => null);
    const spoken = localVoice(run.language, voice, speed, files);
    if (!spoken || (spoken.engine === 'kokoro' && !hasKokoro)) {
      if (run.language === main) return [];
      continue;
    }
    for (const piece of speechPieces(run.text).filter(hasLetterOrDigit))
      clips.push(await synthesise({ ...spoken, text: piece }));
  }
  return clips;
}

/** Plays a sentence in a Kokoro voice, whatever else is being said. */
export async function previewVoice(voice: string): Promise<OkResult<Sayable>> {
  if (!(await loadKokoro(true))) return { ok: false, message: voiceFailure() };
  if (!voicePlayer.current) {
    log.warn('no audio sink is registered, so there is nowhere to play the preview');
    const message = said('The voice loaded, but there is no window to play it in. Restart Dorvane.');
    return { ok: false, message };
  }
  try {
    const clip = await synthesise({
      text: PREVIEW,
      engine: 'kokoro',
      voice,
      speed: 1,
      language: DEFAULT_LANGUAGE,
    });
    voicePlayer.current?.play(clip.wav);
    return { ok: true, message: '' };
  } catch (error) {
    log.warn(`the preview could not be made: ${errorMessage(error)}`);
    return { ok: false, message: said('Could not play that voice. Try again in a moment.') };
  }
}
