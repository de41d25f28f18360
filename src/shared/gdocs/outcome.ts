// What came of saving to Google Docs or of opening a document there, as the pages and the agent are told.
import type { Sayable } from '../language/said.ts';

/** The braces are filled with the outcome's `values` where it is shown, after translation. */
export const GDOCS_TEXT = {
  saved: 'Saved to Google Docs as "{title}".',
  added: 'Added to "{title}" in Google Docs.',
  savedUnconfirmed:
    'Saved to Google Docs as "{title}", but reading it back did not show all of it. Open it to check.',
  connectOpened:
    "Google Docs isn't connected yet. Google's page is open in your browser: allow Dorvane there, then try again.",
  connectPending:
    "Google Docs isn't connected yet. Finish connecting on Google's page in your browser, then try again.",
  connectFailed:
    "Google Docs isn't connected yet. Open Integrations and connect Google Docs, then try again.",
  signIn: 'Sign in to Dorvane first, then connect Google Docs.',
  empty: "There's nothing to save yet.",
  docEmpty: '"{title}" is empty.',
  notFoundNamed:
    'No Google Doc called "{name}" that Dorvane can see. Google shows Dorvane only the docs it saved or opened. Paste the doc\'s link instead.',
  notFoundAny: "Dorvane hasn't saved or opened any Google Docs yet. Paste a doc's link instead.",
  notOpened:
    "That Google Doc couldn't be opened. Check the link, and that your connected Google account can see it.",
  failed: "Google Docs didn't take it. Try again in a moment.",
  refused: "Google Docs didn't take it. Google says:",
  reading: 'Reading "{title}" aloud.',
  readyToRead: '"{title}" is open in the reader. Press play to start.',
};

export interface FormattingOutline {
  headings: number;
  listItems: number;
  bold: number;
  tables: number;
  highlights: number;
}

export interface GoogleDocFailure {
  ok: false;
  reason: 'not-signed-in' | 'not-connected' | 'not-found' | 'empty' | 'failed';
  message: string;
  values?: Record<string, string>;
  /** For showing beside the message. A plain text is the service's own words. */
  detail?: Sayable;
  url?: string;
  /** Google's consent page was opened just now. */
  connectOpened?: true;
}

interface OpenedDoc {
  ok: true;
  message: string;
  values: Record<string, string>;
  id: string;
  url: string;
  title: string;
}

interface SavedDoc extends OpenedDoc {
  /** It went to the end of a document that was there. */
  appended: boolean;
  /** Reading the document back showed all of the text. */
  confirmed: boolean;
  formatting?: FormattingOutline;
}

interface FoundDoc extends OpenedDoc {
  text: string;
  /** Left out when it was not to be read aloud. */
  started?: boolean;
}

export type SaveOutcome = SavedDoc | GoogleDocFailure;
export type FindOutcome = FoundDoc | GoogleDocFailure;
