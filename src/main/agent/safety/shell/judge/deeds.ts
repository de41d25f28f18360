// What programs do that neither only read nor change files that they name, in the words that a card has for it. A program
// that is not here speaks for itself. A sentence names one thing that happens and what it happens to, as the words of the
// command give it. Where they do not, the row is passed over, and a later one says that it cannot be told.
import type { StepPhrase, StepText } from '../../../../../shared/agent/step-texts.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { countFiles, MANY_FILES } from '../../../../core/store/file-facts.ts';
import { placeOf } from '../../place-names.ts';
import { pushOf } from '../git/pushing.ts';
import { type Place, plainWord, type Word } from '../words.ts';
import { pathsOf } from './effects.ts';

interface Deed {
  text: StepText;
  /** What its words have to be, joined by blanks. Its named groups are what stands in the text. */
  when?: RegExp;
}

const PRINTS = /(?:^| )-verb print(?: |$)/;
/** With these it hands something over, or does what stands in a file. */
const UPLOADS =
  /(?:^| )(?:-[a-zA-Z]*[dFTK]\b|--(?:data|form|upload|config|post|json)\S*|-(?:body|infile|form|method) )/;
/** Before the name of a file that curl sends. */
const FILE_GIVEN =
  '(?: |^)(?:-[sS]*T |--upload-file[ =]|(?:-d|--data(?:-binary)?|-F|--form)[ =](?:[\\w-]+=)?@)';
/** Some of their options run a program for each file. */
const ONLY_PACKS = /^(?!.*(?:-action|-command|-program|--rsh|(?:^| )-i\b|exec))/i;
const MANAGES =
  /^(?:-\S+ )*(?:install|reinstall|uninstall|upgrade|update|remove|purge|autoremove|add|i|rm|un)\b/;

const PACKAGERS =
  'winget choco scoop apt apt-get dnf yum pacman zypper snap flatpak brew pip pip3 pipx npm pnpm yarn gem cargo';

const FETCHERS = 'invoke-webrequest iwr invoke-restmethod irm curl wget start-bitstransfer';
/** Unless it goes by way of another computer. */
const SITES = String.raw`(?!.*(?:^| )(?:-x|--?(?:proxy|connect-to|resolve|preproxy|socks)\S*) ).*?(?<site>https?:\/\/.+)`;
/** The program makes one folder the same as the other. */
const MIRRORS = 'delete for good what is in {path} and not in {from} (files: {count})';
/** It has all of the first folder and nothing else. */
const EMPTIES = 'delete for good what is in {path} (files: {count})';
const READ_BY_ALL =
  'let everybody on the same network as this computer (at home or at work) read what is in {path}';
const STARTS_WITH_COMPUTER =
  'start the program {name} by itself every time you sign in to this computer, and I cannot tell what it does';
const NAMED = /^(?:-name )?(?<name>[^ -][^ ]*)/;

const RESTARTS = {
  now: 'restart the computer at once, and lose what is not saved in any program',
  later: 'restart the computer later, and lose what is not saved by then',
} as const;
const SWITCHES_OFF = {
  now: 'switch the computer off at once, and lose what is not saved in any program',
  later: 'switch the computer off later, and lose what is not saved by then',
} as const;
const SIGNS_OUT = 'sign you out of the computer at once, and lose what is not saved in any program';
/** More than a minute or two from now, or at a time of day. */
const LATER = /(?:^| )(?:\/t (?:[2-9]\d\d|\d{4,})|\+(?:[2-9]|\d\d+)|\d?\d:\d\d)(?: |$)/;

const ROWS: readonly [programs: string, text: StepText, when?: RegExp][] = [
  // Asked so, a program lets the person save first.
  ['taskkill', 'close {name}', /^(?!.*\/f(?: |$)).*?\/im (?<name>.+)/],
  ['taskkill', 'close {name} at once, and lose what is not saved there', /^.*?\/im (?<name>.+)/],
  ['stop-process spps', 'close {name} at once, and lose what is not saved there', /^.*?-name (?<name>.+)/],
  [
    'pkill killall',
    'close {name} at once, and lose what is not saved there',
    /^(?:-(?:\d+|[A-Z]{3,}|[efiqvwx]) )*(?<name>[^ -].*)/,
  ],
  ['stop-process spps kill pkill killall taskkill xkill', 'close programs, and I cannot tell which'],
  ['start-process saps start', 'print {path}', /^(?:-filepath )?(?<path>[^ -][^ ]*) -verb print(?: |$)/],
  ['print lp lpr', 'print {path}', /^(?<path>[^ -][^ ]*)$/],
  ['start-process saps start out-printer print lp lpr', 'print', PRINTS],
  ['out-printer print lp lpr', 'print'],
  [
    'start-process saps start invoke-item ii explorer xdg-open gtk-launch',
    'open {name}',
    /^(?:-(?:filepath|path) )? *(?<name>[^ -][^ ]*)/,
  ],
  ['start-process saps start invoke-item ii explorer xdg-open gtk-launch', 'start or open something'],
  // Between two folders of this computer it only copies, unless it makes one the same as the other.
  [
    'rsync',
    MIRRORS,
    /^(?!.*(?:^| )(?:[\w.-]+@)?[\w.-]{2,}:)(?=.*--del)(?:-\S+ )*(?<from>[^ -][^ ]*\/) (?<path>[^ -][^ ]*)(?: -\S+)*$/,
  ],
  ['robocopy', MIRRORS, /^(?=.*\/(?:mir|purge))(?<from>[^/ ][^ ]*) (?<path>[^/ ][^ ]*)/],
  [
    'rsync',
    'delete files for good, and I cannot tell which',
    /^(?!.*(?:^| )(?:[\w.-]+@)?[\w.-]{2,}:).*--del/,
  ],
  ['rsync', 'change files, and I cannot tell which', /^(?!.*(?:^| )(?:[\w.-]+@)?[\w.-]{2,}:)/],
  ['python python3 py', READ_BY_ALL, /^-m http\.server(?: \d+)?$/],
  [
    'python python3 py',
    READ_BY_ALL,
    /^-m http\.server (?:\d+ )?(?:-d|--directory)[ =](?<path>[^ -][^ ]*)(?: \d+)?$/,
  ],
  ['python python3 py', 'let others into your computer or files', /^-m http\.server\b/],
  ['certutil import-certificate', "change the computer's settings", /^(?:.* )?-(?:addstore|filepath)/],
  [
    'scp rsync',
    'send {from} to {name}',
    /^(?:-\S+ )*(?<from>[^ :-][^ :]*(?: [^ :-][^ :]*)*) (?:[^ @:]+@)?(?<name>[\w.-]{2,}):[^ ]*$/,
  ],
  ['scp', 'fetch something from {name}', /^(?:-\S+ )*(?:[^ @:]+@)?(?<name>[\w.-]{2,}):[^ ]* [^ :]+$/],
  ['ssh', 'run something on the computer {name}', /^(?:[^ @]+@)?(?<name>[\w.-]+) [^-]/],
  ['mail mailx sendmail mutt', 'send a mail to {name}', /^(?:.* )?(?<name>[^ @]+@[^ @]+)$/],
  ['send-mailmessage', 'send a mail to {name}', /^(?!.*-(?:b?cc) )(?:.* )?-to (?<name>[^ ]+)/],
  [
    'scp sftp rsync ftp rclone nc ncat telnet mail mailx sendmail mutt ssh kdeconnect-cli',
    'send something to another computer',
  ],
  ['send-mailmessage', 'send something to another computer'],
  ['git', 'send the changes of your project to where it is kept online', /^(?:\S+ )*push\b/],
  [
    'gh',
    'send something to another computer',
    /^(?:api|\w+ (?:create|comment|edit|close|merge|upload|review))\b/,
  ],
  ['npm pnpm yarn cargo twine docker', 'send something to another computer', /^(?:publish|upload|push)\b/],
  ['git', 'delete for good the files in {path} that are not kept in the project', /^(?:-\S+ )*clean .*-\w*f/],
  [
    'git',
    'throw away for good what has changed in the project {path}',
    /^(?:-\S+ )*(?:reset .*--hard|checkout (?:.* )?(?:(?:--(?:force)?|-f)(?: |$)|\.)|switch (?:.* )?(?:-f|--force|--discard-changes)(?: |$)|restore|branch (?:.* )?(?:-\w*d\w*|--delete)(?: |$)|stash (?:drop|clear)|reflog (?:expire|delete)|gc .*--prune|filter-branch)/,
  ],
  [
    'git npm',
    'change where your project is sent or what it runs',
    /^(?:remote (?:add|set-url|rename|remove)|config|pkg set|set-script)\b/,
  ],
  [
    'crontab at batch systemd-run register-scheduledtask new-scheduledtask',
    'let something run by itself later',
  ],
  ['schtasks', 'let {name} run by itself later', /^\/create (?:.* )?\/tr (?<name>[^ ]+)/],
  ['schtasks', 'let something run by itself later', /^\/(?:create|change|run)\b/],
  ['systemctl', 'let {name} run by itself later', /^(?:--\w+ )*enable (?<name>.+)/],
  ['systemctl', 'let something run by itself later', /^(?:--user )?enable\b/],
  ['chmod chown setfacl', 'change who may use {path}', /^(?:-\S+ )*[^ -][^ ]* (?<path>[^ -].*)/],
  ['icacls', 'change who may use {path}', /^(?<path>[^ ]+) /],
  ['new-smbshare grant-smbshareaccess icacls chmod chown setfacl', 'let others into your computer or files'],
  [
    'net',
    'let everybody on the same network as this computer (at home or at work) read and change what is in {path}',
    /^share [^ =]+=(?<path>[^ ]+)(?= ).* \/grant:everyone,(?:full|change)\b/,
  ],
  // Unless it says whom it is for, it is for everybody.
  ['net', READ_BY_ALL, /^share [^ =]+=(?<path>[^ ]+)(?!.*\/grant:(?!everyone,read))/],
  ['net', 'let {name} change everything on this computer', /^localgroup administrators (?<name>[^ ]+) \/add/],
  ['net', 'let {name} sign in to this computer', /^user (?<name>[^ /][^ ]*) .*\/add/],
  ['net', 'let others into your computer or files', /^(?:share|user|localgroup)\b/],
  ['sqlite3', 'run something that I cannot check in the database {path}', /^(?:-\S+ )*(?<path>[^ -][^ ]*)/],
  ['sqlite3 psql mysql mariadb mongosh redis-cli sqlcmd', 'change or delete what is in a database'],
  [
    'docker podman',
    'delete for good what {name} has stored',
    /^(?:(?:container|image|volume|network) )?(?:rm|rmi) (?<name>.+)/,
  ],
  ['docker podman', 'delete what a program has stored', /^(?:\w+ )?(?:rm|rmi|prune|down|kill)\b/],
  ['kubectl', 'delete what a program has stored', /^delete\b/],
  [
    'winget',
    'install {name}, a program by {who}',
    /^install (?:--?(?!id )\S+ )*(?:--id )?(?<who>[^ .-][^ .]*)\.(?<name>[^ ]+)(?: -.*)?$/,
  ],
  [PACKAGERS, 'install {name}', /^(?:-\S+ )*(?:install|reinstall|add|i) (?<name>.+)/],
  [PACKAGERS, 'remove {name} from this computer', /^(?:-\S+ )*(?:uninstall|remove|purge|rm|un) (?<name>.+)/],
  [PACKAGERS, 'update {name}', /^(?:-\S+ )*(?:upgrade|update) (?<name>.+)/],
  [
    PACKAGERS,
    'remove programs, and I cannot tell which',
    /^(?:-\S+ )*(?:uninstall|remove|purge|autoremove|rm|un)\b/,
  ],
  [PACKAGERS, 'install programs, and I cannot tell which', MANAGES],
  ['msiexec', 'install a program from {site}', /^(?:.* )?\/(?:i|package) (?<site>https?:[^ ]+)/],
  ['msiexec', 'install {name}', /^(?:.* )?\/(?:i|package) (?<name>[^ ]+)/],
  ['msiexec', 'remove {name} from this computer', /^(?:.* )?\/(?:x|uninstall) (?<name>[^ ]+)/],
  ['add-appxpackage', 'install a program from {site}', /^(?:-path )?(?<site>https?:[^ ]+)/],
  ['add-appxpackage', 'install {name}', /^(?:-path )?(?<name>[^ -][^ ]*)/],
  ['remove-appxpackage', 'remove {name} from this computer', /^(?:-package )?(?<name>[^ -][^ ]*)/],
  ['remove-appxpackage', 'remove programs, and I cannot tell which'],
  ['msiexec add-appxpackage', 'install programs, and I cannot tell which'],
  ['reg', STARTS_WITH_COMPUTER, /^add [^ ]*\\currentversion\\run(?:once)? (?:.* )?\/d (?<name>[^ ]+)/],
  ['reg', 'change the setting {name} of the computer', /^(?:add|delete) [^ ]+ (?:.* )?\/v (?<name>[^ ]+)/],
  ['reg', "change the computer's settings", /^(?:add|delete|import|copy|restore)\b/],
  ['gsettings', 'change the setting {name} of the computer', /^(?:set|reset) [^ ]+ (?<name>[^ ]+)/],
  ['gsettings', "change the computer's settings", /^(?:set|reset)\b/],
  ['nmcli netsh timedatectl hostnamectl localectl', "change the computer's settings"],
  [
    'set-itemproperty new-itemproperty remove-itemproperty sp rp powercfg setx',
    "change the computer's settings",
  ],
  ['start-service sasv', 'start the Windows service {name}', NAMED],
  ['stop-service spsv', 'stop the Windows service {name}', NAMED],
  ['restart-service', 'restart the Windows service {name}', NAMED],
  ['net sc', 'start the Windows service {name}', /^start (?<name>[^ ]+)/],
  ['net sc', 'stop the Windows service {name}', /^stop (?<name>[^ ]+)/],
  ['start-service stop-service restart-service sasv spsv', 'start or stop a Windows service'],
  ['shutdown', 'call off the planned shutdown', /^(?:\/a|-[ac])$/],
  [
    'shutdown',
    RESTARTS.later,
    new RegExp(`^(?!.*/m )(?=.*${LATER.source})(?:.* )?(?:[/-][rg]|--reboot)(?: |$)`),
  ],
  ['shutdown', RESTARTS.now, /^(?!.*\/m )(?:.* )?(?:[/-][rg]|--reboot)(?: |$)/],
  ['shutdown', SIGNS_OUT, /^(?:.* )?[/-]l(?: |$)/],
  ['shutdown', SWITCHES_OFF.later, new RegExp(`^(?!.*/m )(?=.*${LATER.source})`)],
  ['shutdown', SWITCHES_OFF.now, /^(?!.*\/m )/],
  ['reboot', RESTARTS.now],
  ['restart-computer', RESTARTS.now, /^(?!.*-c)/],
  ['systemctl', RESTARTS.now, /^reboot\b/],
  ['poweroff halt', SWITCHES_OFF.now],
  ['stop-computer', SWITCHES_OFF.now, /^(?!.*-c)/],
  ['systemctl', SWITCHES_OFF.now, /^(?:poweroff|halt)\b/],
  ['logoff', SIGNS_OUT],
  [
    FETCHERS,
    'send {from} to {site}',
    new RegExp(`^(?!.*${FILE_GIVEN}.*${FILE_GIVEN})(?=.*${FILE_GIVEN}(?<from>[^ ;]+))${SITES}`),
  ],
  [FETCHERS, 'send something to {site}', new RegExp(`^(?=.*?${UPLOADS.source})${SITES}`)],
  [FETCHERS, 'send something to another computer', UPLOADS],
  [FETCHERS, 'fetch something from {site}', new RegExp(`^${SITES}`)],
  [FETCHERS, 'reach the internet'],
  ['compress-archive expand-archive tar 7z zip unzip', 'pack or unpack files', ONLY_PACKS],
  ['clear-recyclebin', 'empty the Recycle Bin'],
  ['get-clipboard gcb', 'read what was last copied'],
];

const DEEDS = Map.groupBy(
  ROWS.flatMap(([programs, text, when]) => splitWords(programs).map((name) => ({ name, text, when }))),
  ({ name }) => name,
);

const BY_VERB: readonly [verb: RegExp, ...deeds: Deed[]][] = [
  [
    /^install-\w+$/,
    { text: 'install {name}', when: NAMED },
    { text: 'install programs, and I cannot tell which' },
  ],
  [
    /^uninstall-\w+$/,
    { text: 'remove {name} from this computer', when: NAMED },
    { text: 'remove programs, and I cannot tell which' },
  ],
  // These set something else than the computer.
  [
    /^set-(?!content|item|location|clipboard|variable|alias|strictmode)\w+$/,
    { text: "change the computer's settings" },
  ],
];

/** A blank within a word, so that words stay apart. */
const INNER_BLANK = '\u00a0';
/** What people call programs whose files are named otherwise. */
const CALLED = new Map(
  Object.entries({
    winword: 'Word',
    powerpnt: 'PowerPoint',
    msedge: 'Edge',
    explorer: 'File Explorer',
    mspaint: 'Paint',
    code: 'VS Code',
  }),
);

function valueOf(group: string, found: string, place: Place): string | null {
  const words = found.split(' ').map((word) => word.replaceAll(INNER_BLANK, ' '));
  if (group === 'path' || group === 'from') {
    const paths = words.flatMap((word) => (word ? pathsOf(plainWord(word), place) : null));
    return paths.every((path) => path !== null) ? paths.map(placeOf).join(', ') : null;
  }
  if (group === 'site') {
    const sites = words.flatMap((word) => (/^https?:/i.test(word) ? (URL.parse(word)?.host ?? '') : []));
    return sites.every(Boolean) ? sites.join(', ') : null;
  }
  const names = words.filter((word) => word && !/^[-/]/.test(word));
  const called = (name: string) =>
    CALLED.get(name.toLowerCase().replace(/\.exe$/, '')) ?? name.replace(/\.exe$/i, '');
  return names.map(called).join(', ') || null;
}

/** How many files would go is told by looking at both folders. */
function mirrorOf(from: Word, to: Word, place: Place): StepPhrase | null {
  const [source, target] = [from, to].map((word) => pathsOf(word, place)?.[0]);
  if (!source || !target) return null;
  const files = countFiles(target, MANY_FILES, source);
  const count = `${files}${files < MANY_FILES ? '' : '+'}`;
  const path = placeOf(target);
  return countFiles(source, 1) === 0
    ? { text: EMPTIES, values: { path, count } }
    : { text: MIRRORS, values: { path, from: placeOf(source), count } };
}

/** The row's sentence with what it names. Null where the words are others, or do not tell. */
function said({ text, when = /^/ }: Deed, words: string, place: Place): StepPhrase | null {
  // "-F" and "-f" are two options to most programs, and one to PowerShell.
  const lower = words.replace(/[A-Z]/g, (letter) => letter.toLowerCase());
  const form = new RegExp(when, `${when.flags}d`);
  const match = form.exec(words) ?? form.exec(lower);
  if (!match) return null;
  const values = Object.entries(match.indices?.groups ?? {}).map(
    ([group, at]) => [group, at ? valueOf(group, words.slice(...at), place) : null] as const,
  );
  if (text === MIRRORS) {
    const { from = '', path = '' } = match.groups ?? {};
    const [source, target] = [from, path].map((word) => plainWord(word.replaceAll(INNER_BLANK, ' ')));
    return source && target ? mirrorOf(source, target, place) : null;
  }
  // Where its words name no folder, it is the one in which it runs.
  if (values.length === 0 && text.includes('{path}')) values.push(['path', placeOf(place.folder)]);
  if (values.length === 0) return { text };
  return values.every(([, value]) => value)
    ? { text, values: Object.fromEntries(values) as StepPhrase['values'] }
    : null;
}

/** Null for a program of which nothing is known. */
export function deedOf(written: string, given: readonly Word[], place: Place): StepPhrase | null {
  // What is only known when the line runs has no name yet.
  const texts = given.map(({ text, unknown, found }) => (unknown || found ? '' : text));
  const words = texts.map((text) => text.replaceAll(' ', INNER_BLANK)).join(' ');
  const name = written.toLowerCase();
  const push = name === 'git' ? pushOf(given, place) : null;
  if (push) return push;
  const [, ...byVerb] = BY_VERB.find(([verb]) => verb.test(name)) ?? [];
  for (const deed of [...(DEEDS.get(name) ?? []), ...byVerb]) {
    const phrase = said(deed, words, place);
    if (phrase) return phrase;
  }
  return null;
}
