// What a host tells a page in the user's own browser, where the program has no display. It comes as an event of the
// window, since the program behind the bridge may have ended.

/** The page's connection has ended. How stands on the root element. */
export const DISCONNECTED_EVENT = 'dorvane:disconnected';
export const DISCONNECTED_ATTRIBUTE = 'data-disconnected';

/**
 * "ended": the program has. "elsewhere": another tab has taken the page's place. "refused": the address is that of an
 * earlier start.
 */
export const DISCONNECTIONS = ['ended', 'elsewhere', 'refused'] as const;
export type Disconnection = (typeof DISCONNECTIONS)[number];

/** The page shows notices from now on. Those that came before are told then. */
export const SHOWS_NOTICES_EVENT = 'dorvane:shows-notices';

/** A notification, which only the page can show. */
export const NOTICE_EVENT = 'dorvane:notice';

export interface VisitorNotice {
  id: number;
  title: string;
  body: string;
  silent: boolean;
  /** It goes by itself after a moment. */
  isPassing: boolean;
  /** It was answered elsewhere, and goes. */
  isOver: boolean;
}

/** The page's answer: the user has closed the notice, or pressed it, which leads on. */
export const NOTICE_ANSWER_EVENT = 'dorvane:notice-answer';

export interface NoticeAnswer {
  id: number;
  isPressed: boolean;
}
