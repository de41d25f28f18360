// The permissions that Google is asked for: no more than each product's tools need.
import type { GoogleProduct } from './catalogue.ts';

const scope = (name: string) => `https://www.googleapis.com/auth/${name}`;

export const GOOGLE_SCOPES: Readonly<Record<GoogleProduct, readonly string[]>> = {
  calendar: [scope('calendar.events')],
  gmail: [scope('gmail.readonly'), scope('gmail.compose')],
  meet: [scope('meetings.space.created'), scope('meetings.space.readonly')],
  docs: [scope('documents')],
  sheets: [scope('spreadsheets')],
  // Only the files that Dorvane made or opened.
  drive: [scope('drive.file')],
};
