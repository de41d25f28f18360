// The user's writing voice: learned from the interview, their dictations and their sent mail, and uploaded for the
// agent's writing tasks.
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { asNumber, asRecord, asString, asTrimmed, isRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { INTERVIEW_PROMPTS, type WritingVoiceStatus } from '../../../../shared/style/interview.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { sha1Hex } from '../../../core/store/digest.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { dictationSamples } from '../own-texts.ts';
import { isOlderThan, removeUpload, upload } from '../upload.ts';
import { measureVoice, type VoiceSample } from './measure.ts';
import { profileText } from './profile-text.ts';
import { sentMailSamples } from './sent-mail.ts';

const MAX_ANSWER_CHARS = 2000;
const REFRESH_EVERY_MS = 7 * DAY_MS;
const MIN_DICTATIONS = 15;

interface VoiceRecord {
  /** By the question's id. */
  answers: Record<string, { text: string; at: string }>;
  /** When the server last took the voice. */
  savedAt: string | null;
  /** How many texts that voice was measured on. */
  samples: number;
  /** Of the text that the server took. */
  hash: string;
  /** Nothing that was written before is learned from again. */
  forgottenAt: string | null;
}

const EMPTY: VoiceRecord = { answers: {}, savedAt: null, samples: 0, hash: '', forgottenAt: null };

function readRecord(stored: unknown): VoiceRecord {
  const { answers, savedAt, samples, hash, forgottenAt } = asRecord(stored);
  const known = Object.entries(asRecord(answers)).flatMap(([id, answer]) =>
    isRecord(answer) ? [[id, { text: asString(answer.text), at: asString(answer.at) }]] : [],
  );
  return {
    answers: Object.fromEntries(known),
    savedAt: asString(savedAt) || null,
    samples: asNumber(samples),
    hash: asString(hash),
    forgottenAt: asString(forgottenAt) || null,
  };
}

const record = new KeptState('writing-voice.json', readRecord, { indent: 2 });

const inTurn = oneAtATime();
/** A refresh that began before the user had it all forgotten must not bring anything back. */
let timesForgotten = 0;

export function writingVoiceStatus(): WritingVoiceStatus {
  const { answers, samples, savedAt } = record.current;
  return { answered: Object.keys(answers), samples, savedAt };
}

/** Whether the server holds the writing voice. */
export function hasWritingVoice(): boolean {
  return record.current.savedAt !== null;
}

/** The server lost it with the account. The answers stay here, and the next account gets what they show. */
export function writingVoiceLost(): void {
  record.note(({ answers, forgottenAt }) => ({ ...EMPTY, answers, forgottenAt }));
}

async function gatherSamples(): Promise<VoiceSample[]> {
  const { answers, forgottenAt } = record.current;
  return [
    ...Object.values(answers).map(({ text }) => ({ text, source: 'interview' as const })),
    ...dictationSamples(forgottenAt),
    ...(await sentMailSamples(forgottenAt)),
  ];
}

/** With `force`, the server gets it again even if it has not changed. */
async function refreshWritingVoice(force = false): Promise<WritingVoiceStatus> {
  if (!credentials()) return writingVoiceStatus();
  const turn = timesForgotten;
  const voice = measureVoice(await gatherSamples());
  const profile = profileText(voice);
  const hash = sha1Hex(profile);
  const isKnown = () => !force && hasWritingVoice() && hash === record.current.hash;
  await inTurn(async () => {
    if (!profile || isKnown() || turn !== timesForgotten) return;
    const interview = Object.keys(record.current.answers).length;
    const isTaken = await upload('/api/style', { profile, samples: voice.texts, interview });
    if (!isTaken || turn !== timesForgotten) return;
    record.note((now) => ({ ...now, savedAt: new Date().toISOString(), samples: voice.texts, hash }));
  });
  return writingVoiceStatus();
}

/** An unknown question and a blank answer change nothing. */
export async function answerQuestion(questionId: unknown, answer: unknown): Promise<WritingVoiceStatus> {
  const question = INTERVIEW_PROMPTS.find(({ id }) => id === questionId);
  const text = cutText(asTrimmed(answer), MAX_ANSWER_CHARS);
  if (!question || !text) return writingVoiceStatus();
  const at = new Date().toISOString();
  record.change((now) => ({ ...now, answers: { ...now.answers, [question.id]: { text, at } } }));
  return refreshWritingVoice(true);
}

/** What is stored here goes in any case. Rejects when the server could not be told to forget it too. */
export async function forgetWritingVoice(): Promise<WritingVoiceStatus> {
  timesForgotten++;
  record.change(() => ({ ...EMPTY, forgottenAt: new Date().toISOString() }));
  // After an upload that is under way, which would otherwise bring it back.
  if (credentials()) await inTurn(() => removeUpload('/api/style'));
  return writingVoiceStatus();
}

/** For the start of the program. */
export async function refreshWeeklyVoice(): Promise<void> {
  const { answers, savedAt, forgottenAt } = record.current;
  const hasMaterial =
    Object.keys(answers).length > 0 || dictationSamples(forgottenAt).length >= MIN_DICTATIONS;
  if (hasMaterial && isOlderThan(REFRESH_EVERY_MS, savedAt)) await refreshWritingVoice();
}
