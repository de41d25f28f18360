// What the asking page sees of a question's work: its steps, where it looks, and the answer as it is written.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import type { AskStatus, AskStep } from '../../../../shared/ask/records.ts';
import { drawableDraft, partialAnswer } from './drafts.ts';

export interface AskListeners {
  onDraft?(text: string): void;
  onStatus?(status: AskStatus): void;
}

type Label = Pick<AskStep, 'label' | 'params'>;

export class AskProgress {
  #phase: AskStatus['phase'] = 'searching';
  #sources: AskStatus['sources'];
  readonly #steps: AskStep[] = [];
  readonly #listeners: AskListeners;
  #draft = '';
  #writing: ((ending?: Label) => void) | undefined;

  constructor(sources: AskStatus['sources'], listeners: AskListeners) {
    this.#sources = sources;
    this.#listeners = listeners;
    this.#report();
  }

  lookIn(sources: AskStatus['sources']): void {
    this.#sources = sources;
  }

  /** Gives what ends the step, with another label if it has one by then. */
  begin(label: string, params?: AskStep['params']): (ending?: Label) => void {
    const at = this.#steps.push({ label, ...(params && { params }), state: 'running' }) - 1;
    this.#report();
    return (ending) => {
      this.#steps[at] = { ...(ending ?? { label, ...(params && { params }) }), state: 'done' };
      this.#report();
    };
  }

  /** Takes all of the reply that has arrived. */
  readonly takeReply = (raw: string): void => {
    const draft = drawableDraft(partialAnswer(raw) ?? this.#draft);
    if (draft === this.#draft) return;
    this.#draft = draft;
    if (draft.trim() && this.#phase === 'searching') {
      this.#phase = 'writing';
      this.#writing = this.begin('Writing the answer');
    }
    this.#listeners.onDraft?.(draft);
  };

  endWriting(): void {
    this.#writing?.({ label: 'Wrote the answer' });
  }

  /** As they are stored with the answer. */
  get steps(): AskStep[] {
    return this.#steps.map((step) => ({ ...step, state: 'done' }));
  }

  #report(): void {
    const status = {
      phase: this.#phase,
      sources: [...this.#sources],
      steps: this.#steps.map((step) => ({ ...step })),
    };
    bestEffort(() => this.#listeners.onStatus?.(status));
  }
}
