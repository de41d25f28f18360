// Gets a line ready to be played: which voice speaks each piece, and the pieces under way in the voice process.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { engineFor } from '../../../../shared/speech/voices.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { logger } from '../../../core/log/logger.ts';
import { kokoroLoading, loadKokoro } from '../models/kokoro-model.ts';
import { piperFilesFor, piperReady } from '../models/piper-files.ts';
import { synthesise } from '../models/voice-process.ts';
import { dominantLanguage, type LanguageRun } from '../text/language-runs.ts';
import { speechPieces } from '../text/speech-pieces.ts';
import type { PiperFiles, VoiceClip } from '../worker/protocol.ts';
import { localVoice, needsKokoro, primaryLanguage, runsOf } from './plan.ts';

const log = logger('tts');

/** How long the first sound may wait for the model: longer when it is on its way already. */
const LOADING_PATIENCE_MS = 12 * SECOND_MS;
const PATIENCE_MS = 1400;

export interface Piece {
  text: string;
  /** Without one, the Windows voice speaks the piece. */
  clip?: Promise<VoiceClip>;
  /** In the language of most of the line. What is left without these pieces is a name or two. */
  isMain?: boolean;
}

/** A voice that is missing is fetched for the next line. */
function filesNow(language: string): PiperFiles | null {
  const files = piperReady(language);
  if (files || engineFor(language) !== 'piper') return files;
  log.info(`the ${language} voice is not downloaded yet`);
  piperFilesFor(language).catch((error: unknown) =>
    log.warn(`the ${language} voice did not download: ${errorMessage(error)}`),
  );
  return null;
}

function piecesOf(
  { text, language }: LanguageRun,
  isFirst: boolean,
  { voice, speed, hasKokoro, isWanted }: Preparation & { hasKokoro: boolean },
): Piece[] {
  const spoken = localVoice(language, voice, speed, filesNow(language));
  const isHere = spoken && (spoken.engine === 'piper' || hasKokoro);
  return speechPieces(text, undefined, { isFirstAlone: isFirst })
    .filter(hasLetterOrDigit)
    .map((piece) => {
      if (!isHere) return { text: piece };
      const clip = synthesise({ ...spoken, text: piece }, isWanted);
      // It is looked at when its turn to be played comes, if it ever does.
      clip.catch(() => {});
      return { text: piece, clip };
    });
}

interface Preparation {
  voice: string;
  speed: number;
  isWanted: () => boolean;
}

export async function prepareLine(text: string, preparation: Preparation): Promise<Piece[]> {
  const runs = runsOf(text);
  const patience = kokoroLoading() ? LOADING_PATIENCE_MS : PATIENCE_MS;
  const hasKokoro = needsKokoro(runs) && (await within(patience, loadKokoro(false), false));
  const main = dominantLanguage(text, primaryLanguage());
  return runs.flatMap((run, index) =>
    piecesOf(run, index === 0, { ...preparation, hasKokoro }).map((piece) => ({
      ...piece,
      isMain: run.language === main,
    })),
  );
}
