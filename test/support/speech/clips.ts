// Clips to transcribe, and scripted answers with a chosen language and confidence.
import type { DictationClip } from '../../../src/main/speech/transcription/clip.ts';
import { LOCAL_SAMPLE_RATE } from '../../../src/shared/transcription/local-models.ts';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';

export function clipOf(fields: Partial<DictationClip> = {}): DictationClip {
  return { audioBuffer: new Uint8Array(2000).fill(7), mimeType: 'audio/webm', durationMs: 5000, ...fields };
}

export function silence(seconds: number): Float32Array {
  return new Float32Array(seconds * LOCAL_SAMPLE_RATE);
}

export function heard(language: string, text: string, logprob = -0.1): ScriptedReply {
  return { text, fields: { language, segments: [{ start: 0, end: 5, text, avg_logprob: logprob }] } };
}
