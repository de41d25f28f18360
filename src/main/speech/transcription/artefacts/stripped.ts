// What the artefact filters answer, and the tidying of the gaps that they leave.
import { closeUpMarks } from '../../../../shared/text/spacing.ts';

export interface Stripped {
  text: string;
  /** What was cut, in the order found. */
  removed: string[];
}

/** The text with a blank in place of every match, each of which is added to `removed`. */
export function cutMatches(text: string, pattern: RegExp, removed: string[]): string {
  return text.replace(pattern, (match) => {
    if (match.trim()) removed.push(match.trim());
    return ' ';
  });
}

export function closeGaps(text: string): string {
  return closeUpMarks(text.replace(/[ \t]{2,}/g, ' ')).replace(/[,;:](?=[,.!?;:])/g, '');
}
