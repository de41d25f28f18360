// Learns the user's voice from a sentence that they read aloud.
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import { sum } from '../../../../../shared/basics/numbers.ts';
import { fillPlaceholders, type Said, said } from '../../../../../shared/language/said.ts';
import type { EnrolReply } from '../../../../../shared/meetings/voiceprint.ts';
import { logger } from '../../../../core/log/logger.ts';
import { cosine, mean } from '../clustering/vectors.ts';
import { ask, ensureWorker, idleLater } from '../host/diariser.ts';
import type { EnrolmentPrints } from '../records.ts';
import { saveVoiceprint, type Voiceprint, VOICEPRINT_MODEL, voiceprintStatus } from './voiceprint.ts';

const log = logger('diarize');

const MIN_ENROL_SPEECH_MS = 6000;
/** The pieces of a single voice are more alike than this. */
const MIN_ENROL_CONSISTENCY = 0.45;

const NOTHING_RECORDED = said('Nothing was recorded. Check the microphone and try again.');
const NO_MODELS = said(
  'Dorvane could not get its voice models ready — check the connection and try again. Meetings still work without this.',
);
const SEVERAL_VOICES = said(
  'It sounded like more than one voice, or a lot of background noise. Try again somewhere quieter, with only you talking.',
);
const ENROLLED = said('Got it — Dorvane will know your voice in meetings.');
const FAILED = said('That did not work. Try once more.');

/** How alike the prints are on average. */
function consistencyOf(prints: readonly Float32Array[]): number {
  const pairs = prints.flatMap((print, at) => prints.slice(at + 1).map((other) => cosine(print, other)));
  if (pairs.length === 0) return prints.length;
  return sum(pairs) / pairs.length;
}

type EnrolResult = { ok: true; voiceprint: Voiceprint } | { ok: false; reason: Said; consistency: number };

function enrol({ prints, speechMs }: EnrolmentPrints): EnrolResult {
  const consistency = consistencyOf(prints);
  if (speechMs < MIN_ENROL_SPEECH_MS || prints.length < 2) {
    const reason = said(
      'That was {seconds} seconds of speech — Dorvane needs about {least}. Read the sentence again, a little slower.',
      { seconds: Math.round(speechMs / SECOND_MS), least: MIN_ENROL_SPEECH_MS / SECOND_MS },
    );
    return { ok: false, reason, consistency };
  }
  if (consistency < MIN_ENROL_CONSISTENCY) return { ok: false, reason: SEVERAL_VOICES, consistency };
  const vector = [...mean(prints)];
  return {
    ok: true,
    voiceprint: {
      vector,
      model: VOICEPRINT_MODEL,
      speechMs,
      consistency,
      createdAt: new Date().toISOString(),
    },
  };
}

async function learnVoice(pcm: Float32Array): Promise<Omit<EnrolReply, 'status'>> {
  if (pcm.length === 0) return { ok: false, message: NOTHING_RECORDED };
  if (!(await ensureWorker())) return { ok: false, message: NO_MODELS };
  const result = enrol(await ask('enrol', pcm).finally(idleLater));
  if (!result.ok) {
    log.info(
      `enrolment refused: ${fillPlaceholders(result.reason)} (consistency ${result.consistency.toFixed(2)})`,
    );
    return { ok: false, message: result.reason };
  }
  const { voiceprint } = result;
  saveVoiceprint(voiceprint);
  const seconds = Math.round(voiceprint.speechMs / SECOND_MS);
  log.info(`enrolled the user's voice from ${seconds}s (consistency ${voiceprint.consistency.toFixed(2)})`);
  return { ok: true, message: ENROLLED };
}

/** `pcm` is the user reading alone, mono at 16 kHz. */
export async function enrolVoice(pcm: Float32Array): Promise<EnrolReply> {
  const reply = await learnVoice(pcm).catch((error: unknown) => {
    log.warn('enrolment failed:', error);
    return { ok: false, message: FAILED };
  });
  return { ...reply, status: voiceprintStatus() };
}
