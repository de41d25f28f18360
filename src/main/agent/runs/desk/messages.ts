// What the person says or types to a run while it works.
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import {
  interjectionKind,
  type InterjectionKind,
  interrupts,
  type SpokenAnswer,
  spokenAnswer,
} from '../../../../shared/agent/spoken/answers.ts';
import { said } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { noteRefusal, noteRemark } from '../../loop/reply/card-remarks.ts';
import { KEEP_GOING_LABEL } from '../../loop/turn/answer-limit.ts';
import { answerConfirm, stopAtCard } from './confirmations.ts';
import { deskEntry, type DeskEntry, isLiveEntry, updateCard } from './desk.ts';

const log = logger('agent');

const HEARD_KEPT = 8;

const ACKNOWLEDGEMENTS: Record<InterjectionKind, string> = {
  stop: 'Wrapping up',
  thanks: 'Got it, carrying on',
  'keep-going': 'Got it, carrying on',
  steer: 'Got it, adding that',
};

let userSpeaking = false;
/** What was said last is still to be understood. */
let wordsToCome = false;

/** While this is on, runs hold their next step, and then until the words are there. */
export function setUserSpeakingToAgent(speaking: boolean): void {
  wordsToCome = userSpeaking && !speaking;
  userSpeaking = speaking;
}

/** Nothing was said, or it has arrived. */
export function expectNoWords(): void {
  wordsToCome = false;
}

export const userIsSpeakingToAgent = () => userSpeaking;
export const userWordsAreToCome = () => wordsToCome;

function interjectionAck(text: string): string {
  return ACKNOWLEDGEMENTS[interjectionKind(text)];
}

const saysStop = (text: string) => interjectionKind(text) === 'stop';

/** For the next step. A stop that came while that waited for its turn holds for it too. */
export function stepSignal(entry: DeskEntry): AbortSignal {
  entry.step = new AbortController();
  if (entry.messages.some(saysStop)) entry.step.abort();
  return entry.step.signal;
}

export function answerToCard(
  text: string,
  { title, list = '', confirmLabel }: ConfirmCard,
): SpokenAnswer | null {
  return spokenAnswer(text, `${title} ${list} ${confirmLabel}`);
}

/** True when the words were an answer to the run's card and nothing more. */
function takenByCard(entry: DeskEntry, text: string): boolean {
  const { phase, confirm: card } = entry.view;
  if (phase !== 'confirm') return false;
  const showHeard = () => updateCard(entry, { status: said('Heard: {text}', { text }) });
  const { job } = entry.request;
  if (job?.onSpokenWhileConfirming?.(text)) {
    showHeard();
    return true;
  }
  if (!card) return false;

  const answer = answerToCard(text, card);
  if (answer === 'wait') {
    // It waits as it is.
    showHeard();
    return true;
  }
  if (!job?.onSpokenWhileConfirming && (answer === 'yes' || answer === 'no')) {
    log.info(`${inQuotes(text)} said to the card — ${answer === 'yes' ? 'approved' : 'declined'}`);
    showHeard();
    if (answer === 'no') noteRefusal(card.id, text);
    answerConfirm(card.id, answer === 'yes');
    return true;
  }
  if (card.confirmLabel !== KEEP_GOING_LABEL) {
    // For a job, "no" would settle more than the person said.
    if (answer !== 'stop') {
      if (!job && noteRemark(card.id)) answerConfirm(card.id, false);
      return false;
    }
    if (job) stopAtCard(entry, card.id);
    else answerConfirm(card.id, false);
    return job !== undefined;
  }
  const kind = interjectionKind(text);
  log.info(`${inQuotes(text)} said to the keep-going card — ${kind === 'stop' ? 'stop' : 'keep going'}`);
  showHeard();
  answerConfirm(card.id, kind !== 'stop');
  // A correction keeps the run going, and the run should hear it too.
  return kind !== 'steer';
}

/** False when there is no such live run. The run takes the message at its next turn. */
export function messageRun(runId: string, message: string): boolean {
  const text = message.trim();
  const entry = deskEntry(runId);
  if (!text || !entry || !isLiveEntry(entry)) return false;
  if (takenByCard(entry, text)) return true;
  entry.messages.push(text);
  entry.onMessage?.();
  entry.conversation.heard = [...(entry.conversation.heard ?? []), text].slice(-HEARD_KEPT);
  updateCard(entry, { status: interjectionAck(text) });
  // A step can take many minutes.
  if (interrupts(text)) entry.step.abort();
  return true;
}
