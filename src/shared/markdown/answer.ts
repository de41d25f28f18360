// The web addresses in an answer.
import { isWebLink } from '../text/web-link.ts';

const DOMAINS = `com org net io ai co dev app gov edu int mil uk us ca de fr es it nl se no dk fi pl ru cn jp kr in
  au nz br mx ar za eg sa ae tr ch at be pt gr ie cz info biz me tv cc xyz tech online site shop blog cloud news`;
/** The last are marks that keep an address apart from the Arabic around it. */
const ADDRESS_CHARACTER = String.raw`[^\s<>()[\]{}"'\u2066-\u2069]`;
// Labels are bounded as real host names are, which keeps the search linear on a long word.
const LABEL = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?';
const BARE_HOST = String.raw`(?<![a-z0-9])(?:${LABEL}\.){1,32}(?:${DOMAINS.split(/\s+/).join('|')})\b`;
const ADDRESS = new RegExp(
  String.raw`(?:https?://|www\.)${ADDRESS_CHARACTER}+|${BARE_HOST}(?:/${ADDRESS_CHARACTER}*)?`,
  'gi',
);
const SENTENCE_PUNCTUATION = /[.,;:!?»]/;

export interface LinkRun {
  text: string;
  /** Null for plain text. */
  href: string | null;
}

/** The runs, joined, give the text back. */
export function linkify(source: string | null | undefined): LinkRun[] {
  const text = source ?? '';
  const runs: LinkRun[] = [];
  let done = 0;
  for (const match of text.matchAll(ADDRESS)) {
    let end = match.index + match[0].length;
    while (SENTENCE_PUNCTUATION.test(text.charAt(end - 1))) end--;
    const link = text.slice(match.index, end);
    if (match.index > done) runs.push({ text: text.slice(done, match.index), href: null });
    runs.push({ text: link, href: isWebLink(link) ? link : `https://${link}` });
    done = end;
  }
  if (done < text.length) runs.push({ text: text.slice(done), href: null });
  return runs;
}
