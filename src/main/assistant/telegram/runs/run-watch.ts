// Follows the run of a task from the chat: its cards go there as questions, its finished items as milestones.
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { randomHex } from '../../../../shared/basics/ids.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { lowerFirst } from '../../../../shared/text/strings.ts';
import { telegramVoiceOn } from '../../../../shared/telegram/phone-settings.ts';
import { runContextName } from '../../../agent/memory/service/lives.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { addButton } from '../chat/buttons.ts';
import { chatState, person } from '../chat/person.ts';
import { unbutton } from '../relay/call.ts';
import { say } from '../relay/say.ts';
import { confirmButtons, progressButtons } from '../texts/buttons.ts';
import { line } from '../texts/lines.ts';
import { confirmText, milestoneText } from '../texts/replies.ts';
import { sendVoiceNote } from '../voice/voice-note.ts';

const PROGRESS_EVERY_MS = 45 * SECOND_MS;
const MAX_PROGRESS_MESSAGES = 8;
const STILL_WORKING_AFTER_MS = 3 * MINUTE_MS;
const CARD_KEY_CHARS = 12;

function shouldSendProgress(lastAt: number, sent: number, now: number): boolean {
  return sent < MAX_PROGRESS_MESSAGES && now - lastAt >= PROGRESS_EVERY_MS;
}

export class RunWatch {
  /** The last one seen. */
  view: AgentRun | null = null;
  /** Of the buttons about this run, once one was sent. */
  runKey: string | undefined;
  readonly #ar: boolean;
  readonly #startedAt = Date.now();
  #lastProgressAt = this.#startedAt;
  #progressSent = 0;
  #saidStill = false;
  #saidContext = false;
  #card: { id: string; messageId: number | null } | null = null;
  readonly #seenItems = new Set<string>();

  constructor(ar: boolean) {
    this.#ar = ar;
  }

  follow(view: AgentRun): void {
    this.view = view;
    this.#sayContext(view);
    const { phase, confirm } = view;
    if (phase === 'confirm' && confirm) {
      if (confirm.id !== this.#card?.id) void this.#ask(confirm);
      return;
    }
    this.closeCard();
    this.#sayProgress(view);
  }

  /** The question was answered, or went away with its run. */
  closeCard(): void {
    if (!this.#card) return;
    unbutton(this.#card.messageId);
    this.#card = null;
    chatState().pendingConfirm = null;
  }

  #sayContext({ id }: AgentRun): void {
    const context = this.#saidContext ? null : runContextName(id);
    if (!context) return;
    this.#saidContext = true;
    const arabic = context === 'Personal' ? 'شخصي' : context;
    void say(this.#ar ? `أعمل في: ${arabic}` : `Working in: ${context}`);
  }

  async #ask(confirm: ConfirmCard): Promise<void> {
    this.closeCard();
    const card = (this.#card = { id: confirm.id, messageId: null as number | null });
    const key = confirm.id.replace(/[^\w-]/g, '').slice(0, CARD_KEY_CHARS) || randomHex(8);
    chatState().pendingConfirm = { key, confirmId: confirm.id, reachedAt: null, question: confirm.title };
    const text = confirmText(confirm, this.#ar, person().name);
    const buttons = confirmButtons(key, confirm.confirmLabel, this.#ar);
    card.messageId = await say(text, { buttons, reliable: true });
    // It was answered on the computer while the question was on its way.
    if (this.#card !== card) unbutton(card.messageId);
    else if (telegramVoiceOn(getSettings())) void sendVoiceNote(text);
  }

  #sayProgress({ id, task, phase, status, todo = [] }: AgentRun): void {
    const now = Date.now();
    const buttons = () => progressButtons((this.runKey ??= addButton({ runId: id, task })), this.#ar);
    for (const item of todo.filter(({ done, text }) => done && !this.#seenItems.has(text))) {
      this.#seenItems.add(item.text);
      if (!shouldSendProgress(this.#lastProgressAt, this.#progressSent, now)) continue;
      this.#lastProgressAt = now;
      this.#progressSent++;
      void say(milestoneText(item.text), { buttons: buttons() });
    }
    const isLong = now - this.#startedAt > STILL_WORKING_AFTER_MS;
    if (this.#saidStill || this.#progressSent > 0 || !isLong || phase === 'done' || phase === 'error') return;
    this.#saidStill = true;
    const plain = this.#ar || !status;
    void say(
      plain ? line('still', this.#ar) : `Still working on it — ${lowerFirst(fillPlaceholders(status))}.`,
      {
        buttons: buttons(),
      },
    );
  }
}
