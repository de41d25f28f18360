// The programs of a POSIX system that only read, with the options that keep them to it. What is not listed here may do
// anything, and asks.
import { splitWords } from '../../../../shared/text/strings.ts';
import { environmentHoldsSecrets } from './environment.ts';
import { gitReads } from './git.ts';
import { type Given, type GivenOption, optionTable, takeApart } from './options.ts';
import { mayLookAt, maySearch } from './places.ts';
import { pythonReads } from './python/reads-only.ts';
import { asksVersion } from './versions.ts';
import { type Place, plainWord, type Word } from './words.ts';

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
  ...prints(`-EFGPIivwxcLlqsHhnoabrzTU -e= -m= -A= -B= -C= -# --color --colour --recursive --ignore-case --line-number
    --count --files-with-matches --files-without-match --only-matching --extended-regexp --fixed-strings --perl-regexp
    --word-regexp --invert-match --no-messages --no-filename --with-filename --text --quiet --regexp= --max-count=
    --context= --after-context= --before-context= --include= --exclude= --exclude-dir=`),
  first: ANY_TEXT,
};
const DIGEST = about('-bctz --tag --check --quiet --status --ignore-missing --binary --text');

/** A script can run commands and write files, so only what prints lines and fields is let through. */
const SED_PRINTS = /^(?:(?:\d+|\$)(?:,\+?(?:\d+|\$))?[pqd];?)+$/;
const AWK_PRINTS = /^(?![^]*(?:system|getline|ENVIRON|ARGV|PROCINFO|SYMTAB))[^|>@]*$/;
const JQ_PRINTS = /^(?![^]*(?:\benv\b|\$ENV|\bimport\b|\binclude\b|\$__))/;

const PROGRAMS = new Map(
  Object.entries<Program>({
    ls: about(`-aAbBcCdfFgGhHiklLmnNopqQrRsStuUvxXZ1 -I= -w= --all --almost-all --color --human-readable --recursive
      --group-directories-first --full-time --time-style= --sort= --time= --reverse --directory --size --classify
      --inode --si --hide= --ignore=`),
    cat: prints('-AbeEnstTuv --number --number-nonblank --show-all --squeeze-blank'),
    zcat: prints(),
    tac: prints(),
    nl: prints('-b= -w= -s= -n='),
    rev: prints(),
    head: prints('-qv -n= -c= -# --lines= --bytes= --quiet'),
    tail: prints('-qv -n= -c= -# --lines= --bytes= --quiet'),
    grep: GREP,
    egrep: GREP,
    fgrep: GREP,
    wc: about('-clmwL --lines --words --bytes --chars --max-line-length'),
    sort: prints(`-bdfghinMruRsVz -k= -t= --key= --field-separator= --reverse --unique --numeric-sort --version-sort
      --human-numeric-sort --ignore-case`),
    uniq: {
      ...prints('-cdDiuz -f= -s= -w= --count --repeated --all-repeated --unique --ignore-case'),
      one: true,
    },
    cut: prints('-sz -d= -f= -c= -b= --delimiter= --fields= --characters= --output-delimiter= --complement'),
    tr: words('-cCdst --complement --delete --squeeze-repeats'),
    column: prints('-tx -s= -c= -o= --table --separator='),
    paste: prints('-sz -d='),
    comm: prints('-123'),
    fold: prints('-bs -w='),
    strings: prints('-an -n='),
    od: prints('-bcxv -A= -t= -N= -j='),
    xxd: { ...prints('-bpu -l= -s= -c= -g='), one: true },
    diff: {
      ...prints(
        '-uqbwBiEyZ -U= -W= --color --unified= --brief --side-by-side --suppress-common-lines --width=',
      ),
      enters: true,
    },
    cmp: prints('-bls'),
    sed: { ...prints('-nEr --quiet --silent --regexp-extended'), first: SED_PRINTS },
    awk: { ...prints('-F='), first: AWK_PRINTS },
    jq: {
      ...prints('-rcSsMCaenj --raw-output --compact-output --slurp --sort-keys --tab'),
      first: JQ_PRINTS,
    },
    unzip: { ...prints('-lpvtqZ1C'), needs: /[lpvtZ]/ },
    zipinfo: prints('-1lsmvh'),
    stat: about('-Lft -c= --format= --printf= --dereference --file-system --terse'),
    file: about('-bkLiz --brief --mime --mime-type --mime-encoding --dereference'),
    du: about(
      '-achskmxbS0 -d= --max-depth= --summarize --human-readable --total --apparent-size --exclude= --all',
    ),
    df: about('-ahHikTPlm -t= -x= --human-readable --output --total --local'),
    tree: about(
      `-adfhpugsDrtCinNQS -L= -I= -P= --du --dirsfirst --noreport --filelimit= --gitignore --prune --si`,
    ),
    ...Object.fromEntries(
      splitWords('md5sum sha1sum sha224sum sha256sum sha384sum sha512sum b2sum cksum').map((name) => [
        name,
        DIGEST,
      ]),
    ),
    realpath: about('-emqsz --relative-to='),
    readlink: about('-efmnqz'),
    basename: words('-az -s= --suffix='),
    dirname: words('-z'),
    echo: words(),
    seq: words('-w -s= -f='),
    sleep: words(),
    true: words(),
    // Not -v nor -R, which run what stands in the index of a list.
    test: about('-abcdefghknLoprsStuwxzGNO'),
    which: words('-a'),
    whereis: words('-bms'),
    type: words('-afptP'),
    command: exactly(/^-[vV](?: [\w+.][\w.+-]*)+$/),
    pwd: { options: '-LP', operands: 'none' },
    date: {
      options: '-uR -d= -r@ --date= --utc --iso-8601 --rfc-3339= --reference@',
      operands: /^(?:\+[^]*)?$/,
    },
    free: { options: '-bhkmgtwl --human --mega --giga --total --wide', operands: 'none' },
    uname: { options: '-asnrvmpio --all', operands: 'none' },
    whoami: nothing,
    id: words('-ugGnr'),
    groups: words(),
    nproc: { options: '--all', operands: 'none' },
    arch: nothing,
    uptime: { options: '-ps --pretty --since', operands: 'none' },
    who: { options: '-abHqu', operands: 'none' },
    hostname: { options: '-fisIdA --fqdn --short --ip-address --all-ip-addresses', operands: 'none' },
    lsb_release: { options: '-aidrcs --all --short', operands: 'none' },
    locale: words('-a'),
    lscpu: { options: '-ae -p --json --parse', operands: 'none' },
    lsblk: { options: '-abdflmnprStJP -o= --json --output= --fs --bytes', operands: /^(?:\/dev\/\w+ ?)*$/ },
    lsusb: { options: '-tv', operands: 'none' },
    lspci: { options: '-vknmt', operands: 'none' },
    lsmod: nothing,
    mount: nothing,
    // Without a dash, "e" adds the environment that each process was started with, and the keys in it.
    ps: exactly(
      /^(?!.*environ)(?:(?:[ajlruvwxfTS]+|[ajlruvwxfTS]*o [\w,=%]+|-[AadefFjlHTMwyL]+|-[AadefFjlHTMwyL]*[opCuU] [\w,=%.-]+|--(?:sort|no-headers|forest|ppid|pid)(?:[= ][\w,+%-]+)?)(?: |$))*$/,
    ),
    ip: exactly(/^(?:-(?:br|brief|c|color|4|6|s|o|j|p) )*\w+(?: (?:show|list|ls|get)(?: [\w.:/]+)*)?$/),
    nmcli: exactly(
      /^(?:(?:-[tp]|--terse|--pretty|(?:-[fgm]|--fields|--get-values|--mode) [\w.,-]+) )*(?:general|connection|con|device|dev|networking|radio)(?: (?:show|status|hostname|connectivity|list)(?: [\w.:@-]+)?)?$/,
    ),
    apt: exactly(
      /^(?:list|show|search|policy)(?: (?:-[afnqv]+|--(?:installed|upgrad(?:e)?able|all-versions|names-only|full|quiet)|[\w.+:*][\w.+:*-]*))*$/,
    ),
    dpkg: exactly(/^(?:-[lLsS]|--(?:list|listfiles|status|search))(?: [\w.+:*/][\w.+:*/-]*)*$/),
    'dpkg-query': exactly(/^(?:-[lLsS]|--(?:list|listfiles|status|search))(?: [\w.+:*/][\w.+:*/-]*)*$/),
    // Not -E, which runs what it expands, nor -p, which may fetch.
    rpm: exactly(
      /^-q[acdfilsR]*(?: (?:--(?:all|list|info|changelog|requires|provides|last)|[\w.+/][\w.+/-]*))*$/,
    ),
    flatpak: exactly(/^(?:list|info|search)(?: [\w.][\w.-]*)*$/),
    snap: exactly(/^(?:list|info|find)(?: [\w.][\w.-]*)*$/),
    systemctl: exactly(
      /^(?:--user )?(?:status|list-units|list-unit-files|list-timers|is-active|is-enabled|show)(?: (?:--(?:no-pager|all|failed|type=\w+|state=\w+)|-[al]|[\w.@][\w.@:-]*))*$/,
    ),
    gsettings: exactly(/^(?:get|list-keys|list-schemas|list-recursively|range|describe)(?: [\w./-]+)*$/),
    'xdg-mime': exactly(/^query (?:default|filetype) [\w./+-]+$/),
    timedatectl: exactly(/^(?:status|show|list-timezones)?$/),
    hostnamectl: exactly(/^(?:status)?$/),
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
const MEANS_MORE = /^@|[:|]/;

/** The files that are named beside the options; null with an option that is not known. */
function filesNamed(options: ReadonlySet<string>, given: readonly Word[], place: Place): Word[] | null {
  const files: Word[] = [];
  const rest = given.values();
  for (const word of rest) {
    const option = /^-(.+)$/.exec(word.text)?.[1];
    if (option && options.has(`${option}=`)) {
      const value = rest.next().value;
      if (!value || value.unknown || value.text.startsWith('@')) return null;
    } else if (option ? !options.has(option) : MEANS_MORE.test(word.text) || !mayLookAt(word, place)) {
      return null;
    } else if (!option) {
      files.push(word);
    }
  }
  return files;
}

/** The programs that make one new file of others, and name it last. Null for any other call. */
export function filesOfMaker(name: string, given: readonly Word[], place: Place): Word[] | null {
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
  ['env', environmentIsPlain],
  ['printenv', environmentIsPlain],
  [
    'tar',
    ([letters, ...files], place) =>
      listsArchive(letters) &&
      files.every((file) => isPlace(file, place) && !ON_OTHER_COMPUTER.test(file.text)),
  ],
]);

function pythonLooks(given: readonly Word[], place: Place): boolean {
  return asksVersion('python3', given) || pythonReads(given, place);
}

/** To tar, "host:file" is a file of another computer, at which it signs in. */
const ON_OTHER_COMPUTER = /^[^/]+:/;

function environmentIsPlain(given: readonly Word[]): boolean {
  return given.length === 0 && !environmentHoldsSecrets();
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

function listsArchive(letters?: Word): boolean {
  return /^-?(?=[a-zA-Z]*t)[tvzjJf]+$/.test(letters?.text ?? '');
}

function isPlace(word: Word, place: Place): boolean {
  return !word.text.startsWith('-') && mayLookAt(word, place);
}

/** Whether a program only reads when it is called like this, and reads nothing that the file guard keeps back. */
export function programReads(name: string, given: readonly Word[], place: Place): boolean {
  if (given.some(({ secret }) => secret)) return false;
  const own = OWN_GRAMMAR.get(name);
  if (own) return own(given, place);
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
  if (!program.enters && !(program === GREP && options.some(({ name }) => /^-r$|^--recursive$/.test(name))))
    return true;
  const roots = places.filter((word) => !word.found);
  return maySearch(
    {
      folders: (roots.length > 0 ? roots : named).map(({ text }) => text),
      names: valuesOf(options, /^--include$/),
      without: valuesOf(options, /^--exclude-dir$/),
    },
    place,
  );
}
