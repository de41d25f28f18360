// The operations on the user's chat. The product API keeps the bot, the link and the messages.
import { asNumber, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type ServiceCallResult, serviceCall } from '../../../abilities/connections/calls/service-call.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { MAYBE_DONE } from '../../../core/net/network-reason.ts';
import { getSettings } from '../../../core/store/settings.ts';

const TYPING_EVERY_MS = 4 * SECOND_MS;
const NO_ANSWER =
  /could not be reached|gave no answer|did not answer|answered 5\d\d|fetch failed|time(?:d? ?)out/i;

export function call(operation: string, variables: UnknownRecord = {}): Promise<ServiceCallResult> {
  return serviceCall('telegram', { operation, variables });
}

/** For a call whose outcome changes nothing. */
export function callQuietly(operation: string, variables?: UnknownRecord): void {
  call(operation, variables).catch(() => {});
}

/** Whether a failed send may succeed later. No result: the call threw. */
export function worthRetrying(result: ServiceCallResult | null): boolean {
  if (!result) return true;
  const { ok, notConnected, status, message = '' } = result;
  if (ok || notConnected) return false;
  return status === 429 || status >= 500 || (status === 0 && NO_ANSWER.test(message));
}

/** Telegram may have taken it, although its answer was lost. */
export function mayBeSent(result: ServiceCallResult | null): boolean {
  return result?.message?.includes(MAYBE_DONE) ?? false;
}

export interface SentMessage {
  id: number;
  /** By Telegram's clock, in milliseconds; null when it did not say. */
  at: number | null;
}

/** Null when nothing was sent, whatever the status says. */
export function sentMessage(result: ServiceCallResult | null): SentMessage | null {
  const { message_id: id, date } = asRecord(asRecord(result?.body).result);
  if (!result?.ok || typeof id !== 'number') return null;
  return { id, at: asNumber(date) * SECOND_MS || null };
}

export function unbutton(messageId: number | null | undefined): void {
  if (typeof messageId === 'number') callQuietly('unbutton', { messageId });
}

/** Shows "typing" in the chat for as long as the work takes. */
export async function whileListening<Result>(work: () => Promise<Result>): Promise<Result> {
  callQuietly('typing');
  const typing = setInterval(() => callQuietly('typing'), TYPING_EVERY_MS);
  try {
    return await work();
  } finally {
    clearInterval(typing);
  }
}

/** Somebody is signed in, and a chat is linked. */
export function isLinked(): boolean {
  return credentials() !== null && isConnected('telegram');
}

export function isSwitchedOn(): boolean {
  return getSettings().telegramAgent;
}

export function telegramReady(): boolean {
  return isSwitchedOn() && isLinked();
}
