// Sends a notice to the phone, or holds it until the user has left the computer.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { phonePref, telegramVoiceOn } from '../../../../shared/telegram/phone-settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { addButton, customHandlers, loadButtons, saveButtons } from '../chat/buttons.ts';
import { chatState, person } from '../chat/person.ts';
import { isLinked, unbutton } from '../relay/call.ts';
import { say } from '../relay/say.ts';
import type { ChatState } from '../routing/chat-state.ts';
import { buttonData } from '../routing/button-data.ts';
import { buttonLabel, type ChatButton, confirmButtons } from '../texts/buttons.ts';
import { sendVoiceNote } from '../voice/voice-note.ts';
import { awayNow } from './presence.ts';
import { decideNotify, deferUntil, type NotSent, type PhoneKind } from './rules.ts';

const log = logger('telegram');

const DEFER_CHECK_MS = 30 * SECOND_MS;
const MAX_BUTTONS = 4;
const MAX_NOTIFIED = 200;
const CUSTOM_LABEL_CHARS = 40;

export interface PhoneNotice {
  kind: PhoneKind;
  text: string;
  /** The card that it asks about, which gives it Approve and Deny. */
  confirmId?: string;
  confirmLabel?: string;
  runId?: string;
  task?: string;
  /** The run that it says has ended. What is written in the chat after it goes on with that run. */
  ended?: Omit<NonNullable<ChatState['last']>, 'endedAt'>;
  /** An action on the run, or a function of the sender's. */
  buttons?: readonly ('details' | 'stop' | 'continue' | { text: string; onPress: () => unknown })[];
  rawButtons?: readonly ChatButton[];
  /** Spoken too, when voice notes are on. */
  voice?: boolean;
  /** Sent whatever the settings say. */
  force?: boolean;
  /** Sent even when the user is at the computer, unless notices are off. */
  important?: boolean;
}

type NoticeResult = { sent: true; reason: 'sent'; messageId: number } | { sent: false; reason: NotSent };

interface HeldNotice {
  notice: PhoneNotice;
  until: number;
  /** It still matters. */
  still: () => boolean;
}

const notified = new Set<string>();
let held: HeldNotice[] = [];
let checking: Timer | undefined;

export async function notifyPhone(
  notice: PhoneNotice,
  { still = () => true }: { still?: () => boolean } = {},
): Promise<NoticeResult> {
  const { kind, confirmId } = notice;
  try {
    if (confirmId && notified.has(confirmId)) return { sent: false, reason: 'duplicate' };
    if (confirmId) notified.add(confirmId);
    const [oldest] = notified;
    if (notified.size > MAX_NOTIFIED && oldest) notified.delete(oldest);

    const facts = { ...notice, pref: phonePref(getSettings()), away: awayNow(), linked: isLinked() };
    const reason = decideNotify(facts);
    if (reason === 'sent') return await deliver(notice);
    log.info(`a ${kind} notice was not sent — ${reason}`);
    const until = deferUntil(kind, reason, Date.now());
    if (until !== null) holdUntilAway({ notice, until, still });
    noteUse('telegram', `phone:${kind}:${reason}`);
    return { sent: false, reason };
  } catch (error) {
    log.warn('notifyPhone failed:', errorMessage(error));
    return { sent: false, reason: 'failed' };
  }
}

function holdUntilAway(next: HeldNotice): void {
  const { confirmId, runId, kind } = next.notice;
  const replaced = held.find(
    ({ notice }) =>
      (confirmId && notice.confirmId === confirmId) ||
      (runId && notice.runId === runId && notice.kind === kind),
  );
  held = [...held.filter((each) => each !== replaced), next];
  checking ??= setInterval(() => void checkHeld(), DEFER_CHECK_MS).unref();
}

/** Delivers what waits, once the user is away, and drops what no longer matters. */
export async function checkHeld(): Promise<void> {
  for (const each of Array.from(held)) {
    const isOver = Date.now() > each.until || !each.still();
    if (!isOver && !awayNow()) continue;
    // Somebody else may have taken it while an earlier one was on its way.
    if (!held.includes(each)) continue;
    held = held.filter((other) => other !== each);
    if (!isOver) await deliver(each.notice);
  }
  if (held.length === 0) stopChecking();
}

function stopChecking(): void {
  clearInterval(checking);
  checking = undefined;
}

export function forgetNotices(): void {
  held = [];
  notified.clear();
  stopChecking();
}

function buttonsFor(notice: PhoneNotice, ar: boolean): ChatButton[] {
  const { confirmId, confirmLabel, runId, task, buttons = [], rawButtons = [] } = notice;
  const row: ChatButton[] = [];
  if (confirmId) {
    const key = loadButtons().forConfirm(confirmId) ?? addButton({ confirmId, runId, task });
    row.push(...confirmButtons(key, confirmLabel, ar));
  }
  let runKey: string | undefined;
  for (const button of buttons) {
    if (row.length >= MAX_BUTTONS) break;
    if (typeof button === 'string') {
      if (!runId) continue;
      runKey ??= addButton({ runId, task });
      row.push({ text: buttonLabel(button, ar), data: buttonData(button, runKey) });
    } else if (button.text.trim()) {
      const key = addButton({ custom: true, runId });
      customHandlers.set(key, button.onPress);
      row.push({
        text: button.text.trim().slice(0, CUSTOM_LABEL_CHARS),
        data: buttonData('custom', key),
      });
    }
  }
  return [...row, ...rawButtons].slice(0, MAX_BUTTONS);
}

async function deliver(notice: PhoneNotice): Promise<NoticeResult> {
  const { kind, text, confirmId, voice } = notice;
  const buttons = buttonsFor(notice, person().ar);
  const key = confirmId && loadButtons().forConfirm(confirmId);
  // From the moment it arrives, a typed yes or no answers it too.
  if (key) chatState().deskConfirm = { key, at: Date.now(), reachedAt: null, question: text };
  const messageId = await say(text, { buttons, reliable: kind !== 'progress' });
  noteUse('telegram', `phone:${kind}${messageId === null ? ':failed' : ''}`);
  if (messageId === null) return { sent: false, reason: 'failed' };
  if (notice.ended && !chatState().running) chatState().last = { ...notice.ended, endedAt: Date.now() };
  if (voice && telegramVoiceOn(getSettings())) void sendVoiceNote(text);
  return { sent: true, reason: 'sent', messageId };
}

/** The card was answered or withdrawn: it is not asked about any more, and its buttons go. */
export function clearPhoneConfirm(confirmId: string): void {
  held = held.filter(({ notice }) => notice.confirmId !== confirmId);
  takeButtonsAway(confirmId);
}

export function takeButtonsAway(confirmId: string): void {
  const key = loadButtons().forConfirm(confirmId);
  if (!key) return;
  unbutton(loadButtons().get(key)?.messageId);
  loadButtons().drop(key);
  saveButtons();
  const chat = chatState();
  if (chat.deskConfirm?.key === key) chat.deskConfirm = null;
}
