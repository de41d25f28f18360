// Whether what happened is what a trigger waits for.
import type { Trigger, TriggerOf } from '../../../../shared/jobs/trigger.ts';
import { answersTo } from '../../../../shared/language/names.ts';
import { holdsPhrase } from '../../../../shared/language/search.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { shortHash } from '../../../core/store/digest.ts';

export interface Toast {
  app: string;
  title: string;
  body: string;
}

export interface PageEvent {
  url: string;
  title: string;
  kind: 'title' | 'load';
}

// Each also ends with the page, so that one which is never closed is not searched again from every opening.
const SCRIPT = /<script\b.*?(?:<\/script\s*>|$)/;
const STYLE = /<style\b.*?(?:<\/style\s*>|$)/;
const COMMENT = /<!--.*?(?:-->|$)/;
const UNSEEN = new RegExp([SCRIPT, STYLE, COMMENT].map(({ source }) => source).join('|'), 'gis');
const TAG = /<[^<>]*>/g;

export function pageText(html: string): string {
  return collapseSpaces(html.replace(UNSEEN, ' ').replace(TAG, ' ').replaceAll('&nbsp;', ' '));
}

export function hashPage(html: string): string {
  return shortHash(pageText(html));
}

/** The watched page, or one below it. */
function samePage(watchUrl: string, url: string): boolean {
  const [watched, seen] = [URL.parse(watchUrl), URL.parse(url)];
  if (!watched || !seen) return false;
  const site = ({ hostname }: URL) => hostname.replace(/^www\./, '');
  return (
    site(watched) === site(seen) && `${seen.pathname}/`.startsWith(`${trimEndOf(watched.pathname, /\//)}/`)
  );
}

export function matchesPageEvent({ url, match }: TriggerOf<'page'>, event: PageEvent): boolean {
  if (!samePage(url, event.url)) return false;
  if (match) return [event.title, event.url].some((text) => holdsPhrase(text, match));
  return event.kind === 'title' && event.title.trim() !== '';
}

export function matchesNotification(trigger: Trigger, toast: Toast): boolean {
  if (trigger.kind !== 'notification') return false;
  // "whatsapp" is "WhatsApp Desktop", and not "WhatsAppBeta".
  if (trigger.app && !answersTo(toast.app, trigger.app)) return false;
  return !trigger.match || holdsPhrase(`${toast.title} ${toast.body}`, trigger.match);
}
