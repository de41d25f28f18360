// What each Google product lets the agent do, and where Google's data goes. The user reads this before agreeing.
import type { GoogleProduct } from './catalogue.ts';
import { GOOGLE_SCOPES } from './google-scopes.ts';

export const PERMISSIONS_PAGE = 'https://myaccount.google.com/permissions';

/** In the order of display. */
export const GOOGLE_DATA_USE = {
  method:
    'Dorvane only connects to Google the official way, with the permission you gave. It never asks for your Google password.',
  stored:
    "Dorvane's server keeps the permission Google gave (encrypted) and the address of the account. It does not keep your emails, events, documents, files or transcripts: they pass through to answer you and are not written to Dorvane's database, files or logs.",
  ai: 'When a request needs Google data, the part it needs is sent to a third-party AI provider to produce the answer. It is not used to train AI models, by Dorvane or by the provider.',
  device: 'Answers stay in your history on this computer, where you can delete them.',
  idle: 'If you do not use a Google account for 180 days, Dorvane revokes its access at Google and deletes the permission.',
  disconnect: `Disconnect removes Dorvane's access at Google and deletes the stored permission at once. You can also remove Dorvane at ${PERMISSIONS_PAGE}.`,
} as const;

/** The same behind the local API. The provider is the user's own, and only they know what it does with their data. */
export const LOCAL_DATA_USE = {
  stored:
    'The permission that Google gave stays encrypted on this computer, with the address of the account. Nothing lies between this computer and Google.',
  ai: 'When a request needs Google data, the part it needs is sent to the AI provider that you set up, under its own terms.',
} as const;

export interface GoogleAccess {
  id: GoogleProduct;
  label: string;
  /** One short line. */
  enables: string;
  reads: string;
  /** Empty when it changes nothing. */
  changes: readonly string[];
  asksFirst: readonly string[];
  withoutAsking: readonly string[];
  never: string;
  limits: string;
  scopes: readonly string[];
}

export const GOOGLE_ACCESS: readonly GoogleAccess[] = [
  {
    id: 'calendar',
    label: 'Google Calendar',
    enables: 'Sees your events, finds free time, and adds or changes events.',
    reads: 'The events of your main calendar: their times, places, notes and guests.',
    changes: ['Events on your main calendar'],
    asksFirst: ['Adding an event', 'Changing an event', 'Deleting an event'],
    withoutAsking: ['Reading events', 'Finding free time'],
    never: 'It never touches your other calendars or their sharing.',
    limits: 'It looks for free time at most 31 days ahead.',
    scopes: GOOGLE_SCOPES.calendar,
  },
  {
    id: 'gmail',
    label: 'Gmail',
    enables: 'Searches and reads your mail, writes drafts, and sends.',
    reads: 'The messages that a search finds, and the attachments that you ask for.',
    changes: ['Drafts', 'Messages you send'],
    asksFirst: ['Sending a message', 'Replying to a message'],
    withoutAsking: ['Searching and reading', 'Saving a draft'],
    never: 'It never deletes, moves or labels your mail.',
    limits: 'It lists at most 25 messages at once.',
    scopes: GOOGLE_SCOPES.gmail,
  },
  {
    id: 'meet',
    label: 'Google Meet',
    enables: 'Makes meeting links, and reads what was said in past meetings.',
    reads: 'Your past meetings, and the transcripts that Google made of them.',
    changes: ['New meeting links'],
    asksFirst: [],
    withoutAsking: ['Reading past meetings', 'Making a meeting link'],
    never: 'It never joins or records a meeting through this connection.',
    limits: 'Google makes transcripts only on some Workspace plans.',
    scopes: GOOGLE_SCOPES.meet,
  },
  {
    id: 'docs',
    label: 'Google Docs',
    enables: 'Reads your documents, writes new ones and adds to them.',
    reads: 'The documents that you name or link to.',
    changes: ['New documents', 'The end of a document that you name'],
    asksFirst: ['Writing to a document'],
    withoutAsking: ['Reading a document'],
    never: 'It never deletes a document.',
    limits: 'It reads the first 20,000 characters of a document.',
    scopes: GOOGLE_SCOPES.docs,
  },
  {
    id: 'sheets',
    label: 'Google Sheets',
    enables: 'Reads your spreadsheets, adds rows and changes cells.',
    reads: 'The spreadsheets that you name or link to.',
    changes: ['New spreadsheets', 'Rows and cells that you name'],
    asksFirst: ['Adding rows', 'Changing cells'],
    withoutAsking: ['Reading a spreadsheet'],
    never: 'It never deletes a spreadsheet.',
    limits: 'It reads the first 200 rows unless you name others.',
    scopes: GOOGLE_SCOPES.sheets,
  },
  {
    id: 'drive',
    label: 'Google Drive',
    enables: 'Finds and shares the files that Dorvane made or opened.',
    reads: 'The names and dates of the files that Dorvane made or opened.',
    changes: ['Who can see such a file'],
    asksFirst: ['Sharing a file'],
    withoutAsking: ['Listing those files'],
    never: 'It never sees the rest of your Drive.',
    limits: 'It lists at most 100 files at once.',
    scopes: GOOGLE_SCOPES.drive,
  },
];

export function googleAccessFor(id: string): GoogleAccess | null {
  return GOOGLE_ACCESS.find((entry) => entry.id === id) ?? null;
}
