// The files that a shell command would write, move or delete, as far as its text tells.
import { splitWords } from '../../../../shared/text/strings.ts';
import { isWindows } from '../../../core/machine/os.ts';

export interface FileEffect {
  action: 'write' | 'delete' | 'move';
  /** The path as written; empty when it cannot be told. */
  target: string;
  /** How: the redirect, the method or the command word. */
  via: string;
  /** Of a move: where to. */
  to?: string;
  /** Of a copy: what of. */
  from?: string[];
}

/** How far commands quoted inside commands (`cmd /c "del x"`) are followed. */
const MAX_NESTING = 2;

const QUOTED = `"[^"]*"|'[^']*'`;
const REDIRECT = new RegExp(String.raw`(?<![-=>])(>>?)(?![>&])\s*(${QUOTED}|[^\s|&;<>(){}]*)`, 'g');
const ANY_REDIRECT = new RegExp(String.raw`(?:(?<=\s)[*\d])?(?:>&\d|${REDIRECT.source})`, 'g');
const NULL_DEVICE = /^(?:nul:?|\$null|\/dev\/null|\\\\\.\\nul)$/i;
const FILE_METHOD = 'WriteAll(?:Text|Lines|Bytes)|AppendAll(?:Text|Lines)|Delete|Move|Copy';
const FILE_CALL = new RegExp(
  String.raw`\[(?:System\.)?IO\.File\]::(${FILE_METHOD})\s*\(\s*(?:(${QUOTED})(?=\s*[,)])|[^,()]*)` +
    String.raw`(?:\s*,\s*(${QUOTED})(?=\s*[,)]))?`,
  'gi',
);
const TOKEN = new RegExp(String.raw`${QUOTED}|\S+`, 'g');
/** "/q" and "/s/q" are switches; "/tmp/a" is a path. */
const SWITCH = /^(?:-[-a-z]|\/[a-z][^/]*$|(?:\/[a-z])+$)/i;
/** PowerShell takes a list of files as one word. */
const LIST_SEPARATOR = /,(?=[~\\/]|[a-z]:)/i;
const SHELL_WORD = /^(?:cmd|powershell|pwsh)(?:\.exe)?$/i;

const PATH_PARAMETERS = splitWords('-path -filepath -literalpath -lp -pspath');
const DESTINATION_PARAMETERS = ['-destination', '-newname'];
const TAKES_VALUE = [
  ...splitWords('-value -encoding -itemtype -type -name -inputobject -width -filter -include -exclude'),
  ...splitWords('-credential -stream'),
  ...PATH_PARAMETERS,
  ...DESTINATION_PARAMETERS,
];

const COMMANDS: readonly [FileEffect['action'] | 'create' | 'copy', string[]][] = [
  ['write', splitWords('set-content add-content out-file tee-object clear-content sc ac tee')],
  ['create', splitWords('new-item ni')],
  ['delete', splitWords('remove-item ri del erase rm rmdir rd unlink shred')],
  ['move', splitWords('move-item mi move mv rename-item rni ren rename')],
  ['copy', splitWords('copy-item cpi copy cp xcopy robocopy')],
];

export function shellFileEffects(command: string): FileEffect[] {
  return [...redirectEffects(command), ...fileCallEffects(command), ...commandEffects(command, 0)];
}

/** What only stands there as text. Another shell may still run it, and so does a substitution. */
const POSIX_TEXT = /\\.|'[^']*'|"(?:[^"\\$`]|\\.|\$(?!\())*"/gs;
const HANDS_ON = /(?:^|[\s;|&(/])(?:ba|da|z|k)?sh\s|\beval\b|\b(?:cmd|powershell|pwsh)\b/i;

function textIn(command: string): { start: number; end: number }[] {
  if (isWindows() || HANDS_ON.test(command)) return [];
  return [...command.matchAll(POSIX_TEXT)].map(({ index, 0: text }) => ({
    start: index,
    end: index + text.length,
  }));
}

function redirectEffects(command: string): FileEffect[] {
  const texts = textIn(command);
  return [...command.matchAll(REDIRECT)].flatMap(({ index, 1: arrow, 2: written }): FileEffect[] => {
    const target = unquote(written);
    if (!target || NULL_DEVICE.test(target)) return [];
    if (texts.some(({ start, end }) => start < index && index < end)) return [];
    return [{ action: 'write', target, via: arrow === '>>' ? 'appending with >>' : 'writing with >' }];
  });
}

function fileCallEffects(command: string): FileEffect[] {
  return [...command.matchAll(FILE_CALL)].map(([, method = '', first, second]) => {
    const name = method.toLowerCase();
    return {
      action: name === 'delete' || name === 'move' ? name : 'write',
      target: unquote(name === 'copy' ? second : first),
      via: `[IO.File]::${method}`,
    };
  });
}

function commandEffects(command: string, depth: number): FileEffect[] {
  return command.split(/[\r\n;|]|&&/).flatMap((segment) => {
    const tokens = (segment.replace(ANY_REDIRECT, ' ').match(TOKEN) ?? []).map(unquote).filter(Boolean);
    const inner = depth < MAX_NESTING ? tokens.filter((token) => /\s/.test(token)) : [];
    return [
      ...effectsOf(withoutLaunchers(tokens)),
      ...inner.flatMap((token) => commandEffects(token, depth + 1)),
    ];
  });
}

/** The tokens from the command word on, past call operators and shells with their switches. */
function withoutLaunchers(tokens: string[]): string[] {
  let inShell = false;
  const start = tokens.findIndex((token) => {
    inShell = SHELL_WORD.test(token) || (inShell && /^[-/]/.test(token));
    return !inShell && !/^[&.@]$/.test(token);
  });
  return start < 0 ? [] : tokens.slice(start);
}

/** `find` deletes what lies below its starting points, which stand ahead of its expression. */
function findDeletes(args: string[]): FileEffect[] {
  if (!args.includes('-delete')) return [];
  const expression = args.findIndex((arg) => /^[-(!]/.test(arg));
  const roots = args.slice(0, expression);
  return (roots.length > 0 ? roots : ['.']).map((target) => ({
    action: 'delete',
    target,
    via: 'find -delete',
  }));
}

function effectsOf([via = '', ...args]: string[]): FileEffect[] {
  if (/^find$/i.test(via)) return findDeletes(args);
  const kind = COMMANDS.find(([, words]) => words.includes(via.toLowerCase()))?.[0];
  if (!kind) return [];

  const follows = (switches: string[], at: number) => switches.includes(args[at - 1]?.toLowerCase() ?? '');
  const valueOf = (switches: string[]) => args.find((_, at) => follows(switches, at));
  const positional = args
    .filter((arg, at) => !SWITCH.test(arg) && !follows(TAKES_VALUE, at))
    .flatMap((arg) => arg.split(LIST_SEPARATOR));
  const named = valueOf(PATH_PARAMETERS);
  const destination = valueOf(DESTINATION_PARAMETERS);
  const operands = named === undefined ? positional : [named, ...positional];
  const last = operands.length > 1 ? operands.at(-1) : undefined;
  const to = destination ?? last ?? '';
  const sources = destination === undefined && last !== undefined ? operands.slice(0, -1) : operands;
  if (kind === 'copy') return [{ action: 'write', target: to, via, from: sources }];
  if (kind === 'create' && !/^file$/i.test(valueOf(['-itemtype', '-type']) ?? 'file')) return [];
  if (kind === 'move') return orUnknown(sources).map((target) => ({ action: 'move', target, via, to }));
  if (kind === 'delete' || /^tee$/i.test(via))
    return orUnknown(operands).map((target) => ({ action: kind === 'delete' ? kind : 'write', target, via }));
  // What follows the file is its content.
  return [{ action: 'write', target: operands[0] ?? '', via }];
}

function orUnknown(targets: string[]): string[] {
  return targets.length > 0 ? targets : [''];
}

function unquote(text = ''): string {
  return text.replace(/^["']+|["']+$/g, '');
}
