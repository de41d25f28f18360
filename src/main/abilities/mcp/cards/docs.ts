// One sentence about a server from the documentation that its site publishes.
import { attribute, tagsOf } from '../../documents/formats/xml.ts';
import { readUpTo } from '../../../core/net/read-body.ts';
import { outsideFetch } from '../outside-fetch.ts';
import { type Docs, oneLine } from './card-text.ts';

const TIMEOUT_MS = 4000;
const MAX_CHARS = 65_536;
const MAX_ADDRESSES = 3;
const MAX_SUMMARY = 400;
const MIN_PARAGRAPH = 20;

const secureOrigin = (address: string | null | undefined) => {
  const url = URL.parse(address ?? '');
  return url?.protocol === 'https:' ? [url.origin] : [];
};

export function docsCandidates(site: string | null, serverUrl?: string): string[] {
  const texts = [...secureOrigin(site), ...secureOrigin(serverUrl)].map((origin) => `${origin}/llms.txt`);
  const home = secureOrigin(site).map((origin) => `${origin}/`);
  return [...new Set([...texts, ...home])].slice(0, MAX_ADDRESSES);
}

function metaDescription(html: string): string {
  const tags = [...tagsOf(html)].filter(({ name }) => name.toLowerCase() === 'meta');
  const content = (key: string, value: string) =>
    tags.filter((tag) => attribute(tag, key).toLowerCase() === value).map((tag) => attribute(tag, 'content'));
  return (
    [...content('name', 'description'), ...content('property', 'og:description')].find(
      (text) => text.length >= 10,
    ) ?? ''
  );
}

/** What ends a paragraph and is no part of one: an empty line, a heading, a task, a code fence. */
const BREAK = /^(?:$|#{1,6}\s|[-*]\s*\[|```)/;

function firstParagraph(markdown: string): string {
  const paragraphs = [''];
  for (const line of markdown.split(/\r?\n/).map((text) => text.trim())) {
    if (BREAK.test(line)) paragraphs.push('');
    else paragraphs.push(`${paragraphs.pop() ?? ''} ${line.replace(/^>\s*/, '')}`);
  }
  const plain = paragraphs.map((paragraph) =>
    paragraph
      .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
      .replace(/[*_`]/g, '')
      .trim(),
  );
  return plain.find((paragraph) => paragraph.length >= MIN_PARAGRAPH) ?? '';
}

export function docsSummary(text: string): string {
  const isPage = /<(?:html|head)[\s>]/i.test(text);
  return oneLine(isPage ? metaDescription(text) : firstParagraph(text), MAX_SUMMARY);
}

/** Empty when no site has any. Never rejects. */
export async function readDocs(site: string | null, serverUrl?: string): Promise<Docs> {
  for (const address of docsCandidates(site, serverUrl)) {
    try {
      const response = await outsideFetch(address, {
        headers: { accept: 'text/plain, text/markdown, text/html;q=0.8' },
        signal: AbortSignal.timeout(TIMEOUT_MS),
      });
      const text = response.ok ? docsSummary((await readUpTo(response, MAX_CHARS)).toString('utf8')) : '';
      if (text) return { text, from: address };
    } catch {
      // The next one may answer.
    }
  }
  return { text: '', from: null };
}
