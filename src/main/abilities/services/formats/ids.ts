// The user names things in a service by a link, an id or a path. These read the exact id that its API wants.
import { str } from '../../connections/services/arguments.ts';
import { refusal, type Refusal } from '../../connections/services/refusal.ts';

/** The id in a link, or the whole text, when that has the form of one. */
function idReader(link: RegExp | null, form: RegExp): (value: unknown) => string | null {
  return (value) => {
    const text = str(value).trim();
    const id = link?.exec(text)?.[1] ?? text;
    return form.test(id) ? id : null;
  };
}

/** A link copied from a second account has its number in it: "/document/u/1/d/…". */
export const googleFileId = idReader(
  /(?:\/(?:document|spreadsheets|file|presentation)(?:\/u\/\d+)?\/d\/|\/open\?id=)([\w-]{1,200})/,
  /^[\w-]{20,200}$/,
);
export const trelloId = idReader(/\btrello\.com\/[bc]\/([a-z\d]{1,24})/i, /^[a-z\d]{8,24}$/i);
export const figmaKey = idReader(
  /\bfigma\.com\/(?:file|design|board|proto|slides)\/([a-z\d]{1,64})/i,
  /^[a-z\d]{10,64}$/i,
);
export const numericId = idReader(null, /^\d{1,30}$/);
export const airtableBase = idReader(/(app[a-z\d]{10,24})/i, /^app[a-z\d]{10,24}$/i);

const clickupId = idReader(/\bclickup\.com\/t\/(?:\d+\/)?([\w-]{1,40})/i, /^[\w-]{1,40}$/);
export function clickupTask(value: unknown): string | null {
  return clickupId(str(value).trim().replace(/^#/, ''));
}

const jiraId = idReader(
  /(?:\/browse\/|\/issues\/|[?&]selectedIssue=)([a-z]\w{0,30}-\d{1,9})/i,
  /^[a-z]\w{0,30}-\d{1,9}$/i,
);
export function jiraKey(value: unknown): string | null {
  const text = str(value);
  // A board's link can name the issue that is open besides the one that is browsed.
  const browsed = text.indexOf('/browse/');
  return jiraId(browsed < 0 ? text : text.slice(browsed))?.toUpperCase() ?? null;
}

export function jiraProject(value: unknown): string | null {
  const text = str(value).trim();
  return /^[a-z]\w{0,30}$/i.test(text) ? text.toUpperCase() : null;
}

export function notionId(value: unknown): string | null {
  const [, ...groups] =
    /([\da-f]{8})([\da-f]{4})([\da-f]{4})([\da-f]{4})([\da-f]{12})(?:[?#].*)?$/i.exec(
      str(value).trim().replaceAll('-', ''),
    ) ?? [];
  return groups.length > 0 ? groups.join('-').toLowerCase() : null;
}

const MAX_TABLE_NAME = 200;

export function airtableTable(value: unknown): string | Refusal {
  const text = str(value).trim();
  if (!text) return refusal('"table" is required — its name or id (see airtable.records tables)');
  const [, linked] = /\/(tbl[a-z\d]{10,24})(?:[/?]|$)/i.exec(text) ?? [];
  if (linked) return linked;
  if (/[/\\]/.test(text) || text.length > MAX_TABLE_NAME)
    return refusal('"table" must be a table\'s name or id, not a path');
  return encodeURIComponent(text);
}

/** With `root`, nothing at all names the top folder, which Dropbox calls the empty path. */
export function dropboxPath(value: unknown, { root = false } = {}): string | Refusal {
  const path = str(value)
    .trim()
    .replace(/(?<!\/)\/+$/, '');
  if (!path) return root ? '' : refusal('"path" is required — like "/Documents/notes.txt"');
  if (path.includes('\\')) return refusal('"path" uses / between folders, like "/Documents/notes.txt"');
  if (path.split('/').some((part) => part === '.' || part === '..'))
    return refusal('"path" must be a plain path inside Dropbox');
  return path.startsWith('/') ? path : `/${path}`;
}
