// Bridge handlers of the feedback card.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { DictateResult } from '../../../../shared/feedback/card.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { isActive } from '../../../core/lifecycle/activity.ts';
import { neverAskAgain } from './asking.ts';
import {
  cardWindow,
  currentPresentation,
  hideCard,
  noteCardTouched,
  openFeedbackCard,
  setCardHeight,
} from './card-window.ts';
import { sendFromCard } from './send.ts';
import { cardDictation } from './slots.ts';

function acknowledged(...steps: (() => void)[]): () => boolean {
  return () => {
    for (const step of steps) step();
    return true;
  };
}

function dictateIntoCard(): DictateResult {
  const card = cardWindow();
  if (!card || !cardDictation.current) return 'refused';
  // The words land wherever the keyboard is.
  if (!card.isFocused()) card.bringForward();
  return cardDictation.current.toggleDictation();
}

export function installFeedbackCard(): void {
  handle('feedback:open', acknowledged(openFeedbackCard));
  handle('feedback:card-current', () => currentPresentation()?.show ?? null);
  handle('feedback:card-send', sendFromCard);
  handle('feedback:card-later', acknowledged(hideCard));
  handle('feedback:card-never', acknowledged(neverAskAgain, hideCard));
  handle('feedback:card-touched', acknowledged(noteCardTouched));
  handle('feedback:card-height', (height) => isFiniteNumber(height) && setCardHeight(height));
  handle('feedback:card-dictate', dictateIntoCard);
  handle('feedback:card-dictating', () => isActive('dictationRequested', 'recording', 'handsFree'));
}
