// Cuts what a service's tool answers into passages that an answer can cite.
import { type AskService, SERVICE_LABELS } from '../../../../shared/ask/services.ts';
import { cutText, firstLine } from '../../../../shared/text/cut.ts';

const MAX_PER_SERVICE = 6;
export const MAX_PASSAGE_CHARS = 900;
const MAX_TITLE = 100;

const NOTHING = [
  /^(?:FAILED|NOT CONNECTED|REFUSED)\b/i,
  /^(?:Nothing found|Nothing in \S+ matches|No mail |No events )/i,
];
const ITEM = /^-\s+/;
const ADDRESS = /https?:\/\/[^\s)\]"'<>]+/;
const QUOTED = /"([^"]{2,120})"/;

export interface AppPassage {
  service: AskService;
  /** "src:gmail-2". The number counts within the service. */
  key: string;
  title: string;
  text: string;
  /** The first web address in it. */
  url: string | null;
}

function itemsOf(text: string): string[] {
  const lines = text.split(/\r?\n/);
  if (!lines.some((line) => ITEM.test(line.trimStart()))) return [text];
  const items: string[] = [];
  for (const line of lines) {
    if (ITEM.test(line)) items.push(line.replace(ITEM, ''));
    else if (line.trim() && items.length > 0) items.push(`${items.pop() ?? ''}\n${line.trim()}`);
  }
  return items;
}

function titleOf(item: string, service: AskService): string {
  const line = firstLine(item);
  const plain = line.replace(ADDRESS, '').trim().replace(/\s—$/, '').trim();
  return QUOTED.exec(line)?.[1] ?? (cutText(plain, MAX_TITLE) || SERVICE_LABELS[service]);
}

export function passagesFrom(service: AskService, answer: string, max = MAX_PER_SERVICE): AppPassage[] {
  const text = answer.trim();
  if (!text || NOTHING.some((pattern) => pattern.test(text))) return [];
  return itemsOf(text)
    .slice(0, max)
    .map((item, at) => ({
      service,
      key: `src:${service}-${at + 1}`,
      title: titleOf(item, service),
      text: cutText(item, MAX_PASSAGE_CHARS),
      url: ADDRESS.exec(item)?.[0] ?? null,
    }));
}

/** Numbers the passages of each service from 1. */
export function numberPassages(passages: readonly AppPassage[]): AppPassage[] {
  const counts = new Map<AskService, number>();
  return passages.map((passage) => {
    const number = (counts.get(passage.service) ?? 0) + 1;
    counts.set(passage.service, number);
    return { ...passage, key: `src:${passage.service}-${number}` };
  });
}
