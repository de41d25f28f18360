// Channels of feedback and reviews.
import type { OkResult } from '../../basics/errors.ts';
import type { CardInput, CardSendResult, DictateResult, FeedbackShow } from '../../feedback/card.ts';
import type { ReviewForm, ReviewProfile, ReviewResult } from '../../feedback/review.ts';
import { call, signal, subscription } from '../member.ts';

export const feedback = {
  send: call('feedback:send', 'feedback').typed<
    [form: { kind: string; text: string; runId?: string }],
    OkResult
  >(),
  open: call('feedback:open').typed<[], boolean>(),
};

export const feedbackCard = {
  send: call('feedback:card-send', 'feedback').typed<[input: CardInput], CardSendResult>(),
  later: call('feedback:card-later').typed<[], boolean>(),
  never: call('feedback:card-never').typed<[], boolean>(),
  touched: call('feedback:card-touched').typed<[], boolean>(),
  height: call('feedback:card-height', 'height').typed<[height: number], boolean>(),
  dictate: call('feedback:card-dictate').typed<[], DictateResult>(),
  dictating: call('feedback:card-dictating').typed<[], boolean>(),
  /** For a page that began to listen after the show was pushed. */
  current: call('feedback:card-current').typed<[], FeedbackShow | null>(),
  onShow: subscription('feedback:show').typed<[show: FeedbackShow]>(),
};

export const reviews = {
  moment: call('reviews:moment', 'momentIds').typed<[momentIds: string[]], boolean>(),
  shown: call('reviews:shown').typed<[], boolean>(),
  dismiss: call('reviews:dismiss', 'never').typed<[never: boolean], boolean>(),
  profile: call('reviews:profile').typed<[], ReviewProfile>(),
  submit: call('reviews:submit', 'review').typed<[review: ReviewForm], ReviewResult>(),
  onAsk: signal('reviews:ask'),
};
