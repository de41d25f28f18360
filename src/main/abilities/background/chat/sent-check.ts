// How it is told whether a message went out.
import { asNumber, asRecord, asString, isRecord } from '../../../../shared/basics/records.ts';
import type { ReadBack } from '../../../../shared/agent/proof.ts';
import { NO_STATUS, type SentCheck } from '../../../../shared/chats/sent-check.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const MAX_QUOTE = 120;

/** The browser helper's answer to the same question. */
export function readSentCheck(answer: unknown): SentCheck {
  const { sent, chat, newest, repliesSince, yourNewest, ...rest } = asRecord(answer);
  const text = (key: string) => asString(rest[key]) || undefined;
  const { text: newestText, time } = asRecord(yourNewest);
  return {
    sent: sent === true,
    chat: asString(chat),
    status: text('status'),
    text: text('text'),
    time: text('time'),
    newest: typeof newest === 'boolean' ? newest : undefined,
    repliesSince: asNumber(repliesSince) || undefined,
    why: text('why'),
    yourNewest: isRecord(yourNewest)
      ? { text: asString(newestText), time: asString(time) || undefined }
      : undefined,
    note: text('note'),
  };
}

function clipWords(text: string): string {
  const words = collapseSpaces(text);
  return words.length > MAX_QUOTE ? `${words.slice(0, MAX_QUOTE - 1)}…` : words;
}

function adviceFor(status: string | undefined): string {
  if (status === 'failed') return "Re-send it (the app's retry, or type it again).";
  if (status === 'pending')
    return 'Wait a little and check again; if it stays on the clock, the phone or the connection is offline — say so.';
  return 'Do not report it as sent. Send it (Enter or the Send button) and check again.';
}

export interface RenderedCheck {
  ok: boolean;
  text: string;
  proof?: Pick<ReadBack, 'claim' | 'detail'>;
}

export function renderSent(check: SentCheck, wanted: string): RenderedCheck {
  const { sent, chat, status = NO_STATUS, time, newest, repliesSince, note, yourNewest } = check;
  const where = chat ? ` in the chat with ${chat}` : '';
  if (!sent) {
    const why = check.why || 'your message is not in the conversation';
    const last = yourNewest ? ` Your newest message there is "${clipWords(yourNewest.text)}".` : '';
    return { ok: false, text: `NOT SENT: ${why}${where}.${last}\n${adviceFor(check.status)}` };
  }
  const message = clipWords(check.text ?? wanted);
  const when = time ? ` at ${time}` : '';
  const shown = status === NO_STATUS ? 'shown (this app shows no ticks)' : status;
  const lines = [
    `SENT: your message "${message}" is in the conversation${where} on your side${when}, status ${shown}.`,
  ];
  if (newest === false) {
    const replies = repliesSince === 1 ? 'reply' : 'replies';
    lines.push(`It is not the newest message: ${repliesSince ?? 'some'} ${replies} came after it.`);
  }
  if (note) lines.push(`NOTE: ${note}`);
  return {
    ok: true,
    text: lines.join('\n'),
    proof: {
      claim: `the user's own message "${message}" is in the conversation${where}`,
      detail: `status ${status}${when}`,
    },
  };
}
