// Small programs in the language of sed, awk, jq and Python: whether they only work on the lines that they are given. Others read and
// write files, or start programs.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { isTold, plainWord, type Word } from '../words.ts';

/** In brackets its own sign does not end a pattern. Where it does to an old sed, the pattern is a broken one. */
const IN_BRACKETS = String.raw`\[\^?(?:\[:[a-z]+:\]|[^\][\\\n])+\]`;
const patternUpTo = (sign: string) => String.raw`(?:[^\\\n[${sign}]|\\[^\n]|${IN_BRACKETS})*`;
const ADDRESS = String.raw`(?:\d+(?:~\d+)?|\$|/${patternUpTo('/')}/I?)`;
const SELECTS = String.raw`(?:${ADDRESS}(?:\s*,\s*[+~]?${ADDRESS})?\s*!?\s*)?`;
const SUBSTITUTES = ['/', '|', '#', ',']
  .map(
    (sign) => String.raw`s[${sign}]${patternUpTo(sign)}[${sign}](?:[^\\\n${sign}]|\\[^])*[${sign}][gpiI\d]*`,
  )
  .join('|');
const TEXT = String.raw`[aic](?:\\\n|\s+|\\)[^\n]*`;
const COMMAND = String.raw`${SELECTS}(?:${SUBSTITUTES}|${TEXT}|[dDpPnNgGhHxq=l]|\{|\})(?=[\s;}]|$)`;
const SED = new RegExp(String.raw`^(?:[\s;]*${COMMAND})+[\s;}]*$`);
const MAX_SED_CHARS = 500;

/** A pattern stands where no value can end, and else the slash divides. */
const AWK_TEXT = /"(?:[^"\\\n]|\\.)*"|(?<=(?:^|[~(,!&|{};\n])\s*)\/(?:[^/\\\n]|\\.)+\//g;
const AWK_SIGNS = /^[\w\s$(){}[\];,+\-*/%^=!~?:.&|<>]*$/;
const AWK_WORDS = wordSet(`
  BEGIN END NR NF FNR FS OFS RS ORS FILENAME RSTART RLENGTH SUBSEP IGNORECASE
  length substr index split sub gsub gensub match toupper tolower sprintf int sqrt log exp sin cos atan2 rand srand strftime
  mktime systime asort asorti print printf if else while for do in next exit delete break continue`);
/** Behind "print" it leads into a file, and elsewhere it compares. */
const PRINTS_INTO = /\bprintf?\b(?:[^;{}\n(>]|\([^()]*\))*>/;

function awkOnlyPrints(script: string): boolean {
  const bare = script.replace(AWK_TEXT, ' 0 ');
  const words = bare.match(/[A-Za-z_]\w*(?:\s*\()?/g) ?? [];
  return (
    // In brackets a slash or a quote could end the pattern, or not.
    !/\[[^\]]*[/"]/.test(script) &&
    AWK_SIGNS.test(bare) &&
    !bare.replaceAll('||', '').includes('|') &&
    !PRINTS_INTO.test(bare) &&
    words.every((word) => AWK_WORDS.has(word.replace(/\s*\($/, '')) || /^(?!getline$)[a-z_]\w*$/.test(word))
  );
}

/** They calculate, and read what is opened for them. */
const MODULE = String.raw`(?:calendar|collections|csv|datetime|decimal|docx|json|math|openpyxl|pandas|PIL|pptx|pypdf|random|re|statistics|string|sys|time)(?: as \w+)?`;
const IMPORTS = new RegExp(
  String.raw`import ${MODULE}(?:, ?${MODULE})*(?= *(?:[;\n]|$))|from ${MODULE} import (?=[a-z])`,
  'gi',
);
const REACHES_FURTHER =
  /\b_(?!_version__)|\b(?:exec|eval|compile|getattr|globals|locals|vars|modules|os)\b|\.(?:save|write|to_(?!string))|\bopen\s*\((?![^(),]*(?:, *(?:encoding|newline)=[^(),]*)*\))/;

/** Whether a script only works on what it is given, by the program that reads it. */
export const SCRIPTS = {
  sed: (script) => script.length < MAX_SED_CHARS && SED.test(script),
  awk: awkOnlyPrints,
  python: (script) => !REACHES_FURTHER.test(script) && !/\bimport\b/.test(script.replace(IMPORTS, '')),
  jq: (script) => !/(?<!\.)\b(?:env|import|include)\b|\$ENV|\$__/.test(script),
} satisfies Readonly<Record<string, (script: string) => boolean>>;

interface Grammar {
  isHarmless: (script: string) => boolean;
  /** The options that stand alone, those that a number of texts follow, and those with the script. */
  alone: RegExp;
  valued: Readonly<Record<string, number>>;
  given?: RegExp;
}

const AWK: Grammar = {
  isHarmless: SCRIPTS.awk,
  alone: /^(?:--csv|-F.+|-v\w+=.*)$/s,
  valued: { '-F': 1, '-v': 1 },
};
const GRAMMARS: Readonly<Record<string, Grammar>> = {
  awk: AWK,
  gawk: AWK,
  mawk: AWK,
  sed: {
    isHarmless: SCRIPTS.sed,
    alone: /^(?:-[nErsz]+|--(?:quiet|silent|regexp-extended))$/,
    valued: {},
    given: /^(?:-[nErsz]*e|--expression=?)/,
  },
  jq: {
    isHarmless: SCRIPTS.jq,
    alone:
      /^(?:-[rcSsMCaenjR]+|--(?:raw-output|raw-input|compact-output|slurp|sort-keys|tab|null-input|join-output))$/,
    valued: { '--indent': 1, '--arg': 2 },
  },
};

/** The files that sed, awk or jq works on. Null where its script, or one of its options, may do more. */
export function filesOfScript(name: string, words: readonly Word[]): Word[] | null {
  const grammar = GRAMMARS[name];
  if (!grammar) return null;
  const { isHarmless, alone, valued, given } = grammar;
  const scripts: Word[] = [];
  const files: Word[] = [];
  const rest = [...words];
  for (let word = rest.shift(); word; word = rest.shift()) {
    const { text } = word;
    const [lead] = given?.exec(text) ?? [];
    if (!text.startsWith('-') || text === '-') files.push(word);
    else if (lead) scripts.push(text === lead ? (rest.shift() ?? word) : plainWord(text.slice(lead.length)));
    else if (text in valued) rest.splice(0, valued[text]);
    else if (!alone.test(text) && text !== '--') return null;
  }
  if (scripts.length === 0) scripts.push(...files.splice(0, 1));
  return scripts.length > 0 && scripts.every((script) => isTold(script) && isHarmless(script.text))
    ? files
    : null;
}
