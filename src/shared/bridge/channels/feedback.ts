// Channels of feedback and reviews.
import type { OkResult } from '../../basics/errors.ts';
import { call, signal, subscription } from '../member.ts';

export const feedback = {
  send: call('feedback:send', 'feedback').typed<
    [form: { kind: string; text: string; runId?: string }],
    OkResult
  >(),
  open: call('feedback:open').typed<[], boolean>(),
};

export const feedbackCard = {
  send: call('feedback:card-send', 'feedback'),
  later: call('feedback:card-later'),
  never: call('feedback:card-never'),
  touched: call('feedback:card-touched'),
  height: call('feedback:card-height', 'height'),
  dictate: call('feedback:card-dictate'),
  dictating: call('feedback:card-dictating'),
  onShow: subscription('feedback:show'),
};

export const reviews = {
  moment: call('reviews:moment', 'momentIds'),
  shown: call('reviews:shown'),
  dismiss: call('reviews:dismiss', 'never'),
  profile: call('reviews:profile'),
  submit: call('reviews:submit', 'review'),
  onAsk: signal('reviews:ask'),
};
