// What passes between the feedback card's page and the main process.
import type { FeedbackTag, FeedbackTrigger } from './report.ts';

export interface FeedbackShow {
  trigger: FeedbackTrigger;
  uiLanguage: 'en' | 'ar';
  hotkey: string;
  hotkeyMode: 'toggle' | 'hold';
  canScreenshot: boolean;
  /** The run that the card asks about. */
  runId: string | null;
  /** What that run was asked for. It is shown, and not sent. */
  task: string;
  /** The program asked by itself. */
  automatic: boolean;
}

export interface CardInput {
  text: string;
  tag: FeedbackTag | null;
  screenshot: boolean;
}

/** "queued": kept until the user has signed in and agreed. */
export type SentCode = 'sent' | 'sent-without-screenshot' | 'queued';

export type CardSendResult =
  | { ok: true; code: SentCode }
  | { ok: false; code: 'empty' | 'signed-out' | 'not-saved' };

export type DictateResult = 'started' | 'stopped' | 'refused';
