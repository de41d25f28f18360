// The programs that are the same on every system. `judge/line.ts` says how a row is written.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Row } from '../judge/line.ts';

/** To programs for pictures and films any other name is a format, an address, a list of files or a script. */
const MEDIA_FILE = String.raw`(?![@-])(?:[a-z]:(?=[\\/]))?[^ :|\uFFFD]+(?<!\.(?:msl|mvg|mpc|ept|m3u8?|ffconcat|sdp))`;
/** Some options alone, some with a value, and files. */
const media = (alone: string, valued: string, file = MEDIA_FILE) =>
  new RegExp(String.raw`^(?:(?:-(?:${alone})|-(?:${valued}) (?!@)[^ \uFFFD]+|${file})(?: |$))+$`, 'i');

/** What a film is put through, by numbers: in any other value there could be the name of a file. */
const FILTER = String.raw`[a-z]+(?:=[-\d.:]+)?`;
const FILM = new RegExp(
  String.raw`^(?:-(?:n|y|vn|an|sn|hide_banner|nostdin) |-[av]f ${FILTER}(?:,${FILTER})* |-i ${MEDIA_FILE} |-(?:ss|t|to|c|c:[va]|codec|[av]codec|[bq]:[va]|crf|preset|r|ar|ac|s|map|loglevel|v|movflags|pix_fmt|frames:v|vframes|aspect) [\w.:+-]+ )+${MEDIA_FILE}$`,
);

/** In other formats a document can name further files, or hold programs. */
const FORMAT = '(?:markdown|gfm|commonmark|html5?|docx|odt|plain|epub|pdf|csv|rtf|pptx)';
const DOCUMENT = new RegExp(
  String.raw`^(?:(?:-s|--(?:toc|standalone|number-sections)|(?:-[ftrw] ?|--(?:from|to)[= ])${FORMAT}|(?:-o ?|--output[= ])?[^- ][^ ]*\.(?:md|txt|${FORMAT}))(?: |$))+$`,
);

export const EVERYWHERE: readonly Row[] = [
  [
    'tells',
    `git: status log diff show shortlog rev-parse ls-files rev-list merge-base describe show-ref ls-tree cat-file blame stash+list
    stash+show for-each-ref whatchanged`,
    '!--output !--remerge-diff !--ext-diff !--textconv !--no-index !--contents !--show-signature !--filters !--exec-path !--ignore-revs-file !-S',
  ],
  ['tells', 'git: grep', '!-O !--open-files-in-pager !--ext-grep !--no-index !--untracked'],
  ['says', 'git: reflog', /^(?!.*(?:expire|delete|drop))/],
  [
    'says',
    'git: branch',
    /^(?:(?:-[arv]+|--(?:all|remotes|show-current|verbose|no-color|no-column|sort=[\w:-]+|format=[^ ]+|(?:no-)?(?:merged|contains)(?:[ =][\w./~^-]+)?|list(?: [^- ][^ ]*)*))(?: |$))*$/,
  ],
  ['says', 'git: tag', /^(?:(?:-l|--list)(?: [^- ][^ ]*)*)?$/],
  ['says', 'git: worktree+list'],
  ['says', 'git: remote', /^(?:-v|get-url [\w.-]+)?$/],
  [
    'says',
    'git: config',
    /^(?:--global )?(?:--get )?(?:user\.(?:name|email)|(?:core|init|pull)\.\w+|remote\.[\w-]+\.url)$/,
  ],
  // A new branch or mark loses nothing, and what is fetched changes no file.
  ['light', 'git: switch', /^-c (?!-)[\w./-]+$/],
  ['light', 'git: checkout', /^-b (?!-)[\w./-]+$/],
  ['light', 'git: branch tag', /^(?!-)[\w./-]+$/],
  ['light', 'git: fetch', /^(?:(?:--all|--tags|--prune|-[apqtv]+|origin|upstream)(?: |$))*$/],

  [
    'tells',
    'docker: ps images container+ls image+ls volume+ls network+ls version info logs top port stats system+df',
  ],
  ['says', 'npm: ls list outdated', /^(?:(?:-[ag]|--(?:depth[= ]\d+|all|global|json|long))(?: |$))*$/],
  [
    'says',
    'npm: view info show',
    /^(?:@[\w.-]+\/)?[\w-][\w.-]*(?:@[\w.^~-]+)?(?: [a-z][\w.]*)*(?: --json)?$/,
  ],
  ['says', 'npm: run root prefix', /^(?:-g)?$/],
  // An address that hands nothing along, as a tab could be opened there, too.
  [
    'says',
    'curl',
    /^(?:(?:-[sSLfIi]+|-s?o (?:\/dev\/null|nul)|-w [^ @][^ ]*|-m \d+|--(?:silent|location|head|fail|max-time \d+)) )*(?:https?:\/\/)?[\w.-]+(?:\/[\w./-]*)?$/i,
  ],
  ['pack', 'tar-c', '', /^[^ ]+\.(?:zip|tar|t?gz) /i],
  ['unpack', 'tar-x'],
  // Without the name of a program it only lists what is new.
  [
    'says',
    'winget: upgrade',
    /^(?:--(?:include-unknown|accept-source-agreements|disable-interactivity)(?: |$))*$/,
  ],
  ['says', 'winget: list search show', '!-o !--log !--manifest !-m'],

  ['reads', 'identify', media('ping|quiet|verbose', 'format')],
  [
    'reads',
    'exiftool',
    media(
      'DateTimeOriginal|CreateDate|ModifyDate|Make|Model|Orientation|ImageSize|GPSPosition|FileName|Duration|s3?|[TGjnqr]',
      'd|ext',
    ),
  ],
  ['reads', 'pdfinfo', media('box|isodates', '[fl]')],
  ['reads', 'pdftotext', /^(?:(?:-(?:layout|raw|nopgbrk|q)|-[fl] \d+) )*[^- ][^ ]* -$/],
  // They make new files of others, which stay as they are.
  [
    'join',
    'convert magick',
    media(
      'auto-orient|strip|flip|flop',
      'resize|thumbnail|quality|rotate|crop|density|gravity|extent|background|colorspace',
    ),
  ],
  ['join', 'ffmpeg', FILM],
  ['join', 'pdfunite'],
  ['join', 'pdftotext', /^(?:-(?:layout|raw|nopgbrk|q|[fl] \d+) )*[^- ][^ ]* [^- ][^ ]*$/],
  ['reads', 'pandoc', '>-o >--output', DOCUMENT],
  // Their scripts are read by themselves.
  ['reads', 'sed awk gawk mawk jq'],
];

/** They ask other computers, or read what has no limits. A reader says whether they only look. */
export const LOOKERS = wordSet(`
  ffprobe mediainfo nslookup resolve-dnsname dig host ping tracert traceroute test-connection test-netconnection lpstat lpq getent quser fc-list`);

/** What else these do is no matter of this table. */
export const TELL_VERSION: Readonly<Record<string, ReadonlySet<string>>> = {
  '--version': wordSet(`
    node npm python python3 py java ruby php perl gcc make cmake docker code curl git pip pip3 pwsh ffmpeg ffprobe go jq rg pandoc
    soffice dotnet cargo rustc`),
  '-v': wordSet('node npm docker code php'),
};
