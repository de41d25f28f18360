// What users tell us: the feedback card, the Help form's reports, and reviews.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { feedbackPayload } from '../../../shared/feedback/report.ts';
import { feedbackOutbox } from '../../core/account/slots.ts';
import { flushAndDrain } from '../../core/telemetry/outbox/drain.ts';
import { queueFeedback } from '../../core/telemetry/outbox/feedback-queue.ts';
import { feedbackInMenus } from '../menus/menu-slots.ts';
import { noteFeedbackSent, startAsking, stopAsking, watchRuns } from './card/asking.ts';
import { hideCard, openFeedbackCard } from './card/card-window.ts';
import { installFeedbackCard } from './card/handlers.ts';
import { agentDeskForFeedback } from './card/slots.ts';
import { installReviewHandlers, startReviews, stopReviews } from './reviews/review-requests.ts';

let stopWatchingRuns: Unsubscribe | undefined;

export function registerFeedback(): void {
  installFeedbackCard();
  installReviewHandlers();
  feedbackInMenus.fill({ open: openFeedbackCard });
  feedbackOutbox.fill({
    feedbackPayload(form) {
      const checked = feedbackPayload(form);
      return checked.ok ? { fields: checked.payload } : { error: checked.error };
    },
    queueFeedback,
    noteFeedbackSent,
    sendNow: () => void flushAndDrain(),
  });
}

export function startFeedback(): void {
  startReviews();
  startAsking();
  stopWatchingRuns ??= agentDeskForFeedback.current?.(watchRuns);
}

export function stopFeedback(): void {
  stopWatchingRuns?.();
  stopWatchingRuns = undefined;
  stopAsking();
  stopReviews();
  hideCard();
}
