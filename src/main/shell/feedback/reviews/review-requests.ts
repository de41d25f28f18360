// Counts dictations, tells the main window when it may ask for a review, and answers the review prompt.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asList, toText } from '../../../../shared/basics/records.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import {
  ASK_RULES,
  cleanAskState,
  noteDictation,
  noteDismissed,
  noteShown,
  noteSubmitted,
  shouldAsk,
  type AskRequest,
} from '../../../../shared/feedback/review-ask.ts';
import { readDraft, type ReviewProfile, type ReviewResult } from '../../../../shared/feedback/review.ts';
import { account, credentials } from '../../../core/account/credentials.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { push } from '../../../core/bridge/push.ts';
import { isAttending } from '../../../core/lifecycle/activity.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { onEmitted } from '../../../core/telemetry/events.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { visibleMainWindow } from '../../../core/windows/main-window.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { submitReview } from './submit.ts';

const QUIET_CHECK_MS = ASK_RULES.quietMs + 5000;
const MAX_MOMENT_IDS = 20;

const askState = new KeptState('reviews.json', (stored) => cleanAskState(stored, Date.now()));
let quietCheck: Timer | undefined;
let stopCounting: Unsubscribe | undefined;

function mayAsk(request: AskRequest): boolean {
  // Nobody would read it.
  if (usesLocalApi()) return false;
  try {
    return shouldAsk(askState.current, request, Date.now(), isAttending());
  } catch {
    // Whether the user is busy could not be told.
    return false;
  }
}

function askIfQuiet(): void {
  if (mayAsk({ kind: 'dictations' })) push(visibleMainWindow(), 'reviews:ask', { reason: 'dictations' });
}

function countDictation(): void {
  askState.note((state) => noteDictation(state, Date.now()));
  clearTimeout(quietCheck);
  quietCheck = setTimeout(askIfQuiet, QUIET_CHECK_MS).unref();
}

function profile(): ReviewProfile {
  return {
    name: account()?.name ?? '',
    hasGooglePicture: Boolean(account()?.picture),
    signedIn: Boolean(credentials()?.token),
  };
}

async function submit(form: unknown): Promise<ReviewResult> {
  const draft = readDraft(form);
  const result = await submitReview(draft);
  if (result.ok) {
    askState.note((state) => noteSubmitted(state, Date.now()));
    noteUse('habit', draft.consent ? 'review:sent:publish' : 'review:sent:private');
  }
  return result;
}

export function installReviewHandlers(): void {
  handle('reviews:moment', (ids) =>
    mayAsk({ kind: 'moment', ids: asList(ids).slice(0, MAX_MOMENT_IDS).map(toText) }),
  );
  handle('reviews:shown', () => {
    askState.note((state) => noteShown(state, Date.now()));
    noteUse('habit', 'review:asked');
    return true;
  });
  handle('reviews:dismiss', (never) => {
    askState.note((state) => noteDismissed(state, never === true));
    noteUse('habit', never === true ? 'review:never' : 'review:later');
    return true;
  });
  handle('reviews:profile', profile);
  handle('reviews:submit', submit);
}

export function startReviews(): void {
  // Saved at once, so that the first launch is on record.
  askState.note((state) => state);
  stopCounting ??= onEmitted((type) => type === 'dictation.completed' && countDictation());
}

export function stopReviews(): void {
  stopCounting?.();
  stopCounting = undefined;
  clearTimeout(quietCheck);
}
