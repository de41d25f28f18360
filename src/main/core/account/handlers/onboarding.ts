// The main process's side of onboarding: its events, its practice field, and the help form.
import os from 'node:os';
import { platform } from '../../../../platform/current.ts';
import type { PracticeLanding } from '../../../../shared/account/account.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { cleanOnboardingEvent, type OnboardingEvent } from '../../../../shared/onboarding/events.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { handle } from '../../bridge/handle.ts';
import { getSettings } from '../../store/settings.ts';
import { toMainWindow } from '../../windows/main-window.ts';
import { collectingNow } from '../api-call.ts';
import { accountEvents, feedbackOutbox } from '../slots.ts';

const HELD_MAX = 40;
const NOT_SENT = { ok: false, message: 'That did not send. Try again in a moment.' };

/** Onboarding begins before the user has agreed to anything, so its first events wait here. */
let held: OnboardingEvent[] = [];
let isPracticeFieldOpen = false;

/** While true, a dictation may land in the program's own window. */
export function practiceFieldOpen(): boolean {
  return isPracticeFieldOpen;
}

export function notifyPracticeLanded(landing: PracticeLanding): void {
  if (isPracticeFieldOpen) toMainWindow('onboarding:landed', landing);
}

function receiveEvent(given: unknown): boolean {
  const event = cleanOnboardingEvent(given);
  if (!event) return false;
  if (collectingNow().events) {
    for (const each of [...held.splice(0), event]) accountEvents.current?.(each);
  } else if (held.length < HELD_MAX) {
    held.push(event);
  }
  return true;
}

async function sendFeedback(form: unknown): Promise<OkResult> {
  const outbox = feedbackOutbox.current;
  if (!outbox) return NOT_SENT;
  const payload = outbox.feedbackPayload(form);
  if ('error' in payload) return { ok: false, message: payload.error };

  const { app } = platform();
  const isCollecting = collectingNow().events;
  const isQueued = await outbox.queueFeedback({
    ...payload.fields,
    trigger: 'help',
    appVersion: app.version,
    os: `${app.os} ${os.release()}`,
    uiLanguage: uiLanguageOf(getSettings()),
  });
  if (!isQueued) return NOT_SENT;
  outbox.noteFeedbackSent();
  if (isCollecting) outbox.sendNow();
  return { ok: true, message: isCollecting ? 'Sent. Thank you.' : 'Saved. It will send when you sign in.' };
}

export function installOnboardingIpc(): void {
  held = [];
  isPracticeFieldOpen = false;
  handle('onboarding:event', receiveEvent);
  handle('onboarding:practice-field', (on) => (isPracticeFieldOpen = on === true));
  handle('feedback:send', sendFeedback);
}
