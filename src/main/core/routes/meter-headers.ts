// The headers that tell the server what a model call was for. A value of the wrong shape is left out.
import { isFiniteNumber, toText } from '../../../shared/basics/records.ts';

const ASR_MODEL_ID = /^[a-z0-9][a-z0-9._:/-]{0,79}$/i;
const TAG_CHARACTERS = 'A-Za-z0-9_.:-';
const SESSION_LENGTH = 64;
const PIECE_LENGTH = 16;
const NOT_FOR_A_TAG = new RegExp(`[^${TAG_CHARACTERS}]`, 'g');
const METER_TAG = new RegExp(
  `^[${TAG_CHARACTERS}]{1,${SESSION_LENGTH}}/[${TAG_CHARACTERS}]{1,${PIECE_LENGTH}}$`,
);

type HeaderSet = Record<string, string>;
export type CallPurpose = 'dictation-cleanup' | 'dictation-heal' | 'dictation-misheard';

function amountHeader(name: string, amount: number | undefined): HeaderSet {
  return isFiniteNumber(amount) && amount > 0 ? { [name]: String(Math.round(amount)) } : {};
}

export function asrMeterHeaders(model: string, audioBytes: number, audioMs?: number): HeaderSet {
  return {
    ...(ASR_MODEL_ID.test(model) && { 'x-dorvane-model': model }),
    ...amountHeader('x-dorvane-audio-bytes', audioBytes),
    ...amountHeader('x-dorvane-audio-ms', audioMs),
  };
}

/** "session/piece", which lets the server count the pieces of one dictation as one. */
export function dictationMeterTag(session: unknown, piece: unknown): string | undefined {
  const sessionPart = toText(session).replace(NOT_FOR_A_TAG, '').slice(0, SESSION_LENGTH);
  const piecePart = toText(piece).replace(NOT_FOR_A_TAG, '').slice(0, PIECE_LENGTH);
  return sessionPart && piecePart ? `${sessionPart}/${piecePart}` : undefined;
}

export function dictationMeterHeaders(tag: string | undefined): HeaderSet {
  return tag && METER_TAG.test(tag) ? { 'x-dorvane-dictation': tag } : {};
}

export function purposeHeader(purpose: CallPurpose): HeaderSet {
  return { 'x-dorvane-purpose': purpose };
}
