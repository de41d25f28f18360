// The programs of a POSIX system. Before a letter or a word goes on a line: can it name a file, can the program run one of its
// words or what comes down the pipe, or read settings that do?
import type { Row } from '../judge/line.ts';

const GREP = `-EFGPIivwxcLlqsHhnoabTZyUz# -e=text -mABC= -r:searches -R:follows --color --color= --recursive:searches
  --dereference-recursive:follows --ignore-case --line-number --count --files-with-matches --files-without-match
  --only-matching --extended-regexp --fixed-strings --perl-regexp --word-regexp --line-regexp --invert-match --no-messages
  --no-filename --with-filename --text --regexp=text --max-count= --context= --after-context= --before-context=
  --include=names --exclude=text --exclude-dir=without`;
const SUMS = '-btz --tag --binary --text -c --check --quiet --status --ignore-missing';

export const POSIX: readonly Row[] = [
  // What they are given they only say, count or wait for.
  ['echo : true false seq sleep expr factor', /^/, 'any'],
  ['basename dirname', '-asz=', 'any'],
  ['printf', /^(?![^ ]*%n)[^-\uFFFD]/, 'any'],
  [
    '[ test',
    /^(?:! )?(?:-[a-uw-zGLNOS] \S+|\S+ (?:[!=]?=|[<>]|-(?:eq|ne|lt|le|gt|ge|nt|ot|ef)) \S*)(?: \])?$/,
  ],
  ['exit return break continue wait', /^\d*$/],
  ['set', /^(?:[-+](?:[eux]+|[eux]*o (?:pipefail|errexit|nounset))(?: |$))+$/, 'any'],
  ['which whereis whatis apropos type', '-abmsptP', 'sees'],
  ['command', /^-[vV](?: [\w+.][\w.+-]*)+$/],
  ['pwd tty arch logname users nproc hostid lsmod uuidgen', '-LPs --all'],

  // About files
  [
    'ls dir vdir',
    `-1aAbBcCdfFgGhHiklLmnNopqQrRsStuUvxXZ -IwT= --color --color= --all --almost-all --human-readable --reverse --recursive --size
    --directory --classify --full-time --group-directories-first --sort= --time= --time-style=any --format= --ignore= --hide=`,
    'sees',
  ],
  ['stat', '-Ltf -c=any --format=any --printf=any', 'sees'],
  ['file', '-bhikLNr0 --mime-type --mime-encoding --mime --brief --extension', 'sees'],
  ['readlink realpath', '-efmnqsz', 'sees'],
  [
    'du',
    `-0abchHklLmPsSx -Bdt= --max-depth= --exclude= --si --apparent-size --time --summarize --human-readable --total --all`,
    'sees',
  ],
  ['df', '-ahHiklPT -Btx= --human-readable --total --output --output= --local --si', 'sees'],
  ['tree', '-adflxhDspugitrvcCnNFJ -LPI= --noreport --du --dirsfirst --filelimit= --prune', 'sees'],
  ['wc', '-clLmw --lines --words --chars --bytes', 'sees'],
  ['md5sum sha1sum sha224sum sha256sum sha384sum sha512sum b2sum', SUMS, 'sees'],
  ['cmp', '-bls -in=', 'reads'],

  // What is in them
  ['cat tac rev', '-AbeEnstTuv', 'reads'],
  ['head', '-qvz# -nc= --lines= --bytes= --quiet', 'reads'],
  ['tail', '-fqvz# -nc= --lines= --bytes= --quiet', 'reads'],
  ['cut', '-nsz -dbcf= --delimiter= --fields= --characters= --complement --output-delimiter=', 'reads'],
  ['column', '-txJne -scoNRH= --table --separator=', 'reads'],
  ['base64 base32', '-di -w= --decode --wrap=', 'reads'],
  ['zcat bzcat xzcat zstdcat', '-f', 'reads'],
  [
    'sort',
    `-bdfghinMruRsVzcCm -ktS= -o=writes --key= --field-separator= --reverse --unique --numeric-sort --human-numeric-sort
    --version-sort --ignore-case --stable --output=writes`,
    'reads',
  ],
  [
    'uniq',
    '-cdDiuz -fsw= --count --repeated --all-repeated --all-repeated= --unique --ignore-case',
    'reads writes',
  ],
  ['xxd', '-bpu -lscg=', 'reads writes'],
  ['tr', '-cCdst --delete --squeeze-repeats --complement', 'text'],
  ['grep egrep fgrep', GREP, 'text reads'],
  [
    'diff',
    `-aBbcCdeEinNpqstTuvwyZ# -UWx= -r:follows --color --color= --brief --side-by-side --suppress-common-lines --width=
    --recursive:follows --ignore-case --ignore-all-space --ignore-space-change --unified --unified=`,
    'searches',
  ],
  ['awk gawk mawk', '-F=any -v=text --csv', 'awk reads'],
  ['sed', '-nErsz -e=sed --quiet --silent --regexp-extended --expression=sed', 'sed reads'],
  ['sed: -i', '-nErsz -e=sed --quiet --silent --regexp-extended --expression=sed', 'sed adds'],
  [
    'jq',
    `-rcSsMCaenjR --raw-output --raw-input --compact-output --slurp --sort-keys --tab --indent= --null-input --join-output`,
    'jq reads',
  ],
  ['unzip', /^-[lvtZpqC1]*[lvtZp][lvtZpqC1]*(?: [^ -][^ ]*)+$/],
  ['tar', /^-?(?=\w*t)[tvzjJ]+f (?![^/ ]+:)[^ ]+(?: [^- ][^ ]*)*$/],
  // Other formats can name further files, or hold programs.
  [
    'pandoc',
    '-s -o=to -ftrw=format --toc --standalone --number-sections --from=format --to=format --output=to',
    'join from',
    /^(?:(?:-[^ ]+|[^ ]+\.(?:md|markdown|docx|odt|html?|txt|epub|pdf|csv|rtf|pptx)|[a-z\d]+)(?: |$))*$/,
  ],

  // About the computer and what runs on it
  ['cal ncal', '-13yjmswh -nAB=', 'sees'],
  [
    'date',
    /^(?:(?:-[uR]|-I\w*|--utc|--iso-8601(?:=\w+)?|--rfc-3339=\w+|-[dr] ?[^ ]+|--date[= ][^ ]+|\+[^ ]*)(?: |$))*$/,
    'any',
  ],
  ['free', '-bkmgthlvw -cs= --human --mega --giga', ''],
  ['uname whoami groups id', '-asnrvmpioguGnrz', 'sees'],
  ['hostname', '-fisIdA --fqdn --short'],
  ['uptime who w', '-abdHlmpqrstTufips'],
  ['lsblk', '-abdfiJlmnOpPrStT -o= --output=', 'sees'],
  ['lsusb lspci', '-vtnkmb'],
  ['pgrep pidof', '-aflnoxcisvi -udP=', 'sees'],
  ['top', '-bcHiS -nodpuw=', ''],
  [
    'ps',
    /^(?!.*environ)(?:(?:-[AadeflFHjLMNTwyZ]+|[acfghjlmnrsSTuvwxX]+|--(?:forest|no-headers|sort[= ][-+%\w,]+)|(?:-[a-zA-Z]*[oO]|[acfghjlmnrsSTuvwxX]*o|--format)[= ]?[\w,%:=+]+|(?:-[pCuUgGtq]|--(?:p?pid|user))[= ]?[\w.,+-]+)(?: |$))*$/,
    'any',
  ],
  [
    'journalctl',
    `-rfkxeqb# -upogSUt= -n? --since= --until= --no-pager --unit= --user --system --disk-usage --list-boots --priority= --lines= --output=
    --reverse --grep= --dmesg --boot --boot=`,
    'sees',
  ],
  [
    'ip',
    /^(?:-(?:br|brief|c|color|4|6|s|j|p|o) )*(?:a|addr|address|r|route|l|link|n|neigh)(?: (?:show|list|ls|get)(?: [\w.:/]+)*)?$/,
  ],
  ['ss netstat', '-antulpewiHrso46x', 'sees'],

  // What is installed
  ['dpkg', /^(?:-[lLsS]|--(?:list|listfiles|status|search))(?: [\w.+:*/][\w.+:*/-]*)*$/],

  // They change files.
  [
    'cp',
    `-adpruvRLHPx -n:keeps -fi:replaces -t=to --archive --recursive --force:replaces --no-clobber:keeps --interactive:replaces --verbose --update --preserve
    --target-directory=to`,
    'copy from to',
  ],
  ['ln', '-sfvri --symbolic --force --relative', 'copy from to'],
  [
    'mv',
    '-uv -n:keeps -fi:replaces -t=to --force:replaces --no-clobber:keeps --interactive:replaces --verbose --update --target-directory=to',
    'move from to',
  ],
  ['rm unlink rmdir', '-dfiIrRvp --force --recursive --verbose --dir --parents', 'deletes'],
  ['mkdir', '-pv --parents --verbose', 'makes'],
  ['touch', '-amcd= --date= --no-create', 'creates'],
  ['tee', '-i -a:adds --append:adds', 'writes'],
  ['truncate', '-cs= --size=', 'writes'],

  ['zip', '-rqjvXD#', 'join to from', /^(?:-[^ ]+ )*[^ ]+\.zip /],
  ['unzip', '-qno -d=to', 'unpack from'],

  // The user can undo these in a moment.
  ['pactl', /^set-(?:sink|source)-(?:volume|mute) @?[\w.-]+@? [+-]?[\w%.]+$/, 'light'],
  ['brightnessctl', /^(?:-[qm] |--(?:quiet|machine-readable) )*(?:s|set) [\d%+-]+$/, 'light'],
  [
    'playerctl',
    /^(?:-p [\w.]+ )?(?:play|pause|play-pause|stop|next|previous|volume [\d.+-]+|position [\d.+-]+)$/,
    'light',
  ],
  ['mktemp', /^(?:-d)?$/, 'light'],
  [
    'gsettings',
    /^set org\.gnome\.desktop\.interface (?:color-scheme|text-scaling-factor|show-battery-percentage|clock-[\w-]+) '?[\w.-]+'?$/,
    'light',
  ],
];
