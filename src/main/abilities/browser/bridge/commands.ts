// Sending a command to the helper and matching its answer. A failure is a value: nothing here rejects.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import type { CommandResult } from '../../../../shared/browser/protocol.ts';
import { logger } from '../../../core/log/logger.ts';
import { MAYBE_DONE } from '../../../core/net/network-reason.ts';
import {
  BROWSER_RECONNECT_WAIT_MS,
  browserReconnectExpected,
  controller,
  say,
  waitForBrowser,
} from './helpers-present.ts';

const log = logger('bridge');

const COMMAND_TIMEOUT_MS = 20_000;
const MAX_COMMAND_TIMEOUT_MS = 180_000;
/** After one wait in vain, commands fail at once for this long. */
const GIVE_UP_FOR_MS = 5 * MINUTE_MS;

const NOT_CONNECTED =
  'Chrome is not connected. Install the Dorvane extension and press Connect to Dorvane in it.';
const NOT_BACK =
  "Chrome's Dorvane helper is paired but has not reconnected. Open Chrome, or click the Dorvane icon in Chrome's toolbar, and it reconnects by itself.";
const SHUTTING_DOWN = 'shutting down';

const backgroundDefault = new Slot<() => boolean>('backgroundDefault');
/** They change the page, and may have done so although no answer came. */
const ACTS = /^(?:page\.(?:click|type|form|attach)|keys\.press)$/;

/** By id, given the answer or the reason why there is none. */
const pending = new Map<string, (answer: CommandResult | string) => void>();
let sequence = 0;
let reconnect: { wait: Promise<void>; stop: AbortController } | undefined;
let reconnectGaveUpAt = 0;

/** Says whether a command that does not choose is carried out behind the tab that the person is using. */
export function configureBridgeBackground(decide: () => boolean): Unsubscribe {
  return backgroundDefault.fill(decide);
}

function withBackground(params: UnknownRecord): UnknownRecord {
  try {
    return params.background == null && backgroundDefault.current?.()
      ? { ...params, background: true }
      : params;
  } catch {
    return params;
  }
}

async function awaitReturn(signal: AbortSignal): Promise<void> {
  log.info('a browser command arrived while the paired helper is away — waiting for it to reconnect');
  const cameBack = await waitForBrowser(BROWSER_RECONNECT_WAIT_MS, signal);
  if (signal.aborted) return;
  reconnect = undefined;
  if (cameBack) return log.info('the helper came back; the waiting command goes ahead');
  reconnectGaveUpAt = Date.now();
  log.warn(`the paired helper did not come back within ${BROWSER_RECONNECT_WAIT_MS / SECOND_MS}s`);
}

/** Waits for a helper that is away, together with every other command. Answers why a command cannot go out. */
async function waitOutAbsence(): Promise<string> {
  if (!browserReconnectExpected()) return NOT_CONNECTED;
  if (Date.now() - reconnectGaveUpAt < GIVE_UP_FOR_MS) return NOT_BACK;
  if (!reconnect) {
    const stop = new AbortController();
    reconnect = { stop, wait: awaitReturn(stop.signal) };
  }
  const { wait, stop } = reconnect;
  await wait;
  return stop.signal.aborted ? SHUTTING_DOWN : NOT_BACK;
}

export async function browserCommand(
  name: string,
  params: UnknownRecord = {},
  timeoutMs = COMMAND_TIMEOUT_MS,
): Promise<CommandResult> {
  const sent = withBackground(params);
  const whyAbsent = controller() ? undefined : await waitOutAbsence();
  const helper = controller();
  if (!helper) return { ok: false, error: whyAbsent };

  const id = `c${++sequence}`;
  const limitMs = clamp(timeoutMs, SECOND_MS, MAX_COMMAND_TIMEOUT_MS);
  return new Promise((resolve) => {
    const timer = setTimeout(() => {
      settle(`"${name}" did not answer within ${Math.round(limitMs / SECOND_MS)}s`);
    }, limitMs);
    function settle(answer: CommandResult | string): void {
      clearTimeout(timer);
      pending.delete(id);
      if (typeof answer !== 'string') return resolve(answer);
      resolve({
        ok: false,
        error: ACTS.test(name) ? `${answer}. ${MAYBE_DONE}` : answer,
        unanswered: true,
      });
    }
    pending.set(id, settle);
    say(helper, { id, name, params: sent });
  });
}

export function takeAnswer({ id, ok, result, error }: UnknownRecord): void {
  pending.get(asString(id))?.({ ok: Boolean(ok), result, ...(typeof error === 'string' && { error }) });
}

export function failPendingCommands(error: string): void {
  for (const settle of pending.values()) settle(error);
}

export function clearReconnectGiveUp(): void {
  reconnectGaveUpAt = 0;
}

/** Also fails the commands that are still waiting for the helper to come back. */
export function abandonCommands(): void {
  failPendingCommands(SHUTTING_DOWN);
  reconnect?.stop.abort();
  reconnect = undefined;
  clearReconnectGiveUp();
}
