// The helper's vocabulary: each command with its time-out and the keys it presses, and how text travels.
import type { InjectionPlan } from '../input/echo-gate.ts';

interface CommandRow {
  timeoutMs: number;
  /** How many keys the command presses, given the "|"-separated fields of its argument. */
  keys?: (fields: string[]) => number;
  /** Which ones they are, for a command that writes no text. */
  chord?: (fields: string[]) => Pick<InjectionPlan, 'chord' | 'times'>;
}

const QUERY_TIMEOUT_MS = 1200;
const PASTE_HELPER_TIMEOUT_MS = 3500;

const textLength = (encoded = '') => Math.ceil(Buffer.byteLength(encoded, 'base64') / 2);
const positiveOrOne = (count = '') => (Number(count) > 0 ? Number(count) : 1);
const keysInChord = (chord = '') => Math.max(1, chord.split('+').filter(Boolean).length);
const ctrlAndOneKey = () => 2;

const COMMANDS = {
  ctx: { timeoutMs: QUERY_TIMEOUT_MS },
  field: { timeoutMs: 900 },
  fg: { timeoutMs: 600 },
  pointer: { timeoutMs: QUERY_TIMEOUT_MS },
  seltext: { timeoutMs: 700 },
  carettext: { timeoutMs: 900 },
  uitree: { timeoutMs: 6000 },
  uiact: { timeoutMs: 12_000, keys: ([, , text]) => textLength(text) + 4 },
  uivalue: { timeoutMs: 6000 },
  filedlg: { timeoutMs: 15_000, keys: ([, names, folder]) => textLength(names) + textLength(folder) + 8 },
  mods: { timeoutMs: 1500, keys: ([, modifiers]) => keysInChord(modifiers) },
  pasteinto: { timeoutMs: PASTE_HELPER_TIMEOUT_MS, keys: ctrlAndOneKey },
  activatepaste: { timeoutMs: 3000, keys: ctrlAndOneKey },
  mediapause: { timeoutMs: 4000 },
  mediaresume: { timeoutMs: 4000 },
  type: { timeoutMs: 10_000, keys: ([text]) => textLength(text) },
  backspace: {
    timeoutMs: 3000,
    keys: ([count]) => positiveOrOne(count),
    chord: ([count]) => ({ chord: 'backspace', times: positiveOrOne(count) }),
  },
  copy: { timeoutMs: 3000, keys: ctrlAndOneKey, chord: () => ({ chord: 'ctrl+c' }) },
  keys: {
    timeoutMs: 3000,
    keys: ([repeat, chord]) => positiveOrOne(repeat) * keysInChord(chord),
    chord: ([repeat, chord]) => ({ chord, times: positiveOrOne(repeat) }),
  },
  launch: { timeoutMs: 15_000 },
  focusapp: { timeoutMs: 4000 },
  activate: { timeoutMs: 3000 },
  apps: { timeoutMs: 30_000 },
  capsstate: { timeoutMs: 1500 },
  /** It answers when the key comes up. */
  holdback: { timeoutMs: 130_000 },
  shortcuts: { timeoutMs: 6000 },
  appsfull: { timeoutMs: 30_000 },
  media: { timeoutMs: 6000 },
  findwindow: { timeoutMs: 3000 },
  appclose: { timeoutMs: 5000 },
  desktops: { timeoutMs: 1500 },
  relatives: { timeoutMs: 2000 },
  owner: { timeoutMs: 900 },
  script: { timeoutMs: 3000 },
  windows: { timeoutMs: 3000 },
  microphone: { timeoutMs: 1500 },
  replacefile: { timeoutMs: 3000 },
} satisfies Record<string, CommandRow>;

export type HelperCommand = keyof typeof COMMANDS;

export const HELPER_COMMANDS: Readonly<Record<HelperCommand, CommandRow>> = COMMANDS;

/** Free text travels as Base64 of UTF-16LE, which keeps it clear of the protocol's separators and of code pages. */
export function encodeHelperArg(text: string): string {
  return Buffer.from(text, 'utf16le').toString('base64');
}

/** False for a text that would end its field or its line early, and so start another command. */
export function fitsHelperLine(text: string): boolean {
  return !/[\t\r\n]/.test(text);
}

/** What to announce to the echo gate; null for a command that presses no key. */
export function injectionPlan(
  command: HelperCommand,
  argument: string,
  budgetMs: number,
): InjectionPlan | null {
  const { keys, chord } = HELPER_COMMANDS[command];
  const fields = argument.split('|');
  return keys ? { keys: keys(fields), ...chord?.(fields), budgetMs } : null;
}
