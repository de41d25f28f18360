// Runs one recognition layer, and notes how it went.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import type {
  HeardClip,
  LayerAttempt,
  LayerContext,
  LayerReadiness,
  RecognitionLayer,
  SongMatch,
} from '../match.ts';
import { libraryLayer, libraryMissNote } from '../library/library.ts';
import { lyricsHeard, lyricsLayer, lyricsMissNote } from '../lyrics/lyrics-layer.ts';

/** What can recognise a song from a recording, on this computer, in this order. */
export const LISTENING_LAYERS: readonly RecognitionLayer[] = [libraryLayer, lyricsLayer];

export function missNote(layer: RecognitionLayer, heard: HeardClip | null): Sayable {
  if (!heard) return said('nothing could be captured to listen to');
  return layer.source === 'library' ? libraryMissNote(true) : lyricsMissNote(lyricsHeard());
}

export async function readinessOf(layer: RecognitionLayer): Promise<LayerReadiness> {
  try {
    return await layer.ready();
  } catch (error) {
    return { ok: false, note: said('could not start — {fault}', { fault: errorMessage(error) }) };
  }
}

export async function attempt(
  layer: RecognitionLayer,
  context: LayerContext,
  whyMissed: () => Sayable,
  tried: LayerAttempt[],
): Promise<SongMatch | null> {
  const { source } = layer;
  const startedAt = Date.now();
  const note = (ok: boolean, text: Sayable, skipped = false) =>
    tried.push({ source, ok, note: text, ms: Date.now() - startedAt, skipped });
  const readiness = await readinessOf(layer);
  if (!readiness.ok) {
    note(false, readiness.note, true);
    return null;
  }
  try {
    const match = await layer.run(context);
    note(match !== null, match ? `matched "${match.title}"` : whyMissed());
    return match;
  } catch (error) {
    logger('song').error(`layer ${source} threw, which its contract forbids:`, error);
    note(false, said('the {source} layer failed — {fault}', { source, fault: errorMessage(error) }));
    return null;
  }
}
