// Texts that go to and come from outside services.
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const ENTITIES: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', '#39': "'", amp: '&' };

/** For comparing what was written with what a service reads back. */
export function folded(text: string): string {
  return collapseSpaces(text).toLowerCase();
}

export function holds(haystack: string, needle: string): boolean {
  const wanted = folded(needle);
  return wanted !== '' && folded(haystack).includes(wanted);
}

export function clip(text: string, limit: number): string {
  const kept = cutText(text, limit);
  return kept === text ? text : `${kept}… [${text.length - kept.length} more characters]`;
}

/** The longest mail that is shown whole in a list, and what all of a list may take, so that none of it is cut off. */
const LISTED_MAIL_CHARS = 1500;
const MAIL_LIST_CHARS = 5000;
const BEGINNING_CHARS = 160;

/** A short mail is shown whole in a list, which costs less than the call that would read it. */
export function fitsInList(text: string, mails: number): boolean {
  return text.length <= Math.min(LISTED_MAIL_CHARS, Math.max(BEGINNING_CHARS, MAIL_LIST_CHARS / mails));
}

/** How any other begins. What matters may stand further down, so the reader is told that there is more. */
export function beginningOfMail(text: string): string {
  return text && `${cutText(text, BEGINNING_CHARS)}… (the mail goes on; read it whole)`;
}

/** Removes each stretch from an `open` to the next `close`. A mail can hold thousands that never close, so it reads on. */
function cutOut(text: string, open: RegExp, close: RegExp): string {
  let kept = '';
  let at = 0;
  for (;;) {
    open.lastIndex = at;
    const start = open.exec(text)?.index;
    close.lastIndex = start ?? 0;
    if (start === undefined || !close.test(text)) return kept + text.slice(at);
    kept += text.slice(at, start);
    at = close.lastIndex;
  }
}

export function htmlToText(html: string): string {
  const visible = cutOut(cutOut(html, /<script\b/gi, /<\/script\s*>/gi), /<style\b/gi, /<\/style\s*>/gi);
  const broken = visible.replace(/<br\s*\/?>/gi, '\n').replace(/<\/(?:p|div|li|tr|h[1-6])\s*>/gi, '\n');
  return cutOut(broken, /</g, />/g)
    .replace(/&(nbsp|lt|gt|quot|#39|amp);/g, (_entity, name: string) => ENTITIES[name] ?? '')
    .replace(/[ \t]{2,}|\t/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function sizeText(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '';
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 ** 2) return `${Math.round(bytes / 1024)} KB`;
  return `${(bytes / 1024 ** 2).toFixed(1)} MB`;
}
