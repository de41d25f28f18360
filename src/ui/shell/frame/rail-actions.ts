// What the rail's buttons and the account menu do. An action whose feature is not built is not offered.
import { History, MessageSquareHeart, Star, type LucideIcon } from 'lucide-react';
import { WRITE_REVIEW_EVENT } from '../../../shared/feedback/review.ts';
import { dorvane } from '../../kit/bridge.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { goTo } from '../route.ts';
import { FRAME_VIEWS } from '../../app/frame-views.ts';
import { WINDOW_VIEWS } from '../../app/windows.ts';

interface RailAction {
  label: string;
  icon: LucideIcon;
  offered: boolean;
  run: () => void;
}

export function openFeedback(): void {
  if (!WINDOW_VIEWS.feedback) return goTo('settings/help');
  dorvane.feedback
    .open()
    .catch((error: unknown) => console.warn('[feedback] could not open the card:', error));
}

function toggleSessions(): void {
  dorvane.sessions
    .toggle()
    .catch((error: unknown) => console.warn('[sessions] could not open the list:', error));
}

const feedback: RailAction = {
  label: phrase('Send feedback'),
  icon: MessageSquareHeart,
  offered: WINDOW_VIEWS.feedback !== undefined,
  run: openFeedback,
};

const review: RailAction = {
  label: phrase('Write a review'),
  icon: Star,
  offered: FRAME_VIEWS.ReviewPrompt !== undefined,
  run: () => void window.dispatchEvent(new Event(WRITE_REVIEW_EVENT)),
};

const sessions: RailAction = {
  label: phrase('Past sessions'),
  icon: History,
  offered: WINDOW_VIEWS.sessions !== undefined,
  run: toggleSessions,
};

export const RAIL_ACTIONS = [feedback, review, sessions].filter((action) => action.offered);
export const ACCOUNT_MENU_ACTIONS = [sessions, review].filter((action) => action.offered);
