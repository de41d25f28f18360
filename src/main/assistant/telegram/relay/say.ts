// Sends the bot's words to the chat. Those that must arrive wait in a sealed outbox while Telegram cannot be reached.
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { chatState } from '../chat/person.ts';
import { loadButtons, saveButtons } from '../chat/buttons.ts';
import { readButtonData, readConfirmData } from '../routing/button-data.ts';
import type { ChatButton } from '../texts/buttons.ts';
import { splitMessage } from '../texts/pieces.ts';
import { call, type SentMessage, sentMessage, unbutton, worthRetrying } from './call.ts';

const OUTBOX_MAX = 20;
const OUTBOX_TTL_MS = DAY_MS;

interface OutboxEntry {
  text: string;
  buttons?: ChatButton[];
  at: number;
  /** Said in incognito, so it is never stored. */
  private?: true;
}

export interface SayOptions {
  buttons?: readonly ChatButton[];
  /** Kept and sent later when it cannot be sent now. */
  reliable?: boolean;
}

function readEntry(value: unknown): OutboxEntry[] {
  const { text, buttons, at } = asRecord(value);
  if (typeof text !== 'string') return [];
  const row = asList(buttons)
    .map(asRecord)
    .map((button) => ({ text: asString(button.text), data: asString(button.data) }));
  return [{ text, at: asNumber(at), ...(row.length > 0 && { buttons: row }) }];
}

const outbox = new KeptState<readonly OutboxEntry[]>(
  'telegram-outbox.sealed',
  (stored) => asList(stored).flatMap(readEntry),
  { sealed: true, toStored: (entries) => entries.filter((entry) => !entry.private) },
);

let flushing = false;

export const forgetOutbox = (): void => outbox.remove();

function outboxSize(): number {
  return outbox.current.length;
}

/** It asks for an OK that nothing waits for any more. */
function isMoot(buttons: readonly ChatButton[]): boolean {
  const keys = buttons.flatMap(({ data }) => readConfirmData(data)?.key ?? []);
  return keys.some((key) => chatState().pendingConfirm?.key !== key && !loadButtons().has(key));
}

/** What the buttons are about now lies in this message, and a question in it can be answered from here on. */
function noteArrived(buttons: readonly ChatButton[], { id, at }: SentMessage): void {
  const keys = new Set(buttons.flatMap(({ data }) => readButtonData(data)?.key ?? []));
  const { pendingConfirm, deskConfirm } = chatState();
  for (const key of keys) {
    loadButtons().setMessage(key, id);
    for (const question of [pendingConfirm, deskConfirm]) if (question?.key === key) question.reachedAt = at;
  }
  if (keys.size > 0) saveButtons();
  // It was answered on the computer while the question was on its way.
  if (isMoot(buttons)) unbutton(id);
}

/** Sends the parts in order, and gives what is left of them when one does not go. */
async function sendParts(text: string, buttons: readonly ChatButton[]) {
  const parts = splitMessage(text);
  let last: SentMessage | null = null;
  for (const [index, part] of parts.entries()) {
    const isLast = index === parts.length - 1;
    const carried = isLast && buttons.length > 0 ? { buttons } : {};
    const result = await call('send', { text: part, ...carried }).catch(() => null);
    const sent = sentMessage(result);
    if (!sent) return { last, rest: worthRetrying(result) ? parts.slice(index).join('\n\n') : '' };
    last = sent;
    if (isLast) noteArrived(buttons, sent);
  }
  return { last, rest: '' };
}

/** The number of the last message that was sent, or null. */
export async function say(
  text: string,
  { buttons = [], reliable = false }: SayOptions = {},
): Promise<number | null> {
  const { last, rest } = await sendParts(text, buttons);
  // Without a user there is nobody to send it to later.
  if (rest && reliable && credentials()) {
    const entry: OutboxEntry = {
      text: rest,
      at: Date.now(),
      ...(buttons.length > 0 && { buttons: [...buttons] }),
      ...(isIncognito() && { private: true }),
    };
    outbox.note((entries) => [...entries, entry].slice(-OUTBOX_MAX));
  }
  return last?.id ?? null;
}

/** For words that nothing refers back to. */
export async function tell(text: string): Promise<void> {
  await say(text);
}

/** Sends what waits, oldest first, until something does not go. */
export async function flushOutbox(): Promise<void> {
  if (flushing || outboxSize() === 0) return;
  flushing = true;
  try {
    for (let entry = outbox.current[0]; entry; entry = outbox.current[0]) {
      const { text, buttons = [], at } = entry;
      const isOver = Date.now() - at > OUTBOX_TTL_MS || isMoot(buttons);
      const { rest } = isOver ? { rest: '' } : await sendParts(text, buttons);
      // Others may have been added meanwhile, and the oldest pushed out.
      outbox.note((entries) => {
        const others = entries.filter((held) => held !== entry);
        return rest ? [{ ...entry, text: rest }, ...others] : others;
      });
      if (rest) return;
    }
  } finally {
    flushing = false;
  }
}
