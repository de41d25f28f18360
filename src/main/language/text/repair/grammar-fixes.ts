// The grammar fixes that need no model: a doubled function word, "a" against "an", and confusable words.
import { upperFirst } from '../../../../shared/text/strings.ts';
import { isStutter } from '../tidy/repeats.ts';
import { isClosedClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { agreeingVerb, mayDisagree } from './agreement.ts';
import { surroundings } from './clause.ts';
import { CONFUSABLES } from './confusables.ts';
import { agreeingNumber, mayBeCounted } from './noun-number.ts';
import { PHRASINGS } from './phrasings.ts';
import { turnedAround } from './question-order.ts';
import { followsSentenceEnd, formOf, isSingleLetter, render, runsOn, type Token } from './tokens.ts';

export interface GrammarFix {
  /** The position of the token to change. */
  index: number;
  from: string;
  /** Empty to remove the token. */
  to: string;
  rule: string;
}

const ROWS_BY_WORD = Map.groupBy([...CONFUSABLES, ...PHRASINGS], ({ heard }) => heard);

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

function needsAn(word: string): boolean {
  // "FAQ" and "npm" are read letter by letter.
  if (/^[A-Z]{2}/.test(word) || /^[^aeiouy]+$/i.test(word)) return /^[AEFHILMNORSX]/i.test(word);
  const lower = word.toLowerCase();
  return SILENT_H.test(lower) || (/^[aeiou]/.test(lower) && !VOWEL_SOUNDED_AS_CONSONANT.test(lower));
}

/** The article that `next` takes, or nothing when the token is no article or the sound cannot be told. */
function articleFor(previous: Token | undefined, token: Token, next: Token): string | undefined {
  // "plan A ends", "a or b", "K A T E"
  const isLetter = (token.text === 'A' && !followsSentenceEnd(previous)) || isClosedClass(next.text);
  // "an x-ray", "an Émile", "a NASA engineer"
  const soundUnknown =
    !/^[a-z]{2}/i.test(next.text) || MAY_BE_SAID_AS_A_WORD.test(next.text) || MAY_DROP_ITS_H.test(next.text);
  if (isLetter || soundUnknown || STRUCTURED.test(next.text)) return undefined;
  return needsAn(next.text) ? 'an' : 'a';
}

function replacementFor(
  tokens: readonly Token[],
  index: number,
  token: Token,
): { to: string; rule: string } | undefined {
  const form = formOf(token);
  const next = tokens[index + 1];
  if (form === 'a' || form === 'an') {
    const article = next && runsOn(token) ? articleFor(tokens[index - 1], token, next) : undefined;
    return article ? { to: article, rule: 'article' } : undefined;
  }
  // "I am agree", "we are agree"
  if (next && formOf(next) === 'agree' && runsOn(token)) {
    if (form === 'im') return { to: 'I', rule: 'agreement' };
    const isBe = /^(?:am|are)$/.test(form);
    if (isBe && SUBJECT_PRONOUNS.has(tokens[index - 1]?.text.toLowerCase() ?? ''))
      return { to: '', rule: 'agreement' };
  }
  const rows = ROWS_BY_WORD.get(form);
  const isAwaited = formOf(tokens[index - 2] ?? token) === 'forward';
  const isCounted = mayBeCounted(form, formOf(tokens[index - 1]));
  if (!rows && !isAwaited && !isCounted && !mayDisagree(form)) return undefined;
  const around = surroundings(tokens, index, token);
  const found = rows?.find(({ when }) => when(around));
  if (found) return { to: found.written, rule: found.rule };
  const counted = isCounted ? agreeingNumber(form, around) : undefined;
  if (counted) return { to: counted, rule: 'number' };
  const verb = agreeingVerb(form, around);
  return verb === undefined ? undefined : { to: verb, rule: 'agreement' };
}

/** How many words back a clause is read for what makes both copies meant. */
const CLAUSE_REACH = 16;

function isDoubled(tokens: readonly Token[], index: number, token: Token): boolean {
  // "S W 1 A 1 A A"
  const isSpelling =
    isSingleLetter(token) &&
    ((token.text === 'A' && !followsSentenceEnd(tokens[index - 1])) ||
      isSingleLetter(tokens[index - 1]) ||
      isSingleLetter(tokens[index + 2]));
  // Compared as written: "were" and "we're" normalise alike.
  const next = tokens[index + 1];
  const isSame = next?.text.toLowerCase() === token.text.toLowerCase();
  // "My my, how you've grown"
  const isSaidAgain = isSame && runsOn(token) && !next?.after.startsWith(',') && !isSpelling;
  if (!isSaidAgain) return false;
  return isStutter(next?.text ?? '', render(tokens.slice(Math.max(0, index - CLAUSE_REACH), index)));
}

/** The fixes in token order. A token that `skip` vetoes is never changed or removed. */
export function grammarFixes(
  heard: readonly Token[],
  { skip }: { skip?: (index: number) => boolean } = {},
): GrammarFix[] {
  const fixes: GrammarFix[] = [];
  /** What was mended so far: "the informations are" is "the information is". */
  const tokens = heard.map((token): Token => ({ ...token, form: formOf(token) }));
  for (const [index, token] of tokens.entries()) {
    const isRemoved = fixes.at(-1)?.index === index;
    if (isRemoved || STRUCTURED.test(token.text) || ALL_CAPITALS.test(token.text) || skip?.(index)) continue;
    if (isDoubled(tokens, index, token) && !skip?.(index + 1)) {
      fixes.push({ index: index + 1, from: tokens[index + 1]?.text ?? '', to: '', rule: 'doubled' });
      continue;
    }
    const turned = skip?.(index + 1) ? undefined : turnedAround(tokens, index);
    if (turned) {
      for (const [at, to] of turned.entries())
        fixes.push({ index: index + at, from: heard[index + at]?.text ?? '', to, rule: 'question-order' });
      continue;
    }
    const found = replacementFor(tokens, index, token);
    if (!found) continue;
    const to = /^[A-Z]/.test(token.text) ? upperFirst(found.to) : found.to;
    if (to === token.text) continue;
    fixes.push({ index, from: token.text, to, rule: found.rule });
    if (to) tokens[index] = { text: to, after: token.after };
  }
  return fixes;
}
