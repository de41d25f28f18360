// Presses keys on an X display. The input library ends the program when the keyboard's layout lacks a key, as an Arabic
// one lacks "v" and a French one the right Alt.
import type { Client, Display, Extensions, Reply, XEvent } from 'x11';
import { sum } from '../../../shared/basics/numbers.ts';
import { within } from '../../../shared/basics/time.ts';
import type { InputLibrary, KeyEdge } from './input-library.ts';

/** What the layout calls the keys that have names. A character goes by its code. */
const SYMBOLS: Readonly<Record<string, number>> = {
  backspace: 0xff08,
  tab: 0xff09,
  return: 0xff0d,
  escape: 0xff1b,
  home: 0xff50,
  left: 0xff51,
  up: 0xff52,
  right: 0xff53,
  down: 0xff54,
  pageup: 0xff55,
  pagedown: 0xff56,
  end: 0xff57,
  insert: 0xff63,
  shift: 0xffe1,
  right_shift: 0xffe2,
  control: 0xffe3,
  alt: 0xffe9,
  right_alt: 0xffea,
  meta: 0xffeb,
  delete: 0xffff,
  space: 0x20,
  audio_vol_down: 0x1008ff11,
  audio_mute: 0x1008ff12,
  audio_vol_up: 0x1008ff13,
  audio_play: 0x1008ff14,
  audio_prev: 0x1008ff16,
  audio_next: 0x1008ff17,
};
const F1 = 0xffbe;

/** Where a key lies when the layout gives it to nobody: each row begins at the code of its first key. */
const ROWS = [
  [10, '1234567890'],
  [24, 'qwertyuiop'],
  [38, 'asdfghjkl'],
  [52, 'zxcvbnm'],
] as const;
const RIGHT_ALT = 108;

const FIRST_CODE = 8;
const CODES = 248;
const ANSWER_TIMEOUT_MS = 3000;

const MODIFIER_BITS = 0xff;
const ANY_MODIFIER = 0x8000;
const MODIFIER_BIT: Readonly<Record<string, number>> = { shift: 1, control: 4, alt: 8 };
/** Caps Lock and Num Lock, one, both or neither. They make no other chord of it. */
const LOCKS = [0, 2, 16, 18];
const WITHOUT_FREEZING = 1;
/** Belongs to the program in which text was selected last. */
const PRIMARY = 1;
const NOW = 0;

interface Keyboard {
  client: Client;
  root: number;
  test: Extensions['xtest'];
}

/** The symbols of each key, from `FIRST_CODE` on: plain and with Shift, of the first layout and then of the second. */
type Layout = readonly (readonly number[])[];

/** The code of the key that gives a symbol: plainly where there is one, else with Shift or in the second layout. */
function find(symbol: number | undefined, layout: Layout): number | undefined {
  for (const column of layout[0]?.keys() ?? []) {
    const index = layout.findIndex((symbols) => symbols[column] === symbol);
    if (index >= 0) return FIRST_CODE + index;
  }
  return undefined;
}

function symbolOf(key: string): number | undefined {
  const functionKey = Number(/^f(\d+)$/.exec(key)?.[1]);
  if (functionKey) return F1 + functionKey - 1;
  return SYMBOLS[key] ?? (key.length === 1 ? key.charCodeAt(0) : undefined);
}

function usualCodeOf(key: string): number | undefined {
  if (key === 'right_alt') return RIGHT_ALT;
  const row = key.length === 1 && ROWS.find(([, keys]) => keys.includes(key));
  return row ? row[0] + row[1].indexOf(key) : undefined;
}

/** Where the layout has the key; else where it lies on most keyboards, which is what programs then go by. */
function placeOf(key: string, layout: Layout): number | undefined {
  return find(symbolOf(key), layout) ?? usualCodeOf(key);
}

function codeOf(key: string, layout: Layout): number {
  const code = placeOf(key, layout);
  if (code === undefined) throw new Error(`this keyboard has no key "${key}"`);
  return code;
}

async function answered<T>(ask: (reply: Reply<T>) => void): Promise<T> {
  const answer = new Promise<T>((resolve, reject) => {
    ask((error, value) => {
      if (error) reject(error);
      else resolve(value);
      return true;
    });
  });
  const value = await within(ANSWER_TIMEOUT_MS, answer, undefined);
  if (value === undefined) throw new Error('the display does not answer');
  return value;
}

async function connect(): Promise<Keyboard> {
  const { default: x11 } = await import('x11');
  const { client, screen } = await answered<Display>((reply) => {
    // Without a listener, an error would end the program.
    x11.createClient({ display: process.env.DISPLAY ?? '', shm: false }, reply).on('error', () => {});
  });
  client.stream.on('close', forget);
  const test = await answered<Extensions['xtest']>((reply) => client.require('xtest', reply));
  const on = { client, root: screen[0].root, test };
  client.on('event', (event) => heldBack && noteKept(on, heldBack, event));
  watchSelections(on).catch(() => undefined);
  return on;
}

let selectedAt = 0;

async function watchSelections({ client, root }: Keyboard): Promise<void> {
  const fixes = await answered<Extensions['fixes']>((reply) => client.require('fixes', reply));
  client.on('event', ({ name, owner }) => {
    if (name === 'SelectionNotify' && owner) selectedAt = Date.now();
  });
  fixes.SelectSelectionInput(root, PRIMARY, fixes.SelectionEventMask.SetSelectionOwner);
}

let open: Promise<Keyboard> | undefined;

function keyboard(): Promise<Keyboard> {
  return (open ??= connect().catch((error: unknown) => {
    forget();
    throw error;
  }));
}

function forget(): void {
  open = undefined;
}

/** Ahead of the first press, which would wait for it. */
export function connectToKeyboard(): void {
  keyboard().catch(() => undefined);
}

/** Asked anew each time, since the user may switch to another. */
function layoutOf({ client }: Keyboard): Promise<Layout> {
  return answered((reply) => client.GetKeyboardMapping(FIRST_CODE, CODES, reply));
}

interface HeldBack {
  code: number;
  kept: number;
}

/** The display sends it to us. Should we end meanwhile, it goes to the program in front again. */
let heldBack: HeldBack | undefined;

interface TakenChord {
  code: number;
  modifiers: number;
}

/** They too come to us instead. The hook that the shortcuts go by hears them all the same. */
let taken: TakenChord[] = [];

function keepTaken({ client, root }: Keyboard, chords: readonly TakenChord[]): void {
  for (const { code, modifiers } of chords)
    for (const locks of LOCKS)
      client.GrabKey(root, false, modifiers | locks, code, WITHOUT_FREEZING, WITHOUT_FREEZING);
}

function letGo(on: Keyboard): void {
  if (!heldBack) return;
  const { code } = heldBack;
  heldBack = undefined;
  on.client.UngrabKey(on.root, code, ANY_MODIFIER);
  on.client.UngrabKeyboard(NOW);
  keepTaken(
    on,
    taken.filter((chord) => chord.code === code),
  );
}

/** Whether or not anybody asks for it: the key's next press is for the program. */
async function letGoOnceUp(on: Keyboard, held: HeldBack): Promise<void> {
  const keys = await answered<Buffer>((reply) => on.client.QueryKeymap(reply));
  const isDown = ((keys[held.code >> 3] ?? 0) >> (held.code & 7)) & 1;
  if (!isDown && heldBack === held) letGo(on);
}

function noteKept(on: Keyboard, held: HeldBack, { name, keycode }: XEvent): void {
  if (name === 'KeyPress' && keycode === held.code) held.kept++;
  // The held key no longer repeats, and whatever else is typed is meant for the program.
  else if (name === 'KeyPress') letGo(on);
  // The display reports one before each repeat as well.
  else if (name === 'KeyRelease') letGoOnceUp(on, held).catch(() => undefined);
}

/** Resolves once the display has taken them. */
async function send(on: Keyboard, codes: readonly number[], edge: KeyEdge): Promise<void> {
  const { client, root, test } = on;
  // It would send us these too. So it would while the user still holds a shortcut, or where these make one.
  letGo(on);
  const own = taken.filter(({ code }) => codes.includes(code));
  for (const { code } of own) on.client.UngrabKey(root, code, ANY_MODIFIER);
  if (taken.length > 0) on.client.UngrabKeyboard(NOW);
  for (const code of codes)
    test.FakeInput(edge === 'down' ? test.KeyPress : test.KeyRelease, code, 0, root, 0, 0);
  if (edge === 'up') keepTaken(on, own);
  await answered((reply) => client.GetInputFocus(reply));
}

/** The modifiers that are down or locked. */
async function keyboardState({ client, root }: Keyboard): Promise<number> {
  return (await answered<{ keyMask: number }>((reply) => client.QueryPointer(root, reply))).keyMask;
}

/** What takes the place of the library's own functions. */
export const xKeyboard: Pick<InputLibrary, 'keyToggle' | 'holdBack' | 'takeChords' | 'selectedAt'> = {
  async keyToggle(key, edge, modifiers) {
    const on = await keyboard();
    const layout = await layoutOf(on);
    const codes = [...modifiers, key].map((name) => codeOf(name, layout));
    await send(on, edge === 'down' ? codes : codes.toReversed(), edge);
  },
  async holdBack(key) {
    const on = await keyboard();
    const [layout, state] = await Promise.all([layoutOf(on), keyboardState(on)]);
    letGo(on);
    const held = (heldBack = { code: codeOf(key, layout), kept: 0 });
    // The first is refused as a whole where any program has a shortcut with this key.
    for (const modifiers of [ANY_MODIFIER, state & MODIFIER_BITS])
      on.client.GrabKey(on.root, false, modifiers, held.code, WITHOUT_FREEZING, WITHOUT_FREEZING);
    await letGoOnceUp(on, held);
    return async () => {
      if (heldBack === held) letGo(on);
      await answered((reply) => on.client.GetInputFocus(reply));
      return held.kept;
    };
  },
  async takeChords(chords) {
    const on = await keyboard();
    const layout = await layoutOf(on);
    for (const { code } of taken) on.client.UngrabKey(on.root, code, ANY_MODIFIER);
    taken = chords.flatMap((keys) => {
      const code = placeOf(keys.at(-1) ?? '', layout);
      return code ? { code, modifiers: sum(keys.slice(0, -1).map((name) => MODIFIER_BIT[name] ?? 0)) } : [];
    });
    keepTaken(on, taken);
    await answered((reply) => on.client.GetInputFocus(reply));
  },
  selectedAt: () => selectedAt,
};
