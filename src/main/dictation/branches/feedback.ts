// A dictation that only asks to send feedback opens the feedback card, where somebody reads it.
import { isFeedbackRequest } from '../../../shared/feedback/spoken-request.ts';
import { usesLocalApi } from '../../core/net/addresses.ts';
import { openFeedbackCard } from '../../shell/feedback/card/card-window.ts';
import type { SpokenBranch } from './spoken-dictation.ts';

export const feedbackBranch: SpokenBranch = async (dictation) => {
  if (usesLocalApi() || !isFeedbackRequest(dictation.text)) return undefined;
  await dictation.releaseMedia();
  dictation.showFinal('');
  openFeedbackCard('voice');
  return {};
};
