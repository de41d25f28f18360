// Measures a recording in a hidden page: its picture, its length, and how loud it is from moment to moment.
import { asList, asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { UnreadableMedia, withReadingPage } from '../../media/recordings/reading-page.ts';
import { soundRefusal } from '../../media/recordings/transcribe-video.ts';
import { ENVELOPE_HOP_MS } from '../words/envelope.ts';

/** As much sound as is ever in memory at once. */
const PIECE_MS = MINUTE_MS;

export interface ProbedFootage {
  durationMs: number;
  width: number;
  height: number;
  /** 0 when it could not be measured. */
  fps: number;
  hasAudio: boolean;
  /** Decibels to a tenth, for each 10 ms. Empty without sound. */
  envelope: number[];
  /** How long the measuring took. */
  ms: number;
}

/** Rejects with a sentence for the user. */
export function probeFootage(file: string, signal?: AbortSignal): Promise<ProbedFootage> {
  const startedAt = performance.now();
  return withReadingPage(async (page) => {
    const address = page.grant(file);
    const video = asRecord(await page.ask('probeVideo', address));
    const [width, height] = [asNumber(video.width), asNumber(video.height)];
    if (!width || !height) throw new Error('that file has no picture this can edit');

    const envelope: number[] = [];
    let soundMs = 0;
    try {
      soundMs = asNumber(await page.ask('openSound', address));
      for (let from = 0; from < soundMs; from += PIECE_MS) {
        signal?.throwIfAborted();
        const to = Math.min(from + PIECE_MS, soundMs);
        for (const level of asList(await page.ask('measureSound', from, to, ENVELOPE_HOP_MS)))
          envelope.push(asNumber(level));
      }
    } catch (error) {
      // An edit without its sound would look finished, and be silent.
      throw error instanceof UnreadableMedia ? new Error(soundRefusal(file, error), { cause: error }) : error;
    }
    return {
      width,
      height,
      fps: asNumber(video.fps),
      durationMs: asNumber(video.durationMs) || soundMs,
      hasAudio: envelope.length > 0,
      envelope,
      ms: Math.round(performance.now() - startedAt),
    };
  });
}
