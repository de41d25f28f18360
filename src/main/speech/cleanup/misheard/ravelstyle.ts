// An experiment: asks the model separately for a typed verdict on each proposed fix, and only logs it.
import { asRecord, isFiniteNumber, isOneOf } from '../../../../shared/basics/records.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { compatibleText } from '../../../core/routes/prompt-compat.ts';
import type { MisheardFix } from './brief.ts';

const log = logger('ravelstyle');

const VERDICTS = ['plausible', 'implausible', 'unclear'];
const VERDICT_ANSWER_TOKENS = 64;

export interface TypedDecision {
  decision: string;
  /** From 0 to 1. */
  confidence: number;
}

export function ravelstyleEnabled(environment = process.env): boolean {
  return environment.DORVANE_RAVELSTYLE === '1';
}

function typedDecisionBrief(question: string, decisions: readonly string[]): string {
  return `${question} Answer with exactly one JSON object and nothing else: {"decision": <one of ${quotedList(decisions)}>, "confidence": <number between 0 and 1>}. No prose, no markdown fences.`;
}

function misheardVerdictBrief(passage: string, heard: string, meant: string): string {
  return typedDecisionBrief(
    `A speech recogniser transcribed this passage, and a correction is proposed: the heard word "${heard}" should probably be "${meant}". Given the passage <<<${passage}>>>, is this correction plausible? One decision only.`,
    VERDICTS,
  );
}

export function parseTypedDecision(text: string, decisions: readonly string[]): TypedDecision | null {
  const { decision, confidence } = asRecord(embeddedJson(text));
  const isShare = isFiniteNumber(confidence) && confidence >= 0 && confidence <= 1;
  return isShare && isOneOf(decision, decisions) ? { decision, confidence } : null;
}

/** `check` is the request that proposed the fix. Never rejects. */
export async function logVerdict(
  check: ChatRequest,
  transcript: string,
  { heard, meant }: MisheardFix,
  signal: AbortSignal,
): Promise<void> {
  const { text: system, unresolved } = compatibleText(misheardVerdictBrief(transcript, heard, meant));
  if (unresolved.length > 0) return;
  try {
    const response = await postChat({ ...check, system, answerTokens: VERDICT_ANSWER_TOKENS }, signal);
    if (!response.ok) return discard(response);
    const verdict = parseTypedDecision((await readCompletion(response)).content, VERDICTS);
    if (verdict)
      log.info(`misheard "${heard}"->"${meant}": ${verdict.decision} (${verdict.confidence.toFixed(2)})`);
  } catch {
    // The verdict changes nothing, so neither does its failure.
  }
}
