// The cards that wait for a yes or a no, and stopping a run.
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { speechLink } from '../../loop/links.ts';
import { noteSendEdit } from '../../loop/reply/send-edits.ts';
import { closeQuestion } from '../../store/runs.ts';
import { codingLink } from '../slots.ts';
import { deskEntries, type DeskEntry, isLiveEntry, withdrawCard } from './desk.ts';
import { speakStatus } from './voice.ts';

/** By card id, the way to answer it, and to take it down unanswered. */
const waiting = new Map<string, { answer(approved: boolean): void; withdraw(): void }>();

function answerOf(entry: DeskEntry, card: ConfirmCard): Promise<boolean> {
  const { job } = entry.request;
  if (job?.requestConfirm) {
    waiting.set(card.id, {
      answer: (approved) => job.onCardAnswer?.(card, approved),
      withdraw: () => (job.onCardWithdrawn ? job.onCardWithdrawn(card) : job.onCardAnswer?.(card, false)),
    });
    return Promise.try(() => job.requestConfirm?.(card)).then(Boolean, () => false);
  }
  void speakStatus(entry, card.spoken ?? card.title);
  return new Promise((resolve) => waiting.set(card.id, { answer: resolve, withdraw: () => resolve(false) }));
}

/** False as soon as the run is stopped, whoever was asked. */
export async function requestConfirm(entry: DeskEntry, card: ConfirmCard): Promise<boolean> {
  const { signal } = entry.controller;
  if (signal.aborted) return false;
  try {
    return await unlessAborted(answerOf(entry, card), signal, false);
  } finally {
    waiting.delete(card.id);
  }
}

/** Does nothing for a card that is not waiting. `editedText` replaces the message in the card's send preview. */
export function answerConfirm(cardId: string, approved: boolean, editedText?: string): void {
  const card = waiting.get(cardId);
  if (!card) return;
  waiting.delete(cardId);
  if (approved && editedText?.trim()) noteSendEdit(cardId, editedText);
  card.answer(approved);
}

function endRun({ view, controller }: DeskEntry): void {
  controller.abort();
  codingLink.current?.stopProcessesOf(view.id);
}

/** Stops the run that shows this card. It is taken down unanswered, and the cards of other runs stay. */
export function stopAtCard(entry: DeskEntry, cardId: string): void {
  endRun(entry);
  const card = waiting.get(cardId);
  waiting.delete(cardId);
  card?.withdraw();
}

/** A run that ended on a question has nothing left to stop but that. */
function dropQuestion(entry: DeskEntry): void {
  if (entry.view.phase !== 'ask' || isLiveEntry(entry) || entry.request.job) return;
  closeQuestion(entry.view.id, 'stopped');
  withdrawCard(entry);
}

/** Cancels that run, or every one. Stop is a brake: every open card on the desk is declined with it. */
export function cancelRun(runId?: string | null): void {
  for (const entry of deskEntries().filter(({ view }) => !runId || view.id === runId)) {
    endRun(entry);
    dropQuestion(entry);
  }
  const cards = [...waiting.values()];
  waiting.clear();
  for (const card of cards) card.withdraw();
  speechLink.current?.stopSpeaking();
}
