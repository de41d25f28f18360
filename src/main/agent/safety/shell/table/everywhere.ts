// The programs that are the same on every system. What belongs on a line is said in posix.ts.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Row } from '../judge/line.ts';

const LISTS = `-0123456789abcdeEFilmMnopqrstuvwz# -SG=text -LU= --all --branches --tags --remotes --oneline --graph --decorate --stat
  --shortstat --numstat --summary --name-only --name-status --author= --since= --until= --after= --before= --grep=text --format=text
  --pretty=text --date= --patch --no-patch --reverse --merges --no-merges --first-parent --follow --abbrev-commit --max-count=
  --skip= --cached --staged --word-diff --color --no-color --color-words --unified= --diff-filter= --ignore-all-space --check
  --exit-code --quiet --count --short --branch --porcelain --show-stash --untracked-files --untracked-files= --ignored --long
  --verbose --others --exclude-standard --deleted --modified --show-toplevel --abbrev-ref --is-inside-work-tree --numbered --email
  --tags --always --dirty --line-number --ignore-case --files-with-matches --fixed-strings --word-regexp`;

export const EVERYWHERE: readonly Row[] = [
  [
    `git: status log diff show shortlog rev-parse ls-files rev-list merge-base describe show-ref ls-tree cat-file stash+list stash+show for-each-ref whatchanged`,
    LISTS,
    'sees',
  ],
  ['git: grep', LISTS, 'text sees'],
  ['git: blame', '-wlstenfcMC -L= --date= --porcelain', 'sees'],
  ['git: reflog', LISTS],
  [
    'git: branch',
    /^(?:(?:-[arv]+|--(?:all|remotes|show-current|verbose|no-color|no-column|sort=[\w:-]+|format=[^ ]+|(?:no-)?(?:merged|contains)(?:[ =][\w./~^-]+)?|list(?: [^- ][^ ]*)*))(?: |$))*$/,
    'any',
  ],
  ['git: remote', /^(?:-v|get-url [\w.-]+)?$/],
  [
    'git: config',
    /^(?:--global )?(?:--get )?(?:user\.(?:name|email)|(?:core|init|pull)\.\w+|remote\.[\w-]+\.url)$/,
  ],
  // A new branch or mark loses nothing, and what is fetched changes no file.
  ['git: switch', /^-c (?!-)[\w./-]+$/, 'light'],
  ['git: checkout', /^-b (?!-)[\w./-]+$/, 'light'],
  ['git: branch tag', /^(?!-)[\w./-]+$/, 'light'],
  ['git: fetch', /^(?:(?:--all|--tags|--prune|-[apqtv]+|origin|upstream)(?: |$))*$/, 'light'],

  [
    `docker: ps images container+ls image+ls volume+ls network+ls version info logs top port stats system+df`,
    '-aqnst -f= --all --quiet --tail= --since= --timestamps --no-stream --filter= --format=text --no-trunc --size',
    'sees',
  ],
  ['npm: ls list outdated', '-ag --depth= --all --global --json --long'],
  ['npm: view info show', /^(?:@[\w.-]+\/)?[\w-][\w.-]*(?:@[\w.^~-]+)?(?: [a-z][\w.]*)*(?: --json)?$/],
  ['npm: run root prefix', /^(?:-g)?$/],
  // As a tab could be opened there, too.
  ['curl', '-sSLfIi -o=nowhere -w=caption -m= --silent --location --head --fail --max-time=', 'page'],
  [
    'node npm python python3 py java ruby php perl gcc make cmake docker code curl git pip pip3 pwsh ffmpeg ffprobe go jq rg pandoc soffice',
    /^--version$/,
  ],
  ['node npm docker code php', /^-v$/],
  ['tar: -c', '', 'join to from', /^[^ ]+\.(?:zip|tar|t?gz) /i],
  ['tar: -x', '', 'unpack from to'],
  // Without the name of a program it only lists what is new.
  ['winget: upgrade', '--include-unknown --accept-source-agreements --disable-interactivity'],
  [
    'winget: list search show',
    '-eqns --id=text --name=text --exact --source=text --accept-source-agreements --disable-interactivity',
    'text',
  ],
];

/** Whatever they are told, they do no harm to speak of. So a reader says whether they only look, and no line holds their options. */
export const LOOKERS = wordSet(`
  bc comm nl paste fold fmt shuf od hexdump strings lscpu lsof lpstat lpq sensors upower acpi pstree vmstat lsb_release xdg-user-dir
  history getent fc-list quser ffprobe mediainfo nslookup ping tracert traceroute test-connection test-netconnection compare-object
  notify-send`);

/** Their options are whole words after one dash. */
export const MEDIA: readonly Row[] = [
  ['identify', '-format=caption -ping -quiet -verbose', 'media'],
  [
    'exiftool',
    `-DateTimeOriginal -CreateDate -ModifyDate -Make -Model -Orientation -ImageSize -GPSPosition -FileName -Duration -d=text -s -s3 -S -T
    -G -j -n -q -r -ext=text`,
    'media',
  ],
  ['pdfinfo', '-f= -l= -box -isodates', 'media'],
  ['pdftotext', /^(?:(?:-(?:layout|raw|nopgbrk|q)|-[fl] \d+) )*[^- ][^ ]* -$/],
  // They make new files of others, which stay as they are.
  [
    'convert magick',
    `-resize=text -thumbnail=text -quality= -rotate= -crop= -density= -gravity= -extent= -background=text -colorspace= -auto-orient -strip
    -flip -flop`,
    'join from to',
  ],
  [
    'ffmpeg',
    `-i=from -n -y -vn -an -sn -hide_banner -nostdin -ss= -t= -to=time -c= -c:v= -c:a= -codec= -vcodec= -acodec= -b:v= -b:a= -q:v= -q:a=
    -crf= -preset= -r= -ar= -ac= -s= -map= -loglevel= -v= -movflags= -pix_fmt= -frames:v= -vframes= -aspect= -vf=filter -af=filter`,
    'join from to',
  ],
  ['pdfunite', '', 'join from to'],
];
