// Sends the bot's words to the chat. Those that must arrive wait in a sealed outbox while Telegram cannot be reached.
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { withoutSecrets } from '../../../core/files/secret-text.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { chatState } from '../chat/person.ts';
import { loadButtons, saveButtons } from '../chat/buttons.ts';
import { readButtonData, readConfirmData } from '../routing/button-data.ts';
import type { ChatButton } from '../texts/buttons.ts';
import { splitMessage } from '../texts/pieces.ts';
import { call, mayBeSent, type SentMessage, sentMessage, unbutton, worthRetrying } from './call.ts';

const OUTBOX_MAX = 20;
const OUTBOX_TTL_MS = DAY_MS;

interface OutboxEntry {
  text: string;
  buttons?: ChatButton[];
  at: number;
  /** Its first part may have arrived, after the message with this number. */
  after?: number;
  /** Said in incognito, so it is never stored. */
  private?: true;
}

export interface SayOptions {
  buttons?: readonly ChatButton[];
  /** Kept and sent later when it cannot be sent now. */
  reliable?: boolean;
}

function readEntry(value: unknown): OutboxEntry[] {
  const { text, buttons, at, after } = asRecord(value);
  if (typeof text !== 'string') return [];
  const row = asList(buttons)
    .map(asRecord)
    .map((button) => ({ text: asString(button.text), data: asString(button.data) }));
  return [
    {
      text,
      at: asNumber(at),
      ...(typeof after === 'number' && { after }),
      ...(row.length > 0 && { buttons: row }),
    },
  ];
}

const outbox = new KeptState<readonly OutboxEntry[]>(
  'telegram-outbox.sealed',
  (stored) => asList(stored).flatMap(readEntry),
  { sealed: true, toStored: (entries) => entries.filter((entry) => !entry.private) },
);

let flushing: Promise<void> | undefined;
/** The latest message of the bot's that is known to be in the chat. */
let lastId = 0;
const underWay = new Set<Promise<unknown>>();

export function forgetOutbox(): void {
  outbox.remove();
  lastId = 0;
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

interface SentParts {
  last: SentMessage | null;
  /** What is left when a part does not go. */
  rest: string;
  /** The first of the rest may be in the chat, after the message with this number. */
  after?: number;
}

/** A part whose answer was lost, if it is in the chat all the same. Undefined while that cannot be asked. */
async function findSent(text: string, after: number): Promise<SentMessage | null | undefined> {
  const result = await call('find', { text, after }).catch(() => null);
  return sentMessage(result) ?? (worthRetrying(result) ? undefined : null);
}

/** In order. `after` is given for a text of which the first part may have arrived. */
async function sendParts(text: string, buttons: readonly ChatButton[], after?: number): Promise<SentParts> {
  const parts = splitMessage(text);
  let last: SentMessage | null = null;
  for (const [index, part] of parts.entries()) {
    const isLast = index === parts.length - 1;
    const carried = isLast && buttons.length > 0 ? { buttons } : {};
    const found = index === 0 && after !== undefined ? await findSent(part, after) : null;
    if (found === undefined) return { last, rest: text, after };
    const result = found ? null : await call('send', { text: part, ...carried }).catch(() => null);
    const sent = found ?? sentMessage(result);
    if (!sent) {
      const rest = worthRetrying(result) ? parts.slice(index).join('\n\n') : '';
      return { last, rest, ...(mayBeSent(result) && lastId > 0 && { after: lastId }) };
    }
    last = sent;
    lastId = sent.id;
    if (isLast) noteArrived(buttons, sent);
  }
  return { last, rest: '' };
}

async function sendOrKeep(
  text: string,
  { buttons = [], reliable = false }: SayOptions,
): Promise<number | null> {
  const { last, rest, after } = await sendParts(text, buttons);
  // Without a user there is nobody to send it to later.
  if (rest && reliable && credentials()) {
    const entry: OutboxEntry = {
      text: rest,
      at: Date.now(),
      ...(after !== undefined && { after }),
      ...(buttons.length > 0 && { buttons: [...buttons] }),
      ...(isIncognito() && { private: true }),
    };
    outbox.note((entries) => [...entries, entry].slice(-OUTBOX_MAX));
  }
  return last?.id ?? null;
}

/** The number of the last message that was sent, or null. */
export function say(text: string, options: SayOptions = {}): Promise<number | null> {
  const saying = sendOrKeep(withoutSecrets(text), options).finally(() => underWay.delete(saying));
  underWay.add(saying);
  return saying;
}

/** For words that nothing refers back to. */
export async function tell(text: string): Promise<void> {
  await say(text);
}

async function sendWaiting(): Promise<void> {
  for (let entry = outbox.current[0]; entry; entry = outbox.current[0]) {
    const { text, buttons = [], at, after } = entry;
    const isOver = Date.now() - at > OUTBOX_TTL_MS || isMoot(buttons);
    const left: SentParts = isOver ? { last: null, rest: '' } : await sendParts(text, buttons, after);
    // Others may have been added meanwhile, and the oldest pushed out.
    outbox.note((entries) => {
      const others = entries.filter((held) => held !== entry);
      return left.rest ? [{ ...entry, text: left.rest, after: left.after }, ...others] : others;
    });
    if (left.rest) return;
  }
}

/** Sends what waits, oldest first, until something does not go. A second call joins the first. */
export function flushOutbox(): Promise<void> {
  return (flushing ??= sendWaiting().finally(() => (flushing = undefined)));
}

/** Finds out whether what was sent last has arrived, where that is not known yet. */
export async function settleSent(): Promise<void> {
  await Promise.allSettled(underWay);
  await flushOutbox().catch(() => {});
}
