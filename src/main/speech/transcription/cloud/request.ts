// One request to the speech-to-text route, and the reading of its answer.
import { asList, asRecord, asString, isFiniteNumber, parseJson } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { normaliseDetectedLanguage } from '../../../../shared/language/languages.ts';
import { asrMeterHeaders, dictationMeterHeaders } from '../../../core/routes/meter-headers.ts';
import { groqTranscription } from '../../../core/routes/model-routes.ts';
import type { Segment } from '../artefacts/segment-verdict.ts';
import type { DictationClip, QuietEnds } from '../clip.ts';
import { ClipRefused } from '../failure.ts';

/** Providers go by the file name, not by the declared type. */
const EXTENSIONS: readonly [RegExp, string][] = [
  [/wav/i, 'wav'],
  [/mp4|m4a|aac/i, 'm4a'],
  [/mp3/i, 'mp3'],
  [/ogg/i, 'ogg'],
  [/flac/i, 'flac'],
];

/** As if the service had failed. */
const NO_TRANSCRIPT = 502;

export interface SpeechRequest {
  model: string;
  /** Empty lets the recogniser detect it. */
  language: string;
  prompt: string;
}

/** A recording as it is uploaded. */
interface Upload extends Pick<DictationClip, 'audioBuffer' | 'mimeType' | 'meterTag'> {
  durationMs?: number;
  /** The file's name without its extension. */
  name?: string;
}

export interface Reading {
  text: string;
  /** Empty when the recogniser reported none. */
  language: string;
  segments: Segment[];
  quiet?: QuietEnds;
}

function formOf(clip: Upload, { model, language, prompt }: SpeechRequest): FormData {
  const type = clip.mimeType || 'audio/webm';
  const extension = EXTENSIONS.find(([pattern]) => pattern.test(type))?.[1] ?? 'webm';
  const form = new FormData();
  form.append(
    'file',
    new Blob([new Uint8Array(clip.audioBuffer)], { type }),
    `${clip.name ?? 'dictation'}.${extension}`,
  );
  form.append('model', model);
  form.append('response_format', 'verbose_json');
  if (language) form.append('language', language);
  form.append('temperature', '0');
  if (prompt) form.append('prompt', prompt);
  return form;
}

export function sendClip(clip: Upload, request: SpeechRequest, signal?: AbortSignal): Promise<Response> {
  const { url, key } = groqTranscription();
  const headers = {
    Authorization: `Bearer ${key}`,
    ...asrMeterHeaders(request.model, clip.audioBuffer.byteLength, clip.durationMs),
    ...dictationMeterHeaders(clip.meterTag),
  };
  return fetch(url, { method: 'POST', headers, body: formOf(clip, request), signal });
}

function readSegment(value: unknown): Segment {
  const record = asRecord(value);
  const figure = (name: keyof Segment) => (isFiniteNumber(record[name]) ? record[name] : undefined);
  return {
    text: asString(record.text),
    start: figure('start'),
    end: figure('end'),
    no_speech_prob: figure('no_speech_prob'),
    avg_logprob: figure('avg_logprob'),
    compression_ratio: figure('compression_ratio'),
  };
}

function quietEndsOf(segments: readonly Segment[], seconds: unknown): QuietEnds | undefined {
  const spoken = segments.filter(({ text }) => text.trim());
  const { start } = spoken[0] ?? {};
  const { end } = spoken.at(-1) ?? {};
  if (!isFiniteNumber(seconds) || start === undefined || end === undefined) return undefined;
  return {
    startMs: Math.max(0, start * SECOND_MS),
    endMs: Math.max(0, (seconds - end) * SECOND_MS),
  };
}

/** An answer without a text is a failure, which some providers send with a status of 200. Only an empty text is silence. */
export async function readingOf(response: Response): Promise<Reading> {
  const body = await response.text();
  const { text, language, segments, duration } = asRecord(parseJson(body));
  if (typeof text !== 'string') throw new ClipRefused(NO_TRANSCRIPT, body);
  const read = asList(segments).map(readSegment);
  return {
    text: text.trim(),
    language: normaliseDetectedLanguage(language),
    segments: read,
    quiet: quietEndsOf(read, duration),
  };
}
