// Desktop notifications.
import type { Direction } from '../shared/language/interface-text.ts';

export interface Notice {
  title: string;
  body: string;
  silent?: boolean;
  /** Nobody waits for it. The system takes every notice away after a moment, and where there is none, this one goes too. */
  isPassing?: boolean;
  /**
   * Somebody relies on it: it stays in view until it is pressed or closed. Where the system shows no notices, the host
   * shows this one itself, so it needs no `isSupported`.
   */
  staysUntilAnswered?: boolean;
  /** The notice as Windows' own toast document, which can have buttons. Hosts elsewhere show the title and the body. */
  toastXml?: string;
  onClick?: () => void;
  /** The system took the notice and then could not show it. Only Windows tells. */
  onFailed?: (reason: string) => void;
}

export interface Notifications {
  isSupported(): boolean;
  /** The answer takes the notice away again, and does nothing once it has gone. */
  show(notice: Notice): () => void;
  /** How the pages run now. A notice that the host shows itself stands where their lines end, away from their navigation. */
  followDirection(direction: () => Direction): void;
}
