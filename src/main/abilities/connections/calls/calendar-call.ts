// The one door to the user's Google Calendar.
import {
  asList,
  asRecord,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import {
  type CalendarEvent,
  type CalendarOperation,
  readEvent,
} from '../../../../shared/connections/calendar.ts';
import { readSaid, type Said } from '../../../../shared/language/said.ts';
import { call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { jsonRequest, readAnswer } from '../../../core/net/answers.ts';
import { setConnected } from '../connected-set.ts';
import { currentGoogleAccount } from '../google/accounts.ts';
import { NOT_SIGNED_IN } from './service-call.ts';

const CALL_TIMEOUT_MS = 30 * SECOND_MS;

export interface CalendarCallResult {
  /** The server's own. */
  status: number;
  ok: boolean;
  notConnected: boolean;
  message?: string;
  /** The same for a page, where there is more in it than Google's own words. */
  said?: Said;
  event?: CalendarEvent;
  events?: CalendarEvent[];
  timeZone?: string;
}

/** Rejects when no answer comes. */
export async function calendarCall(
  operation: CalendarOperation,
  args: UnknownRecord,
  signal?: AbortSignal,
): Promise<CalendarCallResult> {
  if (!credentials()) return { status: 401, ok: false, notConnected: true, message: NOT_SIGNED_IN };
  const account = args.account ?? currentGoogleAccount();
  const response = await call(`/api/google/calendar/${operation}`, {
    ...jsonRequest({ ...args, account }),
    signal: eitherSignal(AbortSignal.timeout(CALL_TIMEOUT_MS), signal),
  });
  const { error, message, said, event, events, timeZone } = await readAnswer(response);

  const notConnected = response.status === 409 || error === 'not_connected' || error === 'not_configured';
  if (notConnected || response.ok) setConnected('calendar', !notConnected);
  return {
    status: response.status,
    ok: response.ok,
    notConnected,
    message: asString(message) || undefined,
    said: readSaid(said),
    event: isRecord(event) ? readEvent(event) : undefined,
    events: Array.isArray(events) ? asList(events).map((item) => readEvent(asRecord(item))) : undefined,
    timeZone: asString(timeZone) || undefined,
  };
}
