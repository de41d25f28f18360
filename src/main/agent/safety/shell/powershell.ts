// Whether a PowerShell command only reads.
import { argumentsChange, commandName, type ShellWord } from './changing-arguments.ts';
import { repositoryRunsPrograms } from './git-repository.ts';
import { isElsewhere, staysPlain } from './named-places.ts';
import {
  CHANGING_VERBS,
  KEYWORDS,
  NEVER_ALLOWED,
  READ_CMDLETS,
  READ_METHODS,
  READ_VERBS,
  READ_WORDS,
  STATIC_CLASSES,
  VALUE_TYPES,
} from './powershell-words.ts';
import { segments } from './segments.ts';

// Typographic quotes are quotes to PowerShell.
const SINGLE = String.raw`'\u2018-\u201B`;
const DOUBLE = String.raw`"\u201C-\u201E`;
const QUOTE = `[${SINGLE}${DOUBLE}]`;
const STRING = new RegExp(
  String.raw`[${SINGLE}][^${SINGLE}]*[${SINGLE}]|[${DOUBLE}](?:\x60[^]|[^${DOUBLE}\x60])*[${DOUBLE}]`,
  'g',
);
const EXPANDING_STRING = new RegExp(`^[${DOUBLE}]`);
/** What a string becomes, with its number in the list of strings. */
const MASK = /"(\d+)"/g;

/** Escapes, comments, here-strings and --% move where strings begin and end, so the masking cannot be trusted. */
const UNSURE_QUOTING = new RegExp(String.raw`\x60|#[^]*${QUOTE}|@${QUOTE}|--%`);
/** $(...) runs a command, also inside a string; ${C:\file} is that file's content and can be assigned to. */
const SUBEXPRESSION = /\$\(|\$\{(?!(?:env:)?[\w()]+\})/i;
const HARMLESS_REDIRECT = /[*\d]?>>? *(?:&\d|\$null|nul|\/dev\/null)(?=[\s;|&)}]|$)/gi;
const COMMAND_START = String.raw`(?:^|[|;({=&\r\n])\s*`;

const FORBIDDEN: readonly RegExp[] = [
  new RegExp(String.raw`\b(?:${NEVER_ALLOWED.join('|')})\b`),
  // A redirect.
  />|<(?!#)/,
  // Another computer.
  /\b(?:resolve-dnsname|test-connection|test-netconnection|test-wsman)\b|\s-(?:comp\w*|cn|cim\w*|session\w*|server\w*|uri)\b/,
  // A loop over the lines of a file.
  /\bswitch\b[^{;]*\s-f/,
  // The content of whatever files come down the pipe.
  /\b(?:get-childitem|gci|ls|dir|get-item|gi)\b[^;\n]*\|[^;\n]*\b(?:get-content|gc|cat|type|select-string|sls|import-\w+)\b/,
  // The call operator, and dot-sourcing.
  /(?<!&)&(?!&)/,
  /(?:^|[\s;|{(])\. +["$\w\\/.]/,
  /-enc(?:odedcommand)?\b/,
  // A member or a type whose name is only known when it runs.
  /[^\s.]\.\s*["$(]|-as\s+[^[\s]/,
  // Given a name in place of a block, ForEach-Object calls that method: `ls | % Delete`.
  new RegExp(
    String.raw`(?:${COMMAND_START}(?:%|foreach-object)|\|\s*foreach(?!-))(?!\s*(?:-process|-begin)?\s*\{)`,
  ),
];

/** Without an operand, these read the files whose names come down the pipe. */
const PRINTS_PIPED_FILES = /^(?:gc|get-content|cat|type|import-\w+)$/;

const STATIC_MEMBER = /(?:\[(?:system\.)?([\w.]+)\])?::(\w*)/g;
const TYPE_NAME = /\[\s*(?:system\.)?([a-z][\w.+]*)/g;
const METHOD_CALL = /\.\s*(\w+)\(/g;
const VERB_NOUN = /(?<![\w$-])([a-z]+)-[a-z][a-z\d]*/g;

/** What may come before a command in the same statement: a keyword, or the head of a foreach loop. */
const LEAD_IN = new RegExp(
  String.raw`^(?:${KEYWORDS.join('|')})(?:\s+|$)|^(?:\[[\w.[\]]+\]\s*)?\$\w+\s+in\s+`,
  'i',
);
/** A plain variable or a key of a table. Assigning to a property or to $alias:x changes something. */
const PLAIN_ASSIGNMENT = /^(?:(?:\[[\w.[\]]+\]\s*)?\$\w+|\w+|"\d+")\s*[-+*/%]?=\s*/;
const EXPRESSION = /^[$"@[]/;
/** A number, an operator or a member, as opposed to a program such as 7z or .bin\run. */
const FRAGMENT =
  /^(?:\d(?:[\d.,+*/%\]-]|[kmgtp]b|\$\w+)*|-[\w$,]*|(?:\.[a-z]\w*)+(?:[,+*/[\]\d]|[kmgtp]b|\$\w+)*)$/i;

/** `folder` is where the command starts. */
export function powershellReadsOnly(command: string, folder: string): boolean {
  const strings: string[] = [];
  const masked = command.replace(STRING, (text) => `"${strings.push(text) - 1}"`);
  const unclosed = new RegExp(QUOTE).test(command.replace(STRING, ''));
  const expanding = strings.filter((text) => EXPANDING_STRING.test(text));
  if (unclosed || UNSURE_QUOTING.test(masked)) return false;
  // A path can also reach a command through a pipe or a variable.
  if (strings.some((text) => isElsewhere(text.slice(1, -1)))) return false;
  if ([masked, ...expanding].some((text) => SUBEXPRESSION.test(text))) return false;

  const code = masked.replace(HARMLESS_REDIRECT, ' ');
  const lower = code.toLowerCase();
  if (FORBIDDEN.some((pattern) => pattern.test(lower)) || !namesOnlyRead(lower)) return false;

  // What stands in brackets is a statement of its own, and leaves a value ("$") in the one around it.
  const statements = segments(
    code
      .replace(/\$\{[^}]*\}/g, '$$value')
      .replace(/[({]/g, ' $$;')
      .replace(/[)}]/g, ';'),
  );
  const moves = /(?:^|[;|\n]\s*)(?:cd|chdir|sl|set-location|pushd)\b/.test(lower);
  const place = moves ? null : folder;
  return statements.every((statement) => statementReads(statement, strings, place));
}

/** Types, methods and cmdlets, wherever they stand. */
function namesOnlyRead(code: string): boolean {
  const every = (pattern: RegExp, test: (...groups: string[]) => boolean) =>
    code.matchAll(pattern).every((match) => test(...match));
  return (
    every(
      STATIC_MEMBER,
      (_, type, member) => STATIC_CLASSES.includes(type) && /^(?!set|exit|failfast)./.test(member),
    ) &&
    every(TYPE_NAME, (_, type) => STATIC_CLASSES.includes(type) || VALUE_TYPES.includes(type)) &&
    every(METHOD_CALL, (_, method) => READ_METHODS.includes(method)) &&
    every(VERB_NOUN, (cmdlet, verb) => !CHANGING_VERBS.includes(verb) || READ_CMDLETS.includes(cmdlet))
  );
}

function statementReads(statement: string, strings: string[], folder: string | null): boolean {
  const rest = statement.replace(LEAD_IN, '').replace(PLAIN_ASSIGNMENT, '');
  if (rest !== statement) return statementReads(rest, strings, folder);

  const [first = '', ...args] = statement.split(/\s+/);
  if (!first || EXPRESSION.test(first) || FRAGMENT.test(first)) return !statement.includes('=');

  const command = commandName(first);
  const words = args.flatMap((arg) => arg.split(',')).map((word) => readWord(word, strings));
  const takesFromPipe = PRINTS_PIPED_FILES.test(command) && words.every(({ text }) => text.startsWith('-'));
  if (takesFromPipe || !staysPlain(command, words, folder)) return false;
  if (command === 'git' && repositoryRunsPrograms(folder ?? '')) return false;
  const verb = /^([a-z]+)-[a-z][a-z\d]*$/.exec(command)?.[1];
  if (verb) return READ_VERBS.includes(verb) || READ_CMDLETS.includes(command);
  // Without .exe, sort is Sort-Object.
  if (first.toLowerCase() === 'sort') return true;
  return READ_WORDS.includes(command) && !argumentsChange(command, words);
}

function readWord(masked: string, strings: string[]): ShellWord {
  const text = masked.replace(MASK, (_, number: string) => strings[Number(number)]?.slice(1, -1) ?? '');
  // A quote inside an argument is not escaped on its way to a program, and can split it in two.
  return { text, opaque: /^@|[$"`]/.test(text) };
}
