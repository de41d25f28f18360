// What programs do that neither only read nor change files that they name, in the words that a card has for it. A program
// that is not here speaks for itself.
import type { StepText } from '../../../../../shared/agent/step-texts.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';

interface Deed {
  text: StepText;
  /** What its words have to be, joined by blanks. */
  when?: RegExp;
}

const PRINTS = /(?:^| )-verb print(?: |$)/;
/** With these it hands something over, or does what stands in a file. */
const UPLOADS =
  /(?:^| )(?:-[a-zA-Z]*[dFTK]\b|--(?:data|form|upload|config|post|json)\S*|-(?:body|infile|form|method) )/;
/** Some of their options run a program for each file. */
const ONLY_PACKS = /^(?!.*(?:-action|-command|-program|--rsh|(?:^| )-i\b|exec))/i;
const MANAGES =
  /^(?:-\S+ )*(?:install|reinstall|uninstall|upgrade|update|remove|purge|autoremove|add|i|rm|un)\b/;

const ROWS: readonly [programs: string, text: StepText, when?: RegExp][] = [
  ['stop-process spps kill pkill killall taskkill xkill', 'close programs'],
  ['start-process saps start out-printer print lp lpr', 'print', PRINTS],
  ['out-printer print lp lpr', 'print'],
  ['start-process saps start invoke-item ii explorer xdg-open gtk-launch', 'start or open something'],
  // Between two folders of this computer it only copies, unless it makes one the same as the other.
  [
    'rsync',
    'make a folder the same as another one, and delete for good whatever else is in it',
    /^(?!.*(?:^| )(?:[\w.-]+@)?[\w.-]{2,}:).*--del/,
  ],
  ['rsync', 'change files, and I cannot tell which', /^(?!.*(?:^| )(?:[\w.-]+@)?[\w.-]{2,}:)/],
  ['python python3 py', 'let others into your computer or files', /^-m http\.server\b/],
  ['certutil import-certificate', "change the computer's settings", /^(?:.* )?-(?:addstore|filepath)/],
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
  [
    'git',
    'throw away work in your project for good',
    /^(?:-\S+ )*(?:reset .*--hard|clean .*-\w*f|checkout (?:--|\.)|restore|branch (?:.* )?(?:-\w*d\w*|--delete)(?: |$)|stash (?:drop|clear)|reflog (?:expire|delete)|gc .*--prune|filter-branch)/,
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
  ['schtasks', 'let something run by itself later', /^\/(?:create|change|run)\b/],
  ['systemctl', 'let something run by itself later', /^(?:--user )?enable\b/],
  ['new-smbshare grant-smbshareaccess icacls chmod chown setfacl', 'let others into your computer or files'],
  ['net', 'let others into your computer or files', /^(?:share|user|localgroup)\b/],
  ['sqlite3 psql mysql mariadb mongosh redis-cli sqlcmd', 'change or delete what is in a database'],
  ['docker podman', 'delete what a program has stored', /^(?:\w+ )?(?:rm|rmi|prune|down|kill)\b/],
  ['kubectl', 'delete what a program has stored', /^delete\b/],
  [
    'winget choco scoop apt apt-get dnf yum pacman zypper snap flatpak brew pip pip3 pipx npm pnpm yarn gem cargo',
    'install or remove programs',
    MANAGES,
  ],
  ['msiexec add-appxpackage remove-appxpackage', 'install or remove programs'],
  ['reg', "change the computer's settings", /^(?:add|delete|import|copy|restore)\b/],
  ['gsettings', "change the computer's settings", /^(?:set|reset)\b/],
  ['nmcli netsh timedatectl hostnamectl localectl', "change the computer's settings"],
  [
    'set-itemproperty new-itemproperty remove-itemproperty sp rp powercfg setx',
    "change the computer's settings",
  ],
  ['start-service stop-service restart-service sasv spsv', 'start or stop a Windows service'],
  ['net sc', 'start or stop a Windows service', /^(?:start|stop)\b/],
  ['shutdown reboot poweroff halt restart-computer stop-computer logoff', 'shut down, restart or sign out'],
  [
    'invoke-webrequest iwr invoke-restmethod irm curl wget start-bitstransfer',
    'send something to another computer',
    UPLOADS,
  ],
  ['invoke-webrequest iwr invoke-restmethod irm curl wget start-bitstransfer', 'reach the internet'],
  ['compress-archive expand-archive tar 7z zip unzip', 'pack or unpack files', ONLY_PACKS],
  ['clear-recyclebin', 'empty the Recycle Bin'],
];

const DEEDS = Map.groupBy(
  ROWS.flatMap(([programs, text, when]) => splitWords(programs).map((name) => ({ name, text, when }))),
  ({ name }) => name,
);

const BY_VERB: readonly [RegExp, Deed['text']][] = [
  [/^(?:un)?install-\w+$/, 'install or remove programs'],
  // These set something else than the computer.
  [
    /^set-(?!content|item|location|clipboard|variable|alias|strictmode)\w+$/,
    "change the computer's settings",
  ],
];

/** Null for a program of which nothing is known. */
export function deedOf(written: string, words: readonly string[]): StepText | null {
  // "-F" and "-f" are two options to most programs, and one to PowerShell.
  const said = words.join(' ');
  const isSaid = (form: RegExp) => form.test(said) || form.test(said.toLowerCase());
  const name = written.toLowerCase();
  const deed = DEEDS.get(name)?.find(({ when }) => !when || isSaid(when));
  return deed?.text ?? BY_VERB.find(([form]) => form.test(name))?.[1] ?? null;
}
