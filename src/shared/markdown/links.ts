// Which targets of links may be opened.
import type { InlineRun } from './nodes.ts';

const WEB_ADDRESS = /^https?:\/\/\S+$/i;
const MAIL_ADDRESS = /^mailto:[^\s@]+@[^\s@]+$/i;

/** Only web and mail addresses pass: never script, files or other programs' schemes. */
export function safeHref(target: string): string | null {
  return WEB_ADDRESS.test(target) || MAIL_ADDRESS.test(target) ? target : null;
}

/** For where no picture is shown: its words, which lead to it if it lies on the web. */
export function pictureWords({ src, alt }: Extract<InlineRun, { t: 'image' }>): InlineRun {
  const words: InlineRun = { t: 'text', v: alt };
  const href = safeHref(src);
  return href ? { t: 'link', href, c: [words] } : words;
}
