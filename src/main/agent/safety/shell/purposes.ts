// What a command does, in the program's own words, for the card that asks about it. Changes of files are told apart from
// this, with their names. A command that is not known here speaks for itself.
import type { StepText } from '../../../../shared/agent/step-texts.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { lookSet, makesColoursKey } from './looks.ts';
import { powershellReadsBut } from './powershell/reads-only.ts';
import { shellCall, shellCallReadsOnly } from './read-only.ts';

const QUOTED = /"[^"]*"|'[^']*'/g;
const ONE_WORD = /^.([\w-]+).$/;
const WORD = /"[^"]*"|'[^']*'|\S+/g;
const PART = /(?:"[^"]*"|'[^']*'|[^"';&|\n])+/g;
const PRINTS = String.raw`[^;|&\n]*\s-verb\s+print`;

const PURPOSES: readonly [purpose: StepText, commands: string][] = [
  ['close programs', 'stop-process|spps|kill|pkill|taskkill'],
  ['start or open something', `(?:start-process|saps|start)(?!${PRINTS})|invoke-item|ii|explorer|xdg-open`],
  [
    'install or remove programs',
    String.raw`(?:winget|choco|scoop|apt|apt-get) (?:install|uninstall|upgrade|remove)|msiexec|(?:un)?install-\w+|(?:add|remove)-appxpackage`,
  ],
  [
    "change the computer's settings",
    String.raw`reg (?:add|delete|import)|(?:set|new|remove)-itemproperty|sp|set-(?!content|item|location|clipboard|variable)\w+|powercfg|netsh|setx|gsettings`,
  ],
  ['start or stop a Windows service', '(?:start|stop|restart)-service|(?:net|sc) (?:start|stop)'],
  ['shut down, restart or sign out', 'shutdown|reboot|restart-computer|stop-computer|logoff'],
  ['reach the internet', 'invoke-webrequest|iwr|invoke-restmethod|irm|curl|wget|start-bitstransfer'],
  ['pack or unpack files', 'compress-archive|expand-archive|tar|7z|zip|unzip'],
  ['print', `out-printer|print|lp|lpr|(?:start-process|saps|start)(?=${PRINTS})`],
  ['empty the Recycle Bin', 'clear-recyclebin'],
];

const MATCHERS = PURPOSES.map(([purpose, commands]) => ({
  purpose,
  starts: new RegExp(String.raw`(?:^|[\n;|&({=])\s*(?:${commands})(?:\.exe)?(?=[\s;|)}]|$)`, 'i'),
}));

function purposesInText(command: string): StepText[] {
  const set = new Set<StepText>();
  const others = command.replace(PART, (part) => {
    const [name = '', ...words] = (part.match(WORD) ?? []).map((word) =>
      word.replace(/^(["'])(.*)\1$/, '$2'),
    );
    const look = lookSet(name, words);
    if (look) set.add(look);
    return look ? '' : part;
  });
  const bare = others.replace(QUOTED, (quoted) => ONE_WORD.exec(quoted)?.[1] ?? '""');
  return [...set, ...MATCHERS.flatMap(({ purpose, starts }) => (starts.test(bare) ? purpose : []))];
}

/** With the values that its variables hold. Null where not all of the script can be followed. */
function purposesOfScript(script: string): StepText[] | null {
  const found = new Set<StepText>();
  const isFollowed = powershellReadsBut(script, (name, given) => {
    const words = given.map(({ text }) => text);
    const own = purposesInText([name, ...words].join(' '));
    for (const purpose of own) found.add(purpose);
    return own.length > 0 || makesColoursKey(name, words);
  });
  return isFollowed && found.size > 0 ? [...found] : null;
}

export function commandPurposes(command: string): StepText[] {
  return (command.includes('$') && purposesOfScript(command)) || purposesInText(command);
}

/** What a call does when that is one thing only, and else it reads. Null where that cannot be told. */
export function onlyPurpose(args: UnknownRecord): StepText | null {
  const { command, powershell } = shellCall(args);
  const [purpose, ...others] = commandPurposes(command);
  if (!purpose || others.length > 0) return null;
  const isIt = (part: string) => {
    const [own, ...more] = purposesInText(part);
    return own === purpose && more.length === 0;
  };
  const isOnlyIt = powershell
    ? powershellReadsBut(command, (name, given) => {
        const words = given.map(({ text }) => text);
        return isIt([name, ...words].join(' ')) || makesColoursKey(name, words);
      })
    : !/[|<>`$()]/.test(command) &&
      command.split(/&&|[;\n]/).every((part) => isIt(part) || shellCallReadsOnly({ command: part }));
  return isOnlyIt ? purpose : null;
}
