// The programs of a POSIX system that only read, with the options that keep them to it. What is not listed here may do
// anything, and asks.
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { environmentHoldsSecrets, variableWord } from '../environment.ts';
import { gitReads } from '../git/reading.ts';
import { type Given, type GivenOption, optionTable, takeApart } from './options.ts';
import { mayLookAt, maySearch } from '../places.ts';
import { looksOnly, tellsOfItself } from './looking.ts';
import { sedOnlyEdits } from './sed.ts';
import { pythonReads } from '../python/reads-only.ts';
import { asksVersion } from './versions.ts';
import { type Place, plainWord, type Word } from '../words.ts';

interface Program {
  options?: string;
  /** What stands beside the options: nothing, places on the disk, or words that mean something to the program only. */
  operands: 'none' | 'places' | 'words' | RegExp;
  /** The first operand is no place, but this text: a pattern, or a script. */
  first?: RegExp;
  /** It would write to a second one. */
  one?: true;
  /** It prints what is in the files, not only something about them. */
  prints?: true;
  /** Given folders, it goes through what is in them. */
  enters?: true;
  /** With one of these options, it also goes where links in them lead. */
  follows?: RegExp;
  /** Without one of these options it would do more than read. */
  needs?: RegExp;
}

const ANY_TEXT = /^/;
const nothing: Program = { operands: 'none' };
const words = (options = ''): Program => ({ options, operands: 'words' });
const about = (options = ''): Program => ({ options, operands: 'places' });
const prints = (options = ''): Program => ({ options, operands: 'places', prints: true });
/** Everything that follows, as one text. */
const exactly = (operands: RegExp): Program => ({ operands });

const GREP = {
  ...prints(`-EFGPIivwxcLlqsHhnoabrRzTUZyu -e= -m= -A= -B= -C= -# --color --colour --recursive --dereference-recursive --ignore-case --no-ignore-case
    --line-number --count --files-with-matches --files-without-match --only-matching --extended-regexp --fixed-strings
    --perl-regexp --basic-regexp --word-regexp --line-regexp --invert-match --no-messages --no-filename --with-filename
    --text --null --null-data --byte-offset --initial-tab --line-buffered --quiet --silent --regexp= --max-count=
    --context= --after-context= --before-context= --include= --exclude= --exclude-dir= --binary-files= --label=
    --directories= --devices=`),
  first: ANY_TEXT,
  follows: /^(?:-R|--dereference-recursive)$/,
} satisfies Program;
/** It goes through folders without being told to. */
const RIPGREP = {
  ...prints(`-ivwcLlqsHhnoaxSFPUNIu.0p -e= -m= -A= -B= -C= -t= -T= -g= -j= -M= -r= --files --hidden --no-ignore --smart-case
    --ignore-case --case-sensitive --line-number --no-line-number --count --count-matches --files-with-matches
    --files-without-match --follow --only-matching --fixed-strings --word-regexp --invert-match --multiline --heading --no-heading
    --json --stats --text --quiet --column --vimgrep --sort= --type= --type-not= --glob= --iglob= --regexp= --context=
    --after-context= --before-context= --max-count= --max-depth= --max-columns= --replace= --color= --colors= --no-config`),
  first: ANY_TEXT,
  enters: true,
  follows: /^(?:-L|--follow)$/,
} satisfies Program;

/** A script can run commands and write files, so only what prints lines and fields is let through. */
const AWK_STARTS = /system|getline|close|ENVIRON|ARGV|PROCINFO|SYMTAB|@/;
/** A slash before a quote may begin a pattern, in which the quote is a letter. */
const AWK_UNSURE = /\/[^/\n]*"/;

function awkOnlyPrints(script: string): boolean {
  if (AWK_STARTS.test(script.replace(/"(?:[^"\\]|\\.)*"/g, AWK_UNSURE.test(script) ? '$&' : '""')))
    return false;
  if (!/[|>]/.test(script)) return true;
  if (AWK_UNSURE.test(script)) return false;
  // Behind "print" these lead into a file or a program; elsewhere they compare.
  const bare = script.replace(/"(?:[^"\\]|\\.)*"/g, '""').replace(/\|\|/g, '&&');
  return !bare.includes('|') && !/\bprintf?\b(?:[^;{}\n(>]|\([^()]*\))*>/.test(bare);
}

const JQ_PRINTS = /^(?![^]*(?:\benv\b|\$ENV|\bimport\b|\binclude\b|\$__))/;

const PROGRAMS = new Map(
  Object.entries<Program>({
    grep: GREP,
    egrep: GREP,
    fgrep: GREP,
    zgrep: GREP,
    rg: RIPGREP,
    sort: prints(`-bdfghinMruRsVzcCm -k= -t= -S= --key= --field-separator= --buffer-size= --parallel= --sort= --reverse
      --unique --numeric-sort --general-numeric-sort --human-numeric-sort --version-sort --month-sort --random-sort
      --ignore-case --ignore-leading-blanks --ignore-nonprinting --dictionary-order --stable --check --merge
      --zero-terminated --debug`),
    uniq: {
      ...prints(`-cdDiuz -f= -s= -w= --count --repeated --all-repeated --group --unique --ignore-case --skip-fields= --skip-chars=
        --check-chars= --zero-terminated`),
      one: true,
    },
    tr: words('-cCdst --complement --delete --squeeze-repeats'),
    xxd: { ...prints('-bpu -l= -s= -c= -g='), one: true },
    diff: {
      ...prints(`-aBbcCdeEiNlnpqrstTuvwyZ -U= -W= -I= -x= -F= --color --color= --unified --unified= --context --context=
        --brief --report-identical-files --side-by-side --suppress-common-lines --width= --recursive --new-file --text
        --minimal --ignore-case --ignore-all-space --ignore-space-change --ignore-trailing-space --ignore-blank-lines
        --ignore-tab-expansion --exclude= --strip-trailing-cr --expand-tabs --show-c-function --label= --normal
        --speed-large-files --no-dereference --left-column`),
      enters: true,
      follows: /^(?:-r|--recursive)$/,
    },
    jq: {
      ...prints(`-rcSsMCaenjR --raw-output --raw-input --compact-output --slurp --sort-keys --tab --indent= --null-input
        --exit-status --color-output --monochrome-output --ascii-output --join-output --seq --stream`),
      first: JQ_PRINTS,
    },
    unzip: { ...prints('-lpvtqZ1C'), needs: /[lpvtZ]/ },
    zipinfo: prints('-1lsmvh'),
    echo: words(),
    // Not -v nor -R, which run what stands in the index of a list.
    test: about('-abcdefghknLoprsStuwxzGNO'),
    '[': about('-abcdefghknLoprsStuwxzGNO'),
    which: words('-a'),
    whereis: words('-bms'),
    type: words('-afptP'),
    command: exactly(/^-[vV](?: [\w+.][\w.+-]*)+$/),
    pwd: { options: '-LP', operands: 'none' },
    date: {
      options: '-uR -d= -r@ --date= --utc --iso-8601 --rfc-3339= --reference@',
      operands: /^(?:\+[^]*)?$/,
    },
    hostname: { options: '-fisIdA --fqdn --short --ip-address --all-ip-addresses', operands: 'none' },
    mount: nothing,
    // Without a dash, "e" adds the environment that each process was started with, and the keys in it.
    ip: exactly(/^(?:-(?:br|brief|c|color|4|6|s|o|j|p) )*\w+(?: (?:show|list|ls|get)(?: [\w.:/]+)*)?$/),
    nmcli: exactly(
      /^(?:(?:-[tp]|--terse|--pretty|(?:-[fgm]|--fields|--get-values|--mode) [\w.,-]+) )*(?:(?:general|connection|con|device|dev|networking|radio|g|c|d)(?: wifi)?(?: (?:show|status|hostname|connectivity|list)(?: [\w.:@-]+)?)?)?$/,
    ),
    apt: exactly(
      /^(?:list|show|search|policy)(?: (?:-[afnqv]+|--(?:installed|upgrad(?:e)?able|all-versions|names-only|full|quiet)|[\w.+:*][\w.+:*-]*))*$/,
    ),
    dpkg: exactly(/^(?:-[lLsS]|--(?:list|listfiles|status|search))(?: [\w.+:*/][\w.+:*/-]*)*$/),
    'dpkg-query': exactly(
      /^(?:-[lLpsSW]|--(?:list|listfiles|print-avail|status|search|show))(?: (?:(?:-f|--showformat)[= ][^]*|[\w.+:*/][\w.+:*/-]*))*$/,
    ),
    // Not -E, which runs what it expands, nor -p, which may fetch.
    rpm: exactly(
      /^-q[acdfilsR]*(?: (?:--(?:all|list|info|changelog|requires|provides|last)|[\w.+/][\w.+/-]*))*$/,
    ),
    gsettings: exactly(/^(?:get|list-keys|list-schemas|list-recursively|range|describe)(?: [\w./-]+)*$/),
    'xdg-mime': exactly(/^query (?:default|filetype) [\w./+-]+$/),
  }),
);

/** Options that are whole words after one dash. With "=" they take a value. */
const longOptions = (options: string): ReadonlySet<string> => new Set(splitWords(options));

/** What these say of a picture, a film or a PDF. */
const ABOUT_MEDIA = new Map([
  ['identify', longOptions('format= ping quiet verbose')],
  [
    'ffprobe',
    longOptions(
      'v= loglevel= i hide_banner show_format show_streams show_entries= select_streams= of= print_format= pretty',
    ),
  ],
  [
    'exiftool',
    longOptions(
      'DateTimeOriginal CreateDate ModifyDate Make Model Orientation ImageSize GPSPosition FileName Duration d= s s3 S T G j n',
    ),
  ],
  ['pdfinfo', longOptions('f= l= box isodates')],
]);
const IMAGE_CHANGES = longOptions(
  'resize= thumbnail= quality= rotate= crop= density= gravity= extent= background= colorspace= auto-orient strip flip flop',
);
/** To these programs such a name is no file, but a format, an address, a list of names or a command. */
const MEANS_MORE = /^@|[:|]|\.(?:msl|mvg|mpc|ept)$/i;

/** Of a path on Windows. */
const DRIVE = /^[a-z]:(?=[\\/])/i;

/** The files that are named beside the options; null with an option that is not known. */
function filesNamed(options: ReadonlySet<string>, given: readonly Word[], place: Place): Word[] | null {
  const files: Word[] = [];
  const rest = given.values();
  for (const word of rest) {
    const option = /^-(.+)$/.exec(word.text)?.[1];
    if (option && options.has(`${option}=`)) {
      const value = rest.next().value;
      if (!value || value.unknown || value.text.startsWith('@')) return null;
    } else if (
      option ? !options.has(option) : MEANS_MORE.test(word.text.replace(DRIVE, '')) || !mayLookAt(word, place)
    ) {
      return null;
    } else if (!option) {
      files.push(word);
    }
  }
  return files;
}

/** The pictures that `mogrify` works on. Null with an option that is not known. */
export const filesOfPictures = (given: readonly Word[], place: Place) =>
  filesNamed(new Set([...IMAGE_CHANGES, 'path=']), given, place);

/** Of a film: its parts, its size and how it is packed. A filter could read other files. */
const FILM_CHANGES = longOptions(`
  i n y vn an sn hide_banner nostdin ss= t= to= c= c:v= c:a= codec= vcodec= acodec= b:v= b:a= q:v= q:a= qscale:a= crf= preset=
  r= ar= ac= s= map= loglevel= v= movflags= pix_fmt= frames:v= vframes= threads= aspect= tune=`);
/** These are programs of their own. */
const OF_MAGICK = wordSet('mogrify identify compare composite montage conjure stream import display animate');

/** The programs that make one new file of others, and name it last. Null for any other call. */
export function filesOfMaker(name: string, given: readonly Word[], place: Place): Word[] | null {
  if (
    given.some(({ matched }, at) => matched && at === given.length - 1) ||
    OF_MAGICK.has(given[0]?.text ?? '')
  )
    return null;
  if (name === 'ffmpeg') return filesNamed(FILM_CHANGES, given, place);
  if (name === 'pdfunite') return filesNamed(new Set(), given, place);
  return /^(?:convert|magick)$/.test(name) ? filesNamed(IMAGE_CHANGES, given, place) : null;
}

/** Those whose words follow a grammar of their own. */
const OWN_GRAMMAR = new Map<string, (given: readonly Word[], place: Place) => boolean>([
  ['git', gitReads],
  ['printf', ([format]) => format !== undefined && !/^-|%n/.test(format.text) && !format.unknown],
  ['pdftotext', pdfIsPrinted],
  ['python3', pythonLooks],
  ['python', pythonLooks],
  ['env', (given, place) => given.length === 0 && environmentIsPlain(given, place)],
  ['printenv', environmentIsPlain],
  ['tar', archiveIsListed],
  ['sed', linesArePrinted],
  ['awk', fieldsArePrinted],
  ['gawk', fieldsArePrinted],
  ['mawk', fieldsArePrinted],
]);

function pythonLooks(given: readonly Word[], place: Place): boolean {
  return asksVersion('python3', given) || pythonReads(given, place);
}

/** To tar, "host:file" is a file of another computer, at which it signs in. */
const ON_OTHER_COMPUTER = /^[^/]+:/;

/** A secret is masked in what is printed, where it looks like one. One that only has the name of a secret does not. */
function environmentIsPlain(given: readonly Word[], place: Place): boolean {
  if (given.length === 0) return !environmentHoldsSecrets();
  return given.every(
    ({ text, unknown }) => !unknown && /^\w+$/.test(text) && !variableWord(text, place).secret,
  );
}

/** Without the last dash, it writes a file beside the PDF. */
function pdfIsPrinted(given: readonly Word[], place: Place): boolean {
  const [file, output] = given.slice(-2);
  const options = said(given.slice(0, -2));
  return (
    output?.text === '-' &&
    file !== undefined &&
    !file.found &&
    isPlace(file, place) &&
    given.every(({ unknown }) => !unknown) &&
    /^(?:-(?:layout|raw|nopgbrk|q|[fl] \d+)(?: |$))*$/.test(options)
  );
}

const TAR_LISTS =
  optionTable(`-tvzjJa -f= -C= --list --verbose --gzip --bzip2 --xz --zstd --auto-compress --file=
  --directory= --full-time --numeric-owner --wildcards --exclude=`);

/** Its first word is made of letters also without a dash. */
function archiveIsListed([first, ...rest]: readonly Word[], place: Place): boolean {
  if (!first) return false;
  const lead = /^[a-zA-Z]+$/.test(first.text) ? { ...first, text: `-${first.text}` } : first;
  const call = takeApart([lead, ...rest], TAR_LISTS);
  const files = [...(call?.operands ?? []), ...(call?.options ?? []).flatMap(({ value }) => value ?? [])];
  return (
    call !== null &&
    call.options.some(({ name }) => /^(?:-t|--list)$/.test(name)) &&
    files.every((file) => isPlace(file, place) && !ON_OTHER_COMPUTER.test(file.text))
  );
}

/** Of a program that works on lines by a script: that one is harmless, and the files may be shown. */
function scriptIsHarmless(
  given: readonly Word[],
  place: Place,
  {
    options,
    isHarmless,
  }: { options: ReturnType<typeof optionTable>; isHarmless: (script: string) => boolean },
): boolean {
  const call = takeApart(given, options);
  const scripts = call?.options.flatMap(({ name, value }) =>
    /^(?:-e|--expression)$/.test(name) && value ? value : [],
  );
  const [script, ...files] = call?.operands ?? [];
  if (!scripts || (scripts.length === 0 && !script)) return false;
  const named = scripts.length > 0 && script ? [script, ...files] : files;
  const found = named.flatMap((word) => word.found ?? []);
  return (
    (scripts.length > 0 ? scripts : [script]).every((word) => word && !word.found && isHarmless(word.text)) &&
    named.every((word) => mayLookAt(word, place)) &&
    found.every((search) => maySearch(search, place))
  );
}

const SED = {
  options: optionTable(
    '-nErsuz -e= --quiet --silent --regexp-extended --expression= --separate --null-data --posix --debug',
  ),
  isHarmless: sedOnlyEdits,
};
const AWK = { options: optionTable('-F= -v= --field-separator= --assign= --csv'), isHarmless: awkOnlyPrints };
function linesArePrinted(given: readonly Word[], place: Place): boolean {
  return scriptIsHarmless(given, place, SED);
}

function fieldsArePrinted(given: readonly Word[], place: Place): boolean {
  return scriptIsHarmless(given, place, AWK);
}

function isPlace(word: Word, place: Place): boolean {
  return !word.text.startsWith('-') && mayLookAt(word, place);
}

/** Whether a program only reads when it is called like this, and reads nothing that the file guard keeps back. */
export function programReads(name: string, given: readonly Word[], place: Place): boolean {
  if (given.some(({ secret }) => secret)) return false;
  const looks = looksOnly(name, given, place);
  if (looks !== null) return looks || tellsOfItself(name, given) || asksVersion(name, given);
  const own = OWN_GRAMMAR.get(name);
  if (own?.(given, place) || tellsOfItself(name, given)) return true;
  if (own) return false;
  const media = ABOUT_MEDIA.get(name);
  if (media) return filesNamed(media, given, place) !== null;
  // Whatever it is given, it only says it.
  if (name === 'echo' || asksVersion(name, given)) return true;
  const program = PROGRAMS.get(name);
  if (!program) return false;
  if (program.operands instanceof RegExp && program.options === undefined) {
    return (
      given.every(({ text, unknown }) => !unknown && !/\s/.test(text)) && program.operands.test(said(given))
    );
  }
  const call = takeApart(given, optionTable(program.options ?? ''));
  return call !== null && operandsRead(program, call, place);
}

const said = (given: readonly Word[]) => given.map(({ text }) => text).join(' ');
const valuesOf = (options: readonly GivenOption[], name: RegExp) =>
  options.flatMap((option) => (name.test(option.name) && option.value ? option.value.text : []));

function operandsRead(program: Program, { options, operands, files }: Given, place: Place): boolean {
  if (!files.every((file) => mayLookAt(file, place))) return false;
  if (program.needs && !options.some(({ name }) => program.needs?.test(name))) return false;
  if (program.operands === 'none') return operands.length === 0;
  if (program.operands === 'words') return true;
  if (program.operands instanceof RegExp) return program.operands.test(said(operands));

  const patternGiven = options.some(({ name, value }) => value && /^-e$|^--regexp$/.test(name));
  const [first, ...others] = operands;
  const takesText = program.first && !patternGiven;
  if (takesText && !program.first?.test(first?.text ?? '')) return false;
  const places = takesText ? others : operands;
  const named = places.length > 0 ? places : [plainWord('.')];
  if ((program.one && places.length > 1) || !named.every((word) => mayLookAt(word, place))) return false;
  if (!program.prints) return true;

  const found = places.flatMap((word) => word.found ?? []);
  if (!found.every((search) => maySearch(search, place))) return false;
  if (!program.enters && !(program === GREP && options.some(({ name }) => /^-[rR]$|recursive$/.test(name))))
    return true;
  const roots = places.filter((word) => !word.found);
  return maySearch(
    {
      folders: (roots.length > 0 ? roots : named).map(({ text }) => text),
      names: valuesOf(options, /^--include$/),
      without: valuesOf(options, /^--exclude-dir$/),
      follows: options.some(({ name }) => program.follows?.test(name)),
    },
    place,
  );
}
