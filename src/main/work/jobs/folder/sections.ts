// A short hash for each section of a Markdown text, to tell which version of it something drew on.
import { shortHash } from '../../../core/store/digest.ts';
import { linesOf } from './lines.ts';

const HASH_DIGITS = 12;
const HEADING = /^#{2,3} (.+)$/;

export function sectionHashes(text: string): Record<string, string> {
  let lines: string[] = [];
  const sections = [{ name: '(top)', lines }];
  for (const line of linesOf(text)) {
    const heading = HEADING.exec(line)?.[1];
    if (heading) sections.push({ name: heading.trim(), lines: (lines = []) });
    else lines.push(line);
  }
  return Object.fromEntries(
    sections.flatMap((section) => {
      const body = section.lines.join('\n').trim();
      return body ? [[section.name, shortHash(body, HASH_DIGITS)]] : [];
    }),
  );
}
