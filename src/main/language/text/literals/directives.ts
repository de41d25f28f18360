// The openers that announce a literal: "name the file …", "type exactly …", "the link is …".
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';
import { wordAfter } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { normalizeToken } from '../words/normalize.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { writeCommandLine } from './command-line.ts';
import { collapseInlineLiterals } from './inline-literals.ts';
import { buildLiteral, classifyLiteral, takeCasingCue, type LiteralKind } from './spoken-literal.ts';

export interface DirectedLiteral {
  literal: string;
  kind: LiteralKind;
  /** The directive as it was said. */
  opener: string;
  /** Nothing in it shows a name: "save it as my notes", "call this client" */
  mayBeSentence: boolean;
  /** "Type exactly …" is said to nobody but the program. */
  isVerbatim: boolean;
}

const POLITE_WORD = anyOf(`
  hey, ok, okay, so, now, just, please, can you, could you, would you, i want you to, i need you to, let's, lets`);
const POLITENESS = new RegExp(String.raw`^(?:${POLITE_WORD}\s+){1,4}`, 'i');

const IT = 'it|this|that';
const FILE =
  'file|folder|directory|image|picture|photo|screenshot|document|doc|video|clip|sheet|track|export|asset';
const CODE_THING =
  'variable|function|method|class|component|constant|column|field|table|branch|repo|repository|project|key|prop|type|interface';
const AS = String.raw`(?: (?:as|to|it|be)\b)?`;
const WILL_BE = 'is|should be|will be|would be|has to be|must be|becomes?';

/** Tried in order. A space in a pattern stands for any white space. */
const DIRECTIVES = (
  [
    ['filename', String.raw`(?:name|rename|call|save|title|label) (?:(?:${IT}|the) )?(?:${FILE})\b${AS}`],
    ['filename', String.raw`(?:the )?(?:file name|filename|folder name) (?:${WILL_BE})\b`],
    ['filename', String.raw`(?:save|export|download) (?:(?:${IT}) )?(?:as|to)\b`],
    ['identifier', String.raw`(?:name|rename|call) (?:(?:${IT}|the) )?(?:${CODE_THING})\b${AS}`],
    [
      'verbatim',
      String.raw`(?:type|write|insert|enter|put|input|output) (?:out )?(?:this )?(?:exactly|literally|verbatim|precisely)\b`,
    ],
    // "Exactly, that's my point" agrees.
    ['verbatim', String.raw`(?:exactly|literally|verbatim)(?=\s*[:-])`],
    ['command', String.raw`(?:run|execute) (?:the )?command\b`],
    ['url', String.raw`(?:the )?(?:url|link|website|domain) (?:is|should be)\b`],
    ['email', String.raw`(?:the )?(?:email address|e-?mail) (?:is|should be)\b`],
    ['identifier', String.raw`rename (?:${IT}) (?:to|as)\b`],
    ['identifier', String.raw`(?:name|rename|call) (?:${IT})(?=\s)`],
  ] as const
).map(([kind, opener]) => ({
  kind,
  pattern: new RegExp(String.raw`^(${opener.replaceAll(' ', String.raw`\s+`)})\s*[:,-]?\s*`, 'i'),
}));

/** "Save it as my notes" */
const CLEAR_OPENER = /\bas$/i;
/** "Call this client" and "save the folder that Sara sent" need not name anything. */
const NAMES = /^(?:name|rename|title|label)\b|^call\s+it$|\bas$/i;
const NAME_PUNCTUATION = /\b(?:dot|underscore|slash|backslash|dash|hyphen)\b|\w[._/\\][a-z]/i;
/** "Save it as a draft", "as soon as you can" */
const NO_NAME = /^(?:an?\b|\w+ as\b)/i;
/** "Report.pdf and send it to me" */
const GOES_ON_AFTER_NAME = /\w\.[a-z]\w*\s+\p{L}/iu;

function stripPoliteness(text: string): string {
  return text.replace(POLITENESS, '');
}

function spellsAName(text: string): boolean {
  return NAME_PUNCTUATION.test(text) || takeCasingCue(text).casing !== 'none';
}

/** Who says the mark that ends a sentence dictates one: "rename the folder to old underscore data full stop". */
const SAYS_ITS_END = /\s(?:full[\s-]stop|period|question mark|exclamation (?:mark|point))[\s.?!]*$/i;

/** "The link is broken" and "rename the file before noon" are sentences, and would lose their first words as literals. */
function isPlainSpeech({ literal, kind, opener }: DirectedLiteral, rest: string): boolean {
  if (kind !== 'verbatim' && SAYS_ITS_END.test(rest)) return true;
  if (kind === 'url' || kind === 'email') return !/^\S+[./:]\S+$/.test(literal);
  if (kind === 'verbatim') return hasClass(wordAfter(rest, 0), CLASS.WH | CLASS.PREP | CLASS.CONJ);
  if (kind === 'filename' && GOES_ON_AFTER_NAME.test(literal)) return true;
  const isSentence = (word: string) =>
    hasClass(word, CLASS.PREP | CLASS.CONJ | CLASS.AUX) || /ly\W*$/i.test(word);
  const goesOn =
    isClosedClass(wordAfter(rest, 0)) ||
    hasClass(wordAfter(rest, 0), CLASS.ADV) ||
    splitWords(rest).some(isSentence) ||
    /\bto$/i.test(opener);
  if (spellsAName(rest)) return false;
  if (kind !== 'command' && !NAMES.test(opener)) return true;
  return CLEAR_OPENER.test(opener) ? NO_NAME.test(rest) : goesOn;
}

/** Without a pause, "type literally anything" and "put exactly two in each box" only say how or how much. */
function runsOn(rest: string): boolean {
  const isSpelled = (character: string) => /[^\p{L}\p{N}\s]/u.test(character) && !rest.includes(character);
  const isInSentence = (word: string) =>
    isClosedClass(word) || hasClass(word, CLASS.NUM) || ENGLISH_NUMBERS.has(normalizeToken(word));
  return (
    !spellsAName(rest) &&
    ![...buildLiteral(rest, 'verbatim')].some(isSpelled) &&
    splitWords(rest).some(isInSentence)
  );
}

/** A command is written as it is in a terminal: "ls dash la" is "ls -la". */
function literalFor(rest: string, kind: LiteralKind): string {
  return buildLiteral(kind === 'command' ? collapseInlineLiterals(writeCommandLine(rest)).text : rest, kind);
}

/** `forFile`: the field holds the name of a file, and so no sentence. */
export function readDirective(text: string, forFile = false): DirectedLiteral | undefined {
  const said = stripPoliteness(text);
  for (const { kind, pattern } of DIRECTIVES) {
    const [matched, opener] = pattern.exec(said) ?? [];
    if (!matched || !opener) continue;
    const rest = said.slice(matched.length);
    const isName = kind === 'filename' || kind === 'identifier';
    const isFileName = isName && forFile;
    const literal = literalFor(isFileName ? rest.replace(SAYS_ITS_END, '') : rest, kind);
    const mayBeSentence = isName && !forFile && !spellsAName(rest);
    const directed = { literal, kind, opener, mayBeSentence, isVerbatim: kind === 'verbatim' };
    const isPaused = matched.trimEnd() !== opener;
    if (!literal || (!isFileName && isPlainSpeech(directed, rest))) continue;
    if (kind === 'verbatim' && !isPaused && runsOn(rest.replace(SAYS_ITS_END, ''))) continue;
    return { ...directed, kind: classifyLiteral(literal, kind) };
  }
  return undefined;
}
