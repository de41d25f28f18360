// Turns a lone letter back into the word of the same sound, where its neighbours leave no doubt: "a cup of t".
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';

export interface HomophoneChange {
  from: string;
  to: string;
  /** The words around the letter, with an underscore in its place. */
  because: string;
}

/** Words taken on each side of the letter. */
const WINDOW = 3;

function frames(...patterns: string[]): RegExp {
  return new RegExp(` (?:${patterns.join('|')}) `);
}

const RULES = new Map([
  [
    't',
    {
      word: 'tea',
      frames: frames(
        '(?:cups?|mugs?|pots?|glass|glasses) of _',
        '(?:some|more|another|fresh|hot|cold|iced|sweet|strong|weak) _',
        '(?:green|black|herbal|mint|ginger|chamomile|jasmine|earl grey|masala) _',
        '_ (?:bags?|leaf|leaves|pot|spoon|cosy|cozy|towel|break|time)',
        '(?:makes?|making|made|brews?|brewing|brewed|pours?|poured) (?:(?:some|a|the) )?_',
        '(?:drinks?|drinking|drank|wants?|wanted|fancy|have|having) (?:(?:some|a|the) )?_',
        '_ (?:or|and) coffee',
        'coffee (?:or|and) _',
      ),
    },
  ],
  [
    'c',
    {
      word: 'sea',
      frames: frames(
        '(?:the|by|at|into|across) _ (?:is|was|shore|level|side|front|water)',
        '(?:swim|swimming|swam|sail|sailing|sailed) (?:in|on|across) the _',
      ),
    },
  ],
]);

/** The change for the token at `position` of a text that was split at white space. */
function homophoneFor(tokens: readonly string[], position: number): HomophoneChange | undefined {
  const [from, letter = '', marks] = /^(\p{L})([.,!?;:]*)$/u.exec(tokens[position] ?? '') ?? [];
  const rule = RULES.get(letter.toLowerCase());
  if (!from || !rule) return undefined;
  const before = tokens.slice(Math.max(0, position - WINDOW), position);
  const words = [...before, '_', ...tokens.slice(position + 1, position + 1 + WINDOW)];
  const because = collapseSpaces(
    words
      .join(' ')
      .toLowerCase()
      .replace(/[^\p{L}\p{N}_]/gu, ' '),
  );
  if (!rule.frames.test(` ${because} `)) return undefined;
  const opensSentence = position === 0 || /[.!?:][)"'”’]?$/.test(before.at(-1) ?? '');
  return { from, to: (opensSentence ? upperFirst(rule.word) : rule.word) + marks, because };
}

export function fixHomophones(text: string): { text: string; changes: HomophoneChange[] } {
  const tokens: string[] = text.match(/\S+/g) ?? [];
  const changes: HomophoneChange[] = [];
  let position = -1;
  const fixed = text.replace(/\S+/g, (token) => {
    const change = homophoneFor(tokens, ++position);
    if (!change) return token;
    changes.push(change);
    tokens[position] = change.to;
    return change.to;
  });
  return { text: fixed, changes };
}
