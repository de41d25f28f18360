// Compares a song's title with what a player says it plays, or writes on its buttons.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';

const BRACKETED = /\([^)]*\)|\[[^\]]*\]/g;
const VERSION =
  /(?<![\p{L}\p{N}_])(?:remaster|remastered|live|radio edit|feat|ft|official|video|audio)(?![\p{L}\p{N}_]).*$/isu;

function titleKey(title: string): string {
  return lettersAndDigits(title.replace(BRACKETED, ' ').replace(VERSION, ''));
}

export function sameTrack(one: string, other: string): boolean {
  const [first, second] = [titleKey(one), titleKey(other)];
  return first !== '' && second !== '' && (first.startsWith(second) || second.startsWith(first));
}
