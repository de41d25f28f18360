// What the Watch window shows of the agent's own browser.
import type { Sayable } from '../language/said.ts';

/** Who drives the browser: a job, off the screen, or the user, in front of them. */
export type BrowserMode = 'job' | 'user';

interface WatchedPage {
  id: number;
  title: string;
  url: string;
  /** Who works on the page: the label of a task, in its own words, or a text of the program. */
  driver: Sayable;
}

export interface WatchState {
  /** Null while the browser is not running. */
  mode: BrowserMode | null;
  /** The page that is shown. */
  selected: number | null;
  pages: WatchedPage[];
}

export interface WatchFrame {
  page: number;
  at: number;
  /** A JPEG. */
  dataUrl: string;
}

export interface TakeOverAnswer {
  ok: boolean;
  /** For the user, when it could not be done. */
  reason?: string;
}
