// Puts findings that are about the question first. A name that was misheard still counts.
import { longWords, searchForm } from '../../../../shared/language/search.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Finding } from './findings.ts';

const BEST = 5;
/** Shorter words are near too many others. */
const MIN_NAME_CHARS = 7;
const MAX_EDITS = 2;
const NEAR_POINTS = 2;

const SAYS_LITTLE =
  wordSet(`the and for you your with that this from have what when where which will would could should
  about there their they them then than into just like know want need make does done please okay yeah right really also
  some more very much many thing things something anything nothing were was are can how why who its our get got going
  gonna let say tell here over after before again only even still well good great mean means find show look search video
  videos page pages website site youtube www com https http`);

function contentWords(text: string): Set<string> {
  return longWords(text).difference(SAYS_LITTLE);
}

/** So many edits leave at least one of these pieces as it is. */
function piecesOf(word: string): string[] {
  const length = word.length / (MAX_EDITS + 1);
  return Array.from({ length: MAX_EDITS + 1 }, (_, piece) =>
    word.slice(Math.round(piece * length), Math.round((piece + 1) * length)),
  );
}

/**
 * Whether some stretch of the text is within two edits of the word. It follows, for each place in the text, how many
 * edits turn a beginning of the word into what ends there, and drops the beginnings that are past the limit.
 */
export function nearlyContains(text: string, word: string): boolean {
  if (!piecesOf(word).some((piece) => text.includes(piece))) return false;
  const edits = Uint16Array.from({ length: word.length + 1 }, (_, length) => length);
  let hopeful = MAX_EDITS;
  for (let place = 0; place < text.length; place++) {
    const character = text.charCodeAt(place);
    const reach = Math.min(word.length, hopeful + 1);
    let diagonal = 0;
    let shorter = 0;
    for (let length = 1; length <= reach; length++) {
      const before = edits[length] ?? 0;
      const replaced = diagonal + (word.charCodeAt(length - 1) === character ? 0 : 1);
      shorter = Math.min(replaced, before + 1, shorter + 1);
      edits[length] = shorter;
      diagonal = before;
    }
    hopeful = reach;
    while ((edits[hopeful] ?? 0) > MAX_EDITS) hopeful--;
    if (hopeful === word.length) return true;
  }
  return false;
}

/** Equal ones stay in the order in which they were found. */
export function rankFindings(findings: readonly Finding[], question: string, count = BEST): Finding[] {
  const asked = contentWords(question);
  const names = [...asked].filter((word) => word.length >= MIN_NAME_CHARS);
  const pointsOf = ({ title, url }: Finding) => {
    const text = searchForm(`${title} ${url}`);
    const run = lettersAndDigits(text);
    const near = names.filter((name) => !text.includes(name) && nearlyContains(run, name));
    return contentWords(text).intersection(asked).size + near.length * NEAR_POINTS;
  };
  return findings
    .map((finding) => ({ finding, points: pointsOf(finding) }))
    .toSorted((one, other) => other.points - one.points)
    .slice(0, count)
    .map(({ finding }) => finding);
}
