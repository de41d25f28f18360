// Names the things that two runs may not use at the same time. A tool's `lock` is made with these.
import { asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { ownTool } from '../registry.ts';

const OFFICE_READS = /^(?:read|route|list|probe)$/i;
const OUTLOOK_COMPOSES = /^(?:send|reply|reply-?all|draft)$/i;

/** The same for every spelling of a path that differs only in case and slashes. */
function resourceKeyForPath(path: unknown): string {
  return asString(path)
    .trim()
    .replace(/[\\/]+/g, '/')
    .replace(/\/$/, '')
    .toLowerCase();
}

function firstKey(args: UnknownRecord, names: readonly string[]): string | undefined {
  return names.map((name) => resourceKeyForPath(args[name])).find(Boolean);
}

/** What the call must have to itself, by its tool's own record. */
export function resourceLockFor(tool: string, args: UnknownRecord = {}): string | null {
  const { lock = 'none' } = ownTool(tool) ?? {};
  if (typeof lock === 'function') return lock(args);
  return lock === 'none' ? null : lock;
}

const actionIn = ({ action }: UnknownRecord) => toText(action).trim();

/** The file that the first given argument names. */
export function fileLock(...names: string[]): (args: UnknownRecord) => string | null {
  return (args) => {
    const key = firstKey(args, names);
    return key ? `file:${key}` : null;
  };
}

/** A page of the app's own background browser, or the opening of a new one. */
export function backgroundPageLock({ page, pageId }: UnknownRecord): string {
  return `background-browser:${toText(page ?? pageId) ? `page:${toText(page ?? pageId)}` : 'new'}`;
}

/** The document that a call changes, or the one that is open. */
export function officeLock(app: 'word' | 'excel'): (args: UnknownRecord) => string | null {
  return (args) =>
    OFFICE_READS.test(actionIn(args))
      ? null
      : `office:${firstKey(args, ['path', 'file']) ?? `${app}:active`}`;
}

/** Outlook's one window for writing a mail. */
export function outlookLock(args: UnknownRecord): string | null {
  return OUTLOOK_COMPOSES.test(actionIn(args)) ? 'outlook:compose' : null;
}
