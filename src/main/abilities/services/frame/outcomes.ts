// How a service's tool answers the model. After a write it says whether reading the service back showed the effect.
import { unproved } from '../../../agent/tools/checked.ts';
import { fail } from '../../../agent/tools/failure.ts';
import type { CheckedResult, FailedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { isRefusal, type Refusal } from '../../connections/services/refusal.ts';

/** Thrown from any depth of a tool, to end it with this result. */
export class Stop extends Error {
  readonly result: FailedResult;

  constructor(result: FailedResult) {
    super('stop');
    this.result = result;
  }
}

export async function untilStopped<Result extends ToolResult>(
  work: () => Promise<Result>,
): Promise<Result | FailedResult> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof Stop) return error.result;
    throw error;
  }
}

/** Ends the tool because of an argument. */
export function refused(reason: string): never {
  throw new Stop({ ok: false, text: `FAILED: ${reason}`, error: fail('BAD_ARGS', reason) });
}

export function need<T>(value: T | Refusal): T {
  return isRefusal(value) ? refused(value.refused) : value;
}

/** Ends the tool because of what the service answered. */
export function failedWith(reason: string): never {
  throw new Stop({ ok: false, text: `FAILED: ${reason}` });
}

export interface Proof {
  /** What is now true, in a sentence. */
  claim: string;
  /** What names the thing that was read back: an id or a link. */
  detail: string;
  /** It reached other people. */
  sent?: boolean;
}

export function proved(text: string, { claim, detail, sent = false }: Proof): CheckedResult {
  return { ok: true, text, readBack: { claim, detail, proves: sent ? 'sent' : null } };
}

/** The service took the write, and reading it back did not show it. `how` names the call that would. */
export function unconfirmed(text: string, why: string, how: string): CheckedResult {
  return unproved(`${text}\nNOT CONFIRMED: ${why}. Check it with ${how} before telling the user it is done.`);
}

const MAY_GO_ON = '(that is as many as were asked for: there may be more, so these need not be all)';

/** A list under its heading, or the text that says that there is none. `limit`: the most that the service was asked for. */
export function lines(head: string, items: readonly string[], empty: string, limit = Infinity): string {
  if (items.length === 0) return empty;
  return [head, ...items, ...(items.length >= limit ? [MAY_GO_ON] : [])].join('\n');
}
