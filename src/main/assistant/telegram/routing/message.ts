// A message of the user's, as the product API hands it over.
import { asNumber, asRecord, asString, isRecord, oneOf } from '../../../../shared/basics/records.ts';

const KINDS = ['text', 'voice', 'audio', 'photo', 'video', 'document', 'callback'] as const;
export type MessageKind = (typeof KINDS)[number];

export interface TelegramMessage {
  id: string;
  kind: MessageKind;
  text: string;
  /** The sender's first name in Telegram. */
  first: string;
  /** Of a pressed button. */
  data: string;
  file: { id: string; name: string; mime: string; size: number | null } | null;
  /** Somebody else may have written it, so it answers no card, steers no task and gives no permission. */
  forwarded: boolean;
  /** When it was sent, by Telegram's clock, as an ISO time. */
  at: string;
  /** It waited while this computer was offline. */
  late: boolean;
}

export function readMessage(value: unknown): TelegramMessage[] {
  const { id, kind, text, first, data, file, forwarded, at, late } = asRecord(value);
  if (typeof id !== 'string') return [];
  const { id: fileId, name, mime, size } = asRecord(file);
  return [
    {
      id,
      kind: oneOf(kind, KINDS, 'text'),
      text: asString(text),
      first: asString(first),
      data: asString(data),
      file: isRecord(file)
        ? { id: asString(fileId), name: asString(name), mime: asString(mime), size: asNumber(size) || null }
        : null,
      forwarded: forwarded === true,
      at: asString(at),
      late: late === true,
    },
  ];
}
