// Texts that go to and come from outside services.
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { decodeHtml } from '../../../core/net/decode-html.ts';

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

/** How much of a mail a list shows. */
export const LISTED_MAIL_CHARS = 160;

/** How a longer one begins. What matters may stand further down, so the reader is told that there is more. */
export function beginningOfMail(text: string): string {
  return text && `${cutText(text, LISTED_MAIL_CHARS)}… (the mail goes on; read it whole)`;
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
  return decodeHtml(cutOut(broken, /</g, />/g))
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
