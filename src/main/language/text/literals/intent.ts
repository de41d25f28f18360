// Decides whether a dictation is prose or a literal (a file name, an identifier, a command, an address) that must
// be delivered exactly, and finds the literal pieces inside prose.
import type { SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { canBeVerb } from '../words/word-forms.ts';
import { writeCommandLine } from './command-line.ts';
import { readDirective } from './directives.ts';
import { lowerCaseExtension } from './extensions.ts';
import { collapseInlineLiterals } from './inline-literals.ts';
import { buildLiteral, classifyLiteral, takeCasingCue, type LiteralKind } from './spoken-literal.ts';

export interface LiteralIntent {
  /** The built literal, or the prose with its inline literals joined. */
  text: string;
  /** No pass that rewrites prose may touch the text. */
  verbatim: boolean;
  kind: LiteralKind | 'prose';
  /** The strings to mask with `protectLiterals`. */
  literals: string[];
  /** For the log and the history. */
  reason: string;
}

export interface IntentOptions {
  /** On unless false. */
  enabled?: boolean;
  surface?: SurfaceKind;
  singleLineField?: boolean;
  fieldName?: string;
}

const LONGEST_FIELD_LITERAL = 120;
const MOST_IDENTIFIER_WORDS = 6;
/** As in the window in which a program asks where to save. */
const FILE_NAME_FIELD = /\b(?:file|folder) ?name\b|\brename\b|\bsave as\b/i;
/** "The email is …" fills in a field of one line. In a letter it is a sentence. */
const STATEMENT = /\b(?:is|be|becomes?)$/i;

/** The recogniser's, behind "sara@example.com", but not that of "U.S." */
const HEARD_STOP = /(?<=[\p{L}\p{N}])(?<!\.\p{L})[.,]$/u;

function prose(text: string, reason: string, literals: string[] = []): LiteralIntent {
  return { text, verbatim: false, kind: 'prose', literals, reason };
}

function exactly(literal: string, kind: LiteralKind, reason: string): LiteralIntent {
  return { text: literal, verbatim: true, kind, literals: [literal], reason };
}

/** No name holds such a word, but "why does he write in all caps" does. */
const IN_SENTENCES_ONLY = CLASS.PRON | CLASS.AUX | CLASS.WH | CLASS.NEG | CLASS.CONJ;

/** "Sam writes in all caps", "stop shouting in all caps" */
const WRITES_OR_ASKS =
  /^(?:(?:write|type|shout|text|post|reply|answer|talk)s?|(?:writ|typ|shout|text|post|reply|answer|talk)ing|wrote|please)$/i;

/** "Sam writes", "Dad signed the letter", "the label says stop" */
function isStatement([first = '', ...others]: readonly string[]): boolean {
  // "User id" is not "I'd".
  const isInSentence = (word: string) =>
    WRITES_OR_ASKS.test(word) || (hasClass(word, IN_SENTENCES_ONLY) && !/^id$/i.test(word));
  const saysSomething = (word: string) => /s$/i.test(word) && canBeVerb(word.slice(0, -1));
  return (
    [first, ...others].some(isInSentence) ||
    others.some((word) => hasClass(word, CLASS.DET) || (hasClass(first, CLASS.DET) && saysSomething(word)))
  );
}

/** "Snake case user id", but not "camel case is better", "lower case email addresses" or "title case from now on". */
function followsCue(words: readonly string[]): boolean {
  const [next = ''] = words;
  if (words.length < 2) return false;
  // "All caps the build is broken" can only be an order, and "uppercase the first letter" is one to somebody else.
  if (hasClass(next, CLASS.DET | CLASS.PRON)) return isStatement(words);
  const belongsToCue = (word: string) => /[^su]s$/i.test(word) || hasClass(word, CLASS.PREP | CLASS.ADV);
  return !words.some(belongsToCue) && !isStatement(words);
}

function casedIdentifier(text: string): LiteralIntent | undefined {
  const { casing, text: rest, at } = takeCasingCue(text);
  const words = splitWords(rest)
    .map((word) => trimBothOf(word, /[^\p{L}\p{N}]/u))
    .filter(Boolean);
  if (casing === 'none' || words.length > MOST_IDENTIFIER_WORDS) return undefined;
  const asksForIt = at === 'start' ? followsCue(words) : at === 'end' && !isStatement(words);
  if (!asksForIt) return undefined;
  const literal = buildLiteral(text, 'identifier');
  return literal ? exactly(literal, 'identifier', `${casing} case requested`) : undefined;
}

export function analyseIntent(dictation: string, options: IntentOptions = {}): LiteralIntent {
  const said = dictation.trim();
  if (!said) return prose('', 'empty');
  if (options.enabled === false) return prose(said, 'smart formatting off');

  const forFile = options.surface === 'files' || FILE_NAME_FIELD.test(options.fieldName ?? '');
  const directed = readDirective(said, forFile);
  const isInField = directed?.mayBeSentence
    ? options.singleLineField === true
    : options.singleLineField !== false || !STATEMENT.test(directed?.opener ?? '');
  // "Rename the folder to invoices underscore 2026, please" asks a colleague.
  const isToSomebody =
    options.surface === 'chat' || (options.surface === 'email' && options.singleLineField !== true);
  if (directed && (directed.isVerbatim || (isInField && !isToSomebody))) {
    const { literal, kind, opener } = directed;
    return exactly(literal, kind, `"${opener}" — delivered the ${kind} exactly`);
  }

  const isCommand = options.surface === 'terminal';
  const { text, literals } = collapseInlineLiterals(isCommand ? writeCommandLine(said) : said);
  if (options.singleLineField && !/\s/.test(text) && text.length <= LONGEST_FIELD_LITERAL) {
    const reason = `single-line ${options.fieldName || 'field'} — delivered exactly`;
    const word = text.replace(HEARD_STOP, '');
    return exactly(lowerCaseExtension(word), classifyLiteral(word, 'verbatim'), reason);
  }
  if (isCommand) {
    // A dot that stands apart keeps its space.
    const protectedParts = /\s\.(?!\S)/.test(text) ? [...literals, ' .'] : literals;
    const reason = 'terminal focused — no rewriting';
    return { text, verbatim: true, kind: 'command', literals: protectedParts, reason };
  }
  return (
    casedIdentifier(text) ??
    prose(text, literals.length > 0 ? 'prose with protected literals' : 'prose', literals)
  );
}
