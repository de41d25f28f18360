// The grammar fixes that need no model: "a" against "an", words that sound alike, forms that do not agree, and what no
// right sentence holds. They come after the marks that were said, or "at three period" would speak of periods.
import { upperFirst } from '../../../../shared/text/strings.ts';
import { isClosedClass } from '../words/word-classes.ts';
import { agreeing } from './agreement.ts';
import { surroundings } from './clause.ts';
import { CONFUSABLES } from './confusables.ts';
import {
  followsSentenceEnd,
  formOf,
  render,
  runsOn,
  splitTokens,
  type RepairToken,
  type Token,
} from './tokens.ts';

const ROWS_BY_WORD = Map.groupBy(CONFUSABLES, ({ heard }) => heard);

const STRUCTURED = /^(?:https?:|www\.)|[/\\@_\d]/;
const ALL_CAPITALS = /^\p{Lu}{2,}$/u;
/** Also "an html page", whose H is read by its name */
const SILENT_H = /^(?:hour|honest|honou?r|heir|h[^aeiouy])/;
/** "A herb" and "an herb", "a historic" and "an historic" are both said. */
const MAY_DROP_ITS_H = /^(?:herb|homage|histor)/i;
const VOWEL_SOUNDED_AS_CONSONANT =
  /^(?:uni(?!n|m|dent|ron)|ur[aeiou]|use|usu|uti|uku|ukr|eu|ewe|one(?!rous)|once|ubiq|url|usa|unanim)/;
/** NASA and SWAT are said as words, and FAQ letter by letter; nothing in the spelling tells for sure. */
const MAY_BE_SAID_AS_A_WORD = /^[FHLMNRS](?:[A-Z]?[AEIOU][A-Z]{2}|[A-Z][AEIOU][A-Z])/;

/** What those who learned English later say, and no right sentence holds, and how it is written. */
const PHRASINGS: readonly (readonly [RegExp, string])[] = [
  [/\b(I|we|they|you)(?: am| are|['’]m|['’]re) agree\b/gi, '$1 agree'],
  [/\b(?: am| are|['’]m|['’]re) not agree\b/gi, ' do not agree'],
  [/\bI have (?=[\w-]+ years old(?:$|[.,!?;]| (?:and|but|so)\b))/gi, 'I am '],
  [/\bhas (?=[\w-]+ years old(?:$|[.,!?;]| (?:and|but|so)\b))/gi, 'is '],
  [/\bchildrens(?=$|[.,!?;]| (?:is|are|was|were|have|and|in|at|to)\b)/gi, 'children'],
  [/\b(depend(?:s|ed|ing)?) of\b(?! course)/gi, '$1 on'],
  [/\b(responsible) of\b(?! course)/gi, '$1 for'],
  [/\b(discuss(?:ed|ing)?) about (?=(?:the|it|this|that|my|our|your|his|her|their)\b)/gi, '$1 '],
  [/\b(explain(?:ed)?) (me|us|him|her|them) (?=(?:the|this|that|what|how|why|where|when)\b)/gi, '$1 to $2 '],
  [/\b(listen) (?=(?:me|him|us|them)\b)/gi, '$1 to '],
  [/\b(go|goes|going|went|come|came) to home\b(?! [a-z])/gi, '$1 home'],
  [/\b(I am|I['’]m)( very| really)? interesting in\b/gi, '$1$2 interested in'],
  [
    /\b(look(?:s|ed|ing)? forward to) (hear|see|meet|work)(?= (?:from|with|you|him|her|them)\b)/gi,
    '$1 $2ing',
  ],
  [
    /\bmore (better|worse|easier|cheaper|faster|bigger|smaller|older|younger|taller|longer|shorter|higher|lower)\b(?! \w+s\b)/gi,
    '$1',
  ],
  [/\bthe most (best|worst|easiest|cheapest|fastest|biggest|smallest|oldest|youngest)\b/gi, 'the $1'],
  [/\b(I|you|we|they|he|she) (must|should) to (?=[a-z])/gi, '$1 $2 '],
];

function needsAn(word: string): boolean {
  // "FAQ" and "npm" are read letter by letter.
  if (/^[A-Z]{2}/.test(word) || /^[^aeiouy]+$/i.test(word)) return /^[AEFHILMNORSX]/i.test(word);
  const lower = word.toLowerCase();
  return SILENT_H.test(lower) || (/^[aeiou]/.test(lower) && !VOWEL_SOUNDED_AS_CONSONANT.test(lower));
}

/** The article that `next` takes, or nothing when the sound cannot be told. */
function articleFor(previous: Token | undefined, token: Token, next: Token): string | undefined {
  // "plan A ends", "a or b", "K A T E"
  const isLetter = (token.text === 'A' && !followsSentenceEnd(previous)) || isClosedClass(next.text);
  // "an x-ray", "an Émile", "a NASA engineer"
  const soundUnknown =
    !/^[a-z]{2}/i.test(next.text) || MAY_BE_SAID_AS_A_WORD.test(next.text) || MAY_DROP_ITS_H.test(next.text);
  if (isLetter || soundUnknown || STRUCTURED.test(next.text)) return undefined;
  return needsAn(next.text) ? 'an' : 'a';
}

function meantWord(tokens: readonly Token[], index: number, token: Token): string | undefined {
  const form = formOf(token);
  const next = tokens[index + 1];
  if (form === 'a' || form === 'an')
    return next && runsOn(token) ? articleFor(tokens[index - 1], token, next) : undefined;
  const rows = ROWS_BY_WORD.get(form);
  if (!rows) return undefined;
  const around = surroundings(tokens, index, token);
  return rows.find(({ when }) => when(around))?.written;
}

/** The stretches of words that no mark parts. Whoever exclaims may wish: "The Lord bless us!" */
function clausesOf(tokens: readonly RepairToken[]): { start: number; clause: RepairToken[] }[] {
  const clauses: { start: number; clause: RepairToken[] }[] = [];
  let start = 0;
  for (const [index, token] of tokens.entries()) {
    if (token.after === ' ') continue;
    if (!token.after.startsWith('!')) clauses.push({ start, clause: tokens.slice(start, index + 1) });
    start = index + 1;
  }
  return clauses;
}

/** `known` holds the user's own words, normalised, which stay as they are. */
export function mendGrammar(
  text: string,
  known: ReadonlySet<string> = new Set(),
): { text: string; fixes: number } {
  const phrased = PHRASINGS.reduce((said, [pattern, written]) => said.replace(pattern, written), text);
  const { lead, tokens } = splitTokens(phrased);
  let fixes = Number(phrased !== text);
  const write = (token: RepairToken | undefined, word: string | undefined) => {
    if (!token || !word || token.inPath || known.has(formOf(token))) return;
    if (STRUCTURED.test(token.text) || ALL_CAPITALS.test(token.text)) return;
    const written = /^[A-Z]/.test(token.text) ? upperFirst(word) : word;
    if (written === token.text) return;
    token.text = written;
    fixes++;
  };
  for (const [index, token] of tokens.entries()) write(token, meantWord(tokens, index, token));
  for (const { start, clause } of clausesOf(tokens))
    for (const [index, word] of agreeing(clause)) write(tokens[start + index], word);
  return { text: lead + render(tokens), fixes };
}
