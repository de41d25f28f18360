// The user's own voice, which they can enrol once.
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { asNumber, asString, isFiniteNumber, isRecord } from '../../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import type { VoiceprintStatus } from '../../../../../shared/meetings/voiceprint.ts';
import { logger } from '../../../../core/log/logger.ts';
import { OWNER_ONLY, removePatiently, UnreadableNow } from '../../../../core/store/atomic-file.ts';
import { dataPath } from '../../../../core/store/data-folder.ts';
import { readKept, writeKept } from '../../../../core/store/kept-file.ts';
import { contain, contentOf } from '../../store/container.ts';

/** Voices can only be compared when the same model made them. */
export const VOICEPRINT_MODEL = 'wespeaker-voxceleb-resnet34';

export interface Voiceprint {
  /** Of length 1. */
  vector: number[];
  model: string;
  speechMs: number;
  /** How alike the pieces were that it was made from. */
  consistency: number;
  createdAt: string;
}

/** Each data folder has its own, so a cached one counts only there. */
let cached: { file: string; voiceprint: Voiceprint | null } | undefined;

function voiceprintFile(): string {
  return dataPath('voiceprint.json');
}

function readVoiceprint(value: unknown, model: string): Voiceprint | null {
  if (!isRecord(value) || value.model !== model || !Array.isArray(value.vector)) return null;
  const { vector, speechMs, consistency, createdAt } = value;
  if (vector.length === 0 || !vector.every(isFiniteNumber)) return null;
  return {
    vector,
    model,
    speechMs: asNumber(speechMs),
    consistency: asNumber(consistency),
    createdAt: asString(createdAt),
  };
}

function openVoiceprint(bytes: Buffer): Voiceprint | undefined {
  try {
    return readVoiceprint(JSON.parse(contentOf(bytes.toString())), VOICEPRINT_MODEL) ?? undefined;
  } catch (error) {
    if (error instanceof UnreadableNow) throw error;
    return undefined;
  }
}

/** One that cannot be read is none, for now or for good: meetings go on without it. */
export function loadVoiceprint(): Voiceprint | null {
  const file = voiceprintFile();
  if (cached?.file !== file) {
    const read = orElse(() => ({ voiceprint: readKept(file, openVoiceprint) ?? null }), null);
    if (!read) return null;
    cached = { file, ...read };
  }
  return cached.voiceprint;
}

export function saveVoiceprint(voiceprint: Voiceprint): void {
  const file = voiceprintFile();
  writeKept(file, contain(JSON.stringify(voiceprint)).content, { mode: OWNER_ONLY });
  cached = { file, voiceprint };
}

export function voiceprintStatus(): VoiceprintStatus {
  const voiceprint = loadVoiceprint();
  if (!voiceprint) return { enrolled: false, createdAt: null, seconds: 0 };
  const { createdAt, speechMs } = voiceprint;
  return { enrolled: true, createdAt, seconds: Math.round(speechMs / SECOND_MS) };
}

export function forgetVoiceprint(): VoiceprintStatus {
  const file = voiceprintFile();
  const log = logger('diarize');
  try {
    removePatiently(file);
    cached = { file, voiceprint: null };
    log.info('the enrolled voice was deleted');
  } catch (error) {
    log.error('could not delete the voiceprint:', error);
  }
  return voiceprintStatus();
}
