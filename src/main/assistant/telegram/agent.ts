// The chat's part in the shared sync poll: it takes the user's messages and deals with them, one after another.
import type { SyncAnswer } from '../../../shared/account/sync.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asList, asRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { isConnected, onServiceConnected } from '../../abilities/connections/connected-set.ts';
import { freshIntegrationStatus } from '../../abilities/connections/status/status.ts';
import { credentials } from '../../core/account/credentials.ts';
import {
  noteSyncActivity,
  registerSyncClient,
  syncSoon,
  unregisterSyncClient,
} from '../../core/account/sync-poll.ts';
import { logger } from '../../core/log/logger.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { addButton, forgetButtons, loadButtons, saveButtonsNow } from './chat/buttons.ts';
import { type InFlight, setInFlight, takeInFlight } from './chat/in-flight.ts';
import { askWhoseChat } from './chat/whose-chat.ts';
import { chatState, forgetPerson, person } from './chat/person.ts';
import { startPhoneWatch } from './notices/phone-watch.ts';
import { call, isSwitchedOn, telegramReady } from './relay/call.ts';
import { deviceId } from './relay/device.ts';
import { flushOutbox, forgetOutbox, say } from './relay/say.ts';
import { buttonData } from './routing/button-data.ts';
import { readMessage } from './routing/message.ts';
import { forgetHandled, handle } from './runs/handle.ts';
import { clearQueue, isBusy } from './runs/run-task.ts';
import { buttonLabel } from './texts/buttons.ts';
import { droppedQueueText, interruptedText } from './texts/replies.ts';

const log = logger('telegram');

const CLIENT = 'telegram';
const POLL_UNCONNECTED_MS = 5 * MINUTE_MS;
const POLL_NOT_READY_MS = 10 * MINUTE_MS;
const STATUS_AGE_MS = 10 * MINUTE_MS;
const NOT_READY = /not switched on|not ready|not configured/i;

interface RelayState {
  stop: Unsubscribe;
  polling: boolean;
  notReadyUntil: number;
  /** When a claim was last tried without a connection. */
  triedUnconnectedAt: number;
  /** What the server was last told; null when it must be told again. */
  reportedOn: boolean | null;
  reportedBusy: boolean | null;
  interrupted: InFlight | null;
}

let relay: RelayState | undefined;

/** Once; later calls do nothing. */
export function startTelegramAgent(): void {
  if (relay) return;
  loadButtons();
  const undos = [startPhoneWatch(), onServiceConnected(CLIENT, () => syncSoon(0))];
  relay = {
    stop: () => undos.forEach((undo) => undo()),
    polling: false,
    notReadyUntil: 0,
    triedUnconnectedAt: 0,
    reportedOn: null,
    reportedBusy: null,
    interrupted: takeInFlight(),
  };
  registerSyncClient({
    name: CLIENT,
    onSync: telegramSync,
    busy: isBusy,
    watching: telegramReady,
    params: () => ({ telegramEnabled: credentials() ? isSwitchedOn() : null, device: deviceId() }),
  });
}

export function stopTelegramAgent(): void {
  relay?.stop();
  relay = undefined;
  unregisterSyncClient(CLIENT);
  clearQueue();
  forgetHandled();
  saveButtonsNow();
}

/** The user left. What is under way or waits for their chat must not reach the next one's. */
export function forgetTelegramChat(): void {
  clearQueue();
  setInFlight(null);
  if (relay) relay.interrupted = null;
  forgetOutbox();
  forgetButtons();
  forgetPerson();
}

export function telegramAgentSettingChanged(): void {
  if (relay) relay.reportedOn = null;
  syncSoon();
}

/** One poll. A null answer: the server has no sync route, so this asks for itself. */
async function telegramSync(answer: SyncAnswer | null): Promise<void> {
  const state = relay;
  if (!state || state.polling) return;
  state.polling = true;
  try {
    if (!credentials()) return;
    if (answer?.telegram.guest) void askWhoseChat(answer.telegram.guest);
    if (!isSwitchedOn()) return await reportOff(state, answer);
    if (Date.now() < state.notReadyUntil) return;
    if (answer ? await hasWork(state, answer) : await mayClaim(state)) await claim(state, answer !== null);
  } catch (error) {
    log.warn('poll failed:', errorMessage(error));
  } finally {
    state.polling = false;
  }
}

async function reportOff(state: RelayState, answer: SyncAnswer | null): Promise<void> {
  if (state.reportedOn === false || !(isConnected(CLIENT) || answer?.telegram.linked)) return;
  const result = await call('agent', { enabled: false, device: deviceId() }).catch(() => null);
  if (result?.ok) state.reportedOn = false;
}

/** Sends what waits here, and says whether anything waits there. */
async function hasWork(state: RelayState, { telegram }: SyncAnswer): Promise<boolean> {
  if (!telegram.linked) return false;
  if (!isConnected(CLIENT)) void freshIntegrationStatus(STATUS_AGE_MS);
  await sendWaiting(state);
  const isBusyNow = chatState().running !== null;
  return telegram.pending > 0 || state.reportedOn !== true || state.reportedBusy !== isBusyNow;
}

async function mayClaim(state: RelayState): Promise<boolean> {
  if (isConnected(CLIENT)) return true;
  await freshIntegrationStatus(STATUS_AGE_MS);
  if (isConnected(CLIENT)) return true;
  if (Date.now() - state.triedUnconnectedAt < POLL_UNCONNECTED_MS) return false;
  state.triedUnconnectedAt = Date.now();
  return true;
}

async function sendWaiting(state: RelayState): Promise<void> {
  await flushOutbox().catch(() => {});
  await reportInterrupted(state);
}

async function claim(state: RelayState, hasSentWaiting: boolean): Promise<void> {
  const busy = chatState().running !== null;
  const { name, ar } = person();
  const result = await call('claim', { device: deviceId(), enabled: true, busy, name, ar });
  if (result.notConnected) return;
  if (!result.ok) {
    if (result.status === 0 && NOT_READY.test(result.message ?? ''))
      state.notReadyUntil = Date.now() + POLL_NOT_READY_MS;
    return;
  }
  state.reportedOn = true;
  state.reportedBusy = busy;
  if (!hasSentWaiting) await sendWaiting(state);
  const messages = asList(asRecord(result.body).messages).flatMap(readMessage);
  if (messages.length > 0) noteSyncActivity();
  for (const message of messages) await handle(message);
}

/** Offers the task that the end of the program cut short, once. */
async function reportInterrupted(state: RelayState): Promise<void> {
  const { interrupted } = state;
  if (!interrupted) return;
  state.interrupted = null;
  const { runId, task, ar, queued, bounds } = interrupted;
  const key = addButton({ ...(runId && { runId }), task, bounds });
  const dropped = droppedQueueText(queued, ar);
  await say([interruptedText(task, ar, person().name), dropped].filter(Boolean).join('\n\n'), {
    buttons: [{ text: buttonLabel('continue', ar), data: buttonData('continue', key) }],
    reliable: true,
  });
  noteUse('telegram', 'out:interrupted');
}
