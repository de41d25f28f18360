// Compares a song's title with what a player says it plays, or writes on its buttons.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';

const BRACKETED = /\([^)]*\)|\[[^\]]*\]/g;
const EDGE_BEFORE = String.raw`(?<![\p{L}\p{N}_])`;
const EDGE_AFTER = String.raw`(?![\p{L}\p{N}_])`;
/** "- 2011 Remaster", "feat. Somebody", "Official Video". "Live Forever" and "Long Live" are titles. */
const VERSION = new RegExp(
  String.raw`(?<=[\p{L}\p{N}].*)(?:` +
    String.raw`${EDGE_BEFORE}(?:feat|ft|official|remaster|remastered|radio edit)${EDGE_AFTER}|` +
    String.raw`\s[-–—|]\s[^-–—|]*${EDGE_BEFORE}(?:remaster|remastered|live|version|edit|mix|video|audio)${EDGE_AFTER}` +
    String.raw`).*$`,
  'isu',
);
/** Between the artist and the song, as videos are called. */
const SEPARATOR = /\s[-–—|]\s/;

/** The title as it stands, and without the artist before it. */
function keysOf(title: string): string[] {
  const plain = title.replace(BRACKETED, ' ').replace(VERSION, '');
  return [plain, plain.split(SEPARATOR).at(-1) ?? ''].map(lettersAndDigits).filter(Boolean);
}

export function sameTrack(one: string, other: string): boolean {
  const others = keysOf(other);
  return keysOf(one).some((key) => others.some((each) => key.startsWith(each) || each.startsWith(key)));
}
