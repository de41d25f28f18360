// The rules that every part of a job applies to its texts.
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const LINK = /https?:\/\/[^\s)>\]"']+/g;

export function oneLine(text: string | null | undefined, limit = 600): string {
  return cutText(collapseSpaces(text ?? ''), limit);
}

/** Of a milestone, whose title is all that its run is told to do. */
export const INSTRUCTION_CHARS = 4000;

/** An instruction as lists and status lines name it. */
export const inShort = (instruction: string) => cutWithEllipsis(instruction, 160);

/** For comparing. Addresses and links stay in one piece. */
export function normalise(text: string): string {
  return collapseSpaces(text.toLowerCase().replace(/[^\p{L}\p{N}@.:/ ]+/gu, ' '));
}

export function linksIn(text: string): string[] {
  return text.match(LINK) ?? [];
}

/** A heading with a list under it; nothing when the list is empty. */
export function listUnder(heading: string, items: readonly string[]): string {
  return items.length === 0 ? '' : [heading, ...items.map((item) => `- ${item}`)].join('\n');
}
