// Turns one recording into transcribed stretches on the meeting's clock.
import { randomUUID } from 'node:crypto';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { MeetChannel, MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { askInTurn, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { groqTranscription, SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { isKeyRefusal, refusalOutcome, refusedCredentials } from '../../../core/routes/retry-rules.ts';
import type { Segment } from '../../../speech/transcription/artefacts/segment-verdict.ts';
import { type Reading, readingOf, sendClip } from '../../../speech/transcription/cloud/request.ts';
import {
  ClipRefused,
  ClipUnanswered,
  describeTranscribeFailure,
  speechProblem,
} from '../../../speech/transcription/failure.ts';
import { somebodySpeaks } from '../../../speech/transcription/voice/somebody-speaks.ts';
import { withoutNoise } from './noise.ts';

const log = logger('meet');

/** An answer may take as long as the piece itself, and no piece less than this. */
const SHORTEST_WAIT_MS = 20 * SECOND_MS;
const MIN_SEGMENT_MS = 200;
/** Of a reading that does not say when it ends. */
const UNTIMED_MS = 2000;
const LOGGED_BODY_CHARS = 200;

/** The route has no key, or refused it. */
export class MeetAuthError extends SaidError {
  override readonly name = 'MeetAuthError';
}

export interface MeetChunk {
  /** A complete recording. */
  audio: Uint8Array;
  /** "audio/webm" is assumed when empty. */
  mimeType: string;
  /** Where the recording begins on the meeting's clock. */
  offsetMs: number;
  durationMs: number;
  channel: MeetChannel;
  /** Without one, the setting for meetings holds. */
  language?: string | null;
  /** Told the language that was heard, as the service names it. */
  onLanguage?: (language: string) => void;
  /** Told why there is no transcript. An empty answer alone means silence. */
  onFailure?: (failure: ChunkFailure) => void;
}

export interface ChunkFailure {
  /** A sentence for whoever is in the meeting. */
  message: Sayable;
  /** A clause without a full stop, for a sentence of the caller's own. */
  reason: Sayable;
  /** The same sound may be read later. */
  retryable: boolean;
}

/** The language to ask for; empty lets the service find out. */
function meetingLanguage({ meet }: Pick<Settings, 'meet'>, language?: string | null): string {
  const chosen = language || meet.language || 'auto';
  return chosen === 'auto' ? '' : chosen;
}

function segmentsOf({ text, segments }: Reading): Segment[] {
  if (segments.length > 0) return segments;
  return text ? [{ text, start: 0 }] : [];
}

function placed({ text, start = 0, end }: Segment, { offsetMs, channel }: MeetChunk): MeetSegment {
  const startMs = offsetMs + Math.round(start * SECOND_MS);
  const endMs = end === undefined ? startMs + UNTIMED_MS : offsetMs + Math.round(end * SECOND_MS);
  return {
    id: randomUUID(),
    start: startMs,
    end: Math.max(endMs, startMs + MIN_SEGMENT_MS),
    channel,
    personId: null,
    speaker: channel === 'mic' ? 'You' : '',
    speakerConfidence: 0,
    text: text.trim(),
  };
}

function readChunk(reading: Reading, chunk: MeetChunk): MeetSegment[] {
  if (reading.language) chunk.onLanguage?.(reading.language);
  const heard = segmentsOf(reading);
  const { kept, dropped } = withoutNoise(heard);
  if (dropped) log.info(`kept ${kept.length} of ${heard.length} segments (dropped ${dropped})`);
  return kept.map((segment) => placed(segment, chunk));
}

interface Call {
  chunk: MeetChunk;
  language: string;
  signal: AbortSignal | undefined;
  failure?: ChunkFailure;
  /** An answer had no words, although somebody seems to speak. */
  wasEmpty?: boolean;
}

async function refusal(response: Response, call: Call): Promise<Outcome<never>> {
  const { status } = response;
  if (isKeyRefusal(status)) throw new MeetAuthError(refusedCredentials(status).said);
  const body = await response.text().catch(() => '');
  call.failure = missingWords(new ClipRefused(status, body));
  const outcome = refusalOutcome(response);
  if (outcome.kind !== 'failed')
    log.warn(`chunk rejected (${status}: ${cutText(body, LOGGED_BODY_CHARS)}) — dropping it`);
  return outcome;
}

function missingWords(error: unknown): ChunkFailure {
  const { reason, retryable } = describeTranscribeFailure(error);
  const missing = said('Some words of this meeting are missing: {reason}.', { reason });
  return { message: speechProblem(error) || missing, reason, retryable };
}

async function tryOnce(call: Call, model: string): Promise<Outcome<MeetSegment[]>> {
  const { chunk, language, signal } = call;
  const { audio, mimeType, durationMs } = chunk;
  const patience = AbortSignal.timeout(Math.max(durationMs, SHORTEST_WAIT_MS));
  try {
    const upload = { audioBuffer: audio, mimeType, name: 'chunk' };
    const response = await sendClip(upload, { model, language, prompt: '' }, eitherSignal(patience, signal));
    if (!response.ok) return await refusal(response, call);
    const reading = await readingOf(response);
    // Whoever only laughs has a voice too, so a second empty answer is believed.
    if (!reading.text && !call.wasEmpty && (await somebodySpeaks({ audioBuffer: audio }))) {
      call.wasEmpty = true;
      throw new Error('no words came back for a piece in which somebody speaks');
    }
    return { kind: 'answer', answer: signal?.aborted ? [] : readChunk(reading, chunk) };
  } catch (error) {
    if (error instanceof MeetAuthError) throw error;
    if (!signal?.aborted) log.warn('a chunk got no answer:', error);
    call.failure = missingWords(patience.aborted ? new ClipUnanswered() : error);
    // After so long a silence it is tried again once another piece goes through.
    return { kind: patience.aborted ? 'next model' : 'failed' };
  }
}

/** Empty for silence, after a failure and when cancelled. Throws nothing but a `MeetAuthError`. */
export async function transcribeChunk(
  settings: Pick<Settings, 'meet'>,
  chunk: MeetChunk,
  model: string,
  signal?: AbortSignal,
): Promise<MeetSegment[]> {
  if (!groqTranscription().key) throw new MeetAuthError(SIGN_IN_FIRST);
  if (chunk.audio.byteLength === 0) return [];
  const call: Call = { chunk, language: meetingLanguage(settings, chunk.language), signal };
  const candidates = [{ via: 'asr', model } as const];
  try {
    const segments = await askInTurn(candidates, ASK.meetingPiece, signal, () => tryOnce(call, model));
    if (segments) return segments;
    if (call.failure) chunk.onFailure?.(call.failure);
  } catch (error) {
    if (!signal?.aborted) throw error;
  }
  return [];
}
