// The calls that connect, test and disconnect. Each ends in a sentence for the user.
import { errorMessage, type OkResult } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Sayable, sentenceIn } from '../../../../shared/language/said.ts';
import { call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { readAnswer } from '../../../core/net/answers.ts';

const log = logger('integrations');

const SERVER_UNREACHABLE = said('Dorvane could not reach its server. Check your connection and try again.');

export const START_TIMEOUT_MS = 10 * SECOND_MS;
export const CHANGE_TIMEOUT_MS = 20 * SECOND_MS;

const SIGN_IN_FIRST: Outcome = { ok: false, message: said('Sign in first.') };

/** What came of an action, in a sentence that the page translates. */
export type Outcome = OkResult<Sayable>;

export interface ServerAnswer {
  ok: boolean;
  /** The server's own sentence, or the empty text. */
  message: Sayable;
  answer: UnknownRecord;
}

/** Runs `work` with the server's answer. `trouble` opens the log line when that or the answer fails. */
export async function askServer<Result>(
  path: string,
  options: RequestInit,
  timeoutMs: number,
  trouble: string,
  work: (answer: ServerAnswer) => Result | Promise<Result>,
): Promise<Result | Outcome> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await call(path, options, timeoutMs);
    const answer = await readAnswer(response);
    return await work({ ok: response.ok, message: sentenceIn(answer), answer });
  } catch (error) {
    log.warn(`${trouble}:`, errorMessage(error));
    return { ok: false, message: SERVER_UNREACHABLE };
  }
}
