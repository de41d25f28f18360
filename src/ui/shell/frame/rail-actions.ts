// What the rail's buttons and the account menu do. An action whose feature is not built is not offered.
import { History, MessageSquareHeart, Star, type LucideIcon } from 'lucide-react';
import { WRITE_REVIEW_EVENT } from '../../../shared/feedback/review.ts';
import { dorvane } from '../../kit/bridge.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { goTo } from '../route.ts';
import { shellViews } from '../views.ts';

interface RailAction {
  label: string;
  icon: LucideIcon;
  offered: () => boolean;
  run: () => void;
}

export function openFeedback(): void {
  if (!shellViews().windows.feedback) return goTo('settings/help');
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
  offered: () => shellViews().windows.feedback !== undefined,
  run: openFeedback,
};

const review: RailAction = {
  label: phrase('Write a review'),
  icon: Star,
  offered: () => shellViews().frame.ReviewPrompt !== undefined,
  run: () => void window.dispatchEvent(new Event(WRITE_REVIEW_EVENT)),
};

const sessions: RailAction = {
  label: phrase('Past sessions'),
  icon: History,
  offered: () => shellViews().windows.sessions !== undefined,
  run: toggleSessions,
};

export function railActions(): RailAction[] {
  return [feedback, review, sessions].filter((action) => action.offered());
}

export function accountMenuActions(): RailAction[] {
  return [sessions, review].filter((action) => action.offered());
}
