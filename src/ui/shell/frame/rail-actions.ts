// What the rail's buttons and the account menu do.
import { History, MessageSquareHeart, Star, type LucideIcon } from 'lucide-react';
import { WRITE_REVIEW_EVENT } from '../../../shared/feedback/review.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useIsHosted } from '../../kit/data/use-local-set-up.ts';
import { phrase } from '../../kit/language/phrase.ts';

interface RailAction {
  label: string;
  icon: LucideIcon;
  /** `button` is what was pressed. */
  run: (button: Element) => void;
}

export function openFeedback(): void {
  dorvane.feedback
    .open()
    .catch((error: unknown) => console.warn('[feedback] could not open the card:', error));
}

/** The window's frame is as wide at each side, and the rest of its height is the title bar. */
function onScreen(element: Element): Rect {
  const { x, y, width, height } = element.getBoundingClientRect();
  const side = (window.outerWidth - window.innerWidth) / 2;
  const top = window.outerHeight - window.innerHeight - side;
  return { x: window.screenX + side + x, y: window.screenY + top + y, width, height };
}

function toggleSessions(button: Element): void {
  dorvane.sessions
    .toggle(onScreen(button))
    .catch((error: unknown) => console.warn('[sessions] could not open the list:', error));
}

const feedback: RailAction = {
  label: phrase('Give feedback'),
  icon: MessageSquareHeart,
  run: openFeedback,
};

const review: RailAction = {
  label: phrase('Write a review'),
  icon: Star,
  run: () => void window.dispatchEvent(new Event(WRITE_REVIEW_EVENT)),
};

const sessions: RailAction = {
  label: phrase('Past sessions'),
  icon: History,
  run: toggleSessions,
};

/** Without a hosted service nobody would read a review. */
export const useRailActions = (): readonly RailAction[] =>
  useIsHosted() ? [feedback, review, sessions] : [sessions];
export const useAccountMenuActions = (): readonly RailAction[] =>
  useIsHosted() ? [sessions, review] : [sessions];
