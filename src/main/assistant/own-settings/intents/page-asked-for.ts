// "Open my notes", «افتح الملاحظات»: a page of Dorvane's own that can be shown without asking a model.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import type { PageAskedFor } from '../../agent-voice/slots.ts';
import { nameOpenedInArabic } from '../../commands/recognise/prepare.ts';
import { resolvePage } from '../pages.ts';
import { requestPatterns } from './patterns.ts';

const SHOWS_IN_ARABIC = new RegExp(`^${anySpelling('(?:اعرض|ارني|وريني)')}(?: لي)? `);

function nameIn(request: string): string | undefined {
  const shows = [requestPatterns().opens, SHOWS_IN_ARABIC].find((verb) => verb.test(request));
  return shows ? request.replace(shows, '').trim() : nameOpenedInArabic(request);
}

export function pageAskedFor(sentence: string): PageAskedFor | undefined {
  const is = requestPatterns();
  const request = sentence.trim().replace(/[.!?؟]+$/, '');
  const name = nameIn(request.replace(is.leadIn, '').replace(is.leadOut, ''))?.replace(/^(?:the|my) /i, '');
  const page = name && resolvePage(name);
  return page ? { name, title: page.title, route: page.route } : undefined;
}
