// The programs of a POSIX system. `judge/line.ts` says how a row is written. Before one is added, ask of each of its options: can
// it write a file, run one of its words, or read settings that do?
import type { Row } from '../judge/line.ts';

export const POSIX: readonly Row[] = [
  // What they are given they only say, count or wait for.
  [
    'says',
    'echo : true false seq sleep expr factor basename dirname tr pwd tty arch logname users nproc hostid',
  ],
  ['says', 'printf', /^(?![^ ]*%n)[^-\uFFFD]/],
  [
    'says',
    '[ test',
    /^(?:! )?(?:-[a-uw-zGLNOS] \S+|\S+ (?:[!=]?=|[<>]|-(?:eq|ne|lt|le|gt|ge|nt|ot|ef)) \S*)(?: \])?$/,
  ],
  ['says', 'exit return break continue wait', /^\d*$/],
  ['says', 'set', /^(?:[-+](?:[eux]+|[eux]*o (?:pipefail|errexit|nounset))(?: |$))+$/],
  ['says', 'command', /^-[vV](?: [\w+.][\w.+-]*)+$/],
  ['says', 'hash history', /^\d*$/],
  ['light', 'notify-send'],

  // About files
  [
    'tells',
    'ls dir vdir stat readlink realpath df which whereis whatis apropos type locate lsof',
    '!-D !-k !-m',
  ],
  ['tells', 'file', '!-C !--compile !-m !--magic-file !-f !--files-from'],
  ['tells', 'du wc', '!--files0-from'],
  ['tells', 'md5sum sha1sum sha224sum sha256sum sha384sum sha512sum b2sum cksum'],
  ['tells', 'tree', '>-o !-R !--fromfile'],
  ['tells', 'fd fdfind', '!-x !-X !--exec !--exec-batch'],

  // What is in them
  [
    'reads',
    'cat tac rev head tail cut column base64 base32 zcat bzcat xzcat cmp comm join paste fold fmt nl od hexdump expand',
  ],
  ['reads', 'zstdcat', '!-o !--trace'],
  ['reads', 'strings', '!--target'],
  ['reads', 'bc'],
  ['reads', 'sort', '>-o >--output !--compress-program !--files0-from'],
  ['reads', 'shuf', '>-o >--output'],
  ['last', 'uniq xxd'],
  ['reads', 'grep egrep fgrep', '*-r *-R *-d *--recursive *--dereference-recursive *--directories'],
  ['searches', 'rg', '!--pre !--hostname-bin'],
  ['searches', 'diff'],
  ['reads', 'unzip', /^-[lvtZpqC1]*[lvtZp][lvtZpqC1]*(?: [^ -][^ ]*)+$/],
  ['reads', 'tar', /^-?(?=\w*t)[tvzjJ]+f (?![^/ ]+:)[^ ]+(?: [^- ][^ ]*)*$/],

  // About the computer and what runs on it
  ['says', 'upower acpi'],
  ['says', 'cal ncal', '!-f !--file'],
  [
    'says',
    'date',
    /^(?:(?:-[uR]|-I\w*|--utc|--iso-8601(?:=\w+)?|--rfc-3339=\w+|-[dr] ?[^ ]+|--date[= ][^ ]+|\+[^ ]*)(?: |$))*$/,
  ],
  [
    'tells',
    'free uname whoami groups id uptime w who last top lscpu lsblk lsmod vmstat lsb_release xdg-user-dir pstree netstat',
  ],
  ['tells', 'lspci lsusb pidof', '!-A !-O !-D'],
  ['tells', 'pgrep', '!-F !--pidfile'],
  ['tells', 'sensors', '!-s !--set'],
  ['says', 'hostname', /^(?:-[fisIdA]+|--fqdn|--short)?$/],
  ['says', 'timedatectl hostnamectl', /^(?:status)?$/],
  ['says', 'man', /^(?:-[kf] )?(?:\d )?[\w+-][\w.+-]*$/],
  [
    'says',
    'ps',
    /^(?!.*environ)(?:(?:-[AadeflFHjLMNTwyZ]+|[acfghjlmnrsSTuvwxX]+|--(?:forest|no-headers|sort[= ][-+%\w,]+)|(?:-[a-zA-Z]*[oO]|[acfghjlmnrsSTuvwxX]*o|--format)[= ]?[\w,%:=+]+|(?:-[pCuUgGtq]|--(?:p?pid|user))[= ]?[\w.,+-]+)(?: |$))*$/,
  ],
  [
    'tells',
    'journalctl',
    `!--vacuum-size !--vacuum-time !--vacuum-files !--rotate !--flush !--sync !--relinquish-var !--smart-relinquish-var
    !--setup-keys !--update-catalog !--cursor-file !--image !--force`,
  ],
  [
    'tells',
    'dmesg',
    '!-c !-C !-D !-E !-n !--clear !--read-clear !--console-off !--console-on !--console-level',
  ],
  [
    'says',
    'ip',
    /^(?:-(?:br|brief|c|color|4|6|s|j|p|o) )*(?:a|addr|address|r|route|l|link|n|neigh)(?: (?:show|list|ls|get)(?: [\w.:/]+)*)?$/,
  ],
  ['tells', 'ss', '!-D !-K !-F !--diag !--kill !--filter'],
  ['says', 'crontab', /^-l$/],

  // What is installed
  [
    'tells',
    'dpkg',
    /^(?:-[lLsS]|--(?:list|listfiles|status|search|get-selections))(?: [\w.+:*/][\w.+:*/-]*)*$/,
  ],
  ['tells', 'dpkg-query'],
  ['says', 'apt-cache: search show policy depends rdepends', /^(?:(?!-)[\w.+:*-]+(?: |$))*$/],
  ['says', 'apt-mark: showmanual showauto showhold', /^$/],
  ['says', 'rpm', /^-q[ailRcd]*(?: --(?:qf|queryformat)[ =][^ ]+| [\w*][\w.+*-]*)*$/],

  // They change files.
  [
    'copy',
    'cp',
    '>-t >--target-directory 0-n 0--no-clobber 1-f 1-i 1--force 1--interactive !-T !--no-target-directory',
  ],
  ['copy', 'ln'],
  [
    'move',
    'mv',
    '>-t >--target-directory 0-n 0--no-clobber 1-f 1-i 1--force 1--interactive !-T !--no-target-directory',
  ],
  ['deletes', 'rm unlink rmdir'],
  ['makes', 'mkdir', '!-m !--mode'],
  ['creates', 'touch'],
  ['writes', 'tee', '+-a +--append'],
  ['writes', 'truncate'],
  ['adds', 'sed-i'],
  ['pack', 'zip', '!-m !-d !-T !-@ !-b !-O', /^(?:-[^ ]+ )*[^ ]+\.zip /],
  ['unpack', 'unzip', '>-d !-j !-:', /^(?:-[^ d]+ )*[^- ][^ ]*(?: -d [^ ]+)?$/],

  // The user can undo these in a moment.
  ['says', 'pactl', /^(?:get-|list(?: |$)|info$)/],
  ['says', 'gsettings', /^(?:get|range|list-\w+)(?: |$)/],
  ['light', 'pactl', /^set-(?:sink|source)-(?:volume|mute) @?[\w.-]+@? [+-]?[\w%.]+$/],
  ['light', 'brightnessctl', /^(?:-[qm] |--(?:quiet|machine-readable) )*(?:s|set) [\d%+-]+$/],
  [
    'light',
    'playerctl',
    /^(?:-p [\w.]+ )?(?:play|pause|play-pause|stop|next|previous|volume [\d.+-]+|position [\d.+-]+)$/,
  ],
  ['light', 'xclip wl-copy', /^(?:-sel(?:ection)? c\w*)?$/],
  ['light', 'mktemp', /^(?:-d)?$/],
  [
    'light',
    'gsettings',
    /^set org\.gnome\.desktop\.interface (?:color-scheme|text-scaling-factor|show-battery-percentage|clock-[\w-]+) '?[\w.-]+'?$/,
  ],
];
