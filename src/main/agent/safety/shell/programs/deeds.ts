// What programs do that neither only read nor change files that they name, in the words that a card has for it. A program
// that is not here speaks for itself.
import type { StepText } from '../../../../../shared/agent/step-texts.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';

interface Deed {
  text: StepText;
  /** What its words have to be, joined by blanks and in lower case. */
  when?: RegExp;
}

const PRINTS = /(?:^| )-verb print(?: |$)/;
const MANAGES =
  /^(?:-\S+ )*(?:install|reinstall|uninstall|upgrade|update|remove|purge|autoremove|add|i|rm|un)\b/;

const ROWS: readonly [programs: string, text: StepText, when?: RegExp][] = [
  ['stop-process spps kill pkill killall taskkill xkill', 'close programs'],
  ['start-process saps start out-printer print lp lpr', 'print', PRINTS],
  ['out-printer print lp lpr', 'print'],
  ['start-process saps start invoke-item ii explorer xdg-open gtk-launch', 'start or open something'],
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
  ['invoke-webrequest iwr invoke-restmethod irm curl wget start-bitstransfer', 'reach the internet'],
  ['compress-archive expand-archive tar 7z zip unzip', 'pack or unpack files'],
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
  const said = words.join(' ').toLowerCase();
  const name = written.toLowerCase();
  const deed = DEEDS.get(name)?.find(({ when }) => !when || when.test(said));
  return deed?.text ?? BY_VERB.find(([form]) => form.test(name))?.[1] ?? null;
}
