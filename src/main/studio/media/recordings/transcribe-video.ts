// What is said in a video or a sound file on this computer.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { groqTranscription } from '../../../core/routes/model-routes.ts';
import { knownSpeech } from '../../video-render/known-speech.ts';
import { type HeardPiece, hearPiece } from '../hearing/hear-piece.ts';
import { joinMissing, type MissingStretch, missingText } from '../hearing/missing.ts';
import { stamp } from '../transcript/clock.ts';
import { AudioSource } from './audio-source.ts';
import { UnreadableMedia } from './reading-page.ts';
import { type Chunk, formatTranscript, planChunks } from './chunks.ts';

const MAX_VIDEO_MS = 90 * MINUTE_MS;
const AT_ONCE = 4;

export interface MediaTranscript {
  /** Absolute. */
  path: string;
  durationMs: number;
  /** In the order of the file, on its own clock. */
  segments: Pick<MeetSegment, 'start' | 'end' | 'text'>[];
  /** A line for each segment, with its time. */
  text: string;
  /** Where speech-to-text failed, so that words may be lacking. */
  missing: MissingStretch[];
}

/** Why a file whose sound cannot be opened is refused, in words for the user. */
export function soundRefusal(file: string, error: unknown): string {
  const message = errorMessage(error);
  if (!(error instanceof UnreadableMedia)) return message;
  const kind = path.extname(file).slice(1).toUpperCase();
  if (/unsupported|unrecognizable|unknown format/i.test(message))
    return `the sound of this ${kind} file is in a format that Dorvane cannot read. Saved again as MP4 or MP3, it can be heard`;
  return `this ${kind} file is damaged or incomplete, so its sound cannot be read (${message.replace(/\.$/, '')})`;
}

async function openSound(source: AudioSource, file: string): Promise<number> {
  const durationMs = await source.open(file).catch((error: unknown) => {
    throw new Error(soundRefusal(file, error), { cause: error });
  });
  if (durationMs === 0) throw new Error('that file has no audio track to transcribe');
  if (durationMs > MAX_VIDEO_MS)
    throw new Error(`that file is ${stamp(durationMs)} long — longer than the 1:30:00 this can hold at once`);
  return durationMs;
}

/** A piece that the file does not give up counts as one that speech-to-text failed on. */
async function hearChunk(
  source: AudioSource,
  { startMs, endMs }: Chunk,
  signal: AbortSignal,
): Promise<HeardPiece> {
  try {
    return await hearPiece(
      await source.wav(startMs, endMs),
      'audio/wav',
      { from: startMs, to: endMs },
      signal,
    );
  } catch (error) {
    if (error instanceof UnreadableMedia) return { segments: [], failure: error.message.replace(/\.$/, '') };
    throw error;
  }
}

/** Four pieces at a time. Throws when the service refuses the sign-in, and when the page is lost. */
async function hearAll(source: AudioSource, chunks: readonly Chunk[], signal?: AbortSignal) {
  const heard: MeetSegment[][] = [];
  const missing: MissingStretch[] = [];
  const waiting = chunks.values();
  const failed = new AbortController();
  const stop = eitherSignal(failed.signal, signal);

  async function work(): Promise<void> {
    for (const chunk of waiting) {
      if (stop.aborted) return;
      const { segments, failure } = await hearChunk(source, chunk, stop);
      heard[chunk.index] = segments;
      if (failure) missing.push({ from: chunk.startMs, to: chunk.endMs, reason: failure });
    }
  }
  try {
    await Promise.all(Array.from({ length: Math.min(AT_ONCE, chunks.length) }, work));
  } catch (error) {
    failed.abort();
    throw error;
  }
  return { segments: heard.flat(), missing: joinMissing(missing) };
}

/** Rejects with a sentence for the user. When cancelled it gives what had come by then. */
export async function transcribeVideo(file: string, signal?: AbortSignal): Promise<MediaTranscript> {
  const full = path.resolve(file);
  if (!existsSync(full)) throw new Error(`there is no file at ${full}`);
  const known = knownSpeech(full);
  if (!known && !groqTranscription().key) throw new Error('transcribing needs you signed in to Dorvane');

  const source = new AudioSource();
  try {
    const durationMs = await openSound(source, full);
    const { segments, missing } = known
      ? { segments: known, missing: [] }
      : await hearAll(source, planChunks(durationMs), signal);
    if (segments.length === 0 && missing.length > 0) throw new Error(missingText(missing));
    return { path: full, durationMs, segments, text: formatTranscript(segments), missing };
  } finally {
    await source.close();
  }
}
