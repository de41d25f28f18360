import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Client, Display, Extensions } from 'x11';
import { xKeyboard } from './x-keyboard.ts';

const C = 54;
const D = 40;
const KEY_PRESS = 1;

const server =
  process.platform === 'linux' ? spawn('Xvfb', ['-displayfd', '1', '-nolisten', 'tcp']) : undefined;
/** What the program in front gets. */
const typed: number[] = [];
let address = '';
let client: Client;
let keys: Extensions['xtest'];

const press = (code: number) => keys.FakeInput(keys.KeyPress, code, 0, 0, 0, 0);
const letUp = (code: number) => keys.FakeInput(keys.KeyRelease, code, 0, 0, 0, 0);
/** The server has done what it was asked here, which other clients do not wait for, and every key before that is in `typed`. */
const settled = () =>
  new Promise<void>((resolve) => {
    client.GetInputFocus(() => {
      resolve();
      return true;
    });
  });

beforeAll(async () => {
  if (!server) return;
  const [number] = await once(server.stdout, 'data');
  address = `:${String(number).trim()}`;
  const { default: x11 } = await import('x11');
  const display = await new Promise<Display>((resolve) => {
    const opening = x11.createClient({ display: address, shm: false }, (_, opened) => {
      resolve(opened);
      return true;
    });
    // The server ends before its clients.
    opening.on('error', () => {});
  });
  client = display.client;
  keys = await new Promise((resolve) => {
    client.require('xtest', (_, extension) => {
      resolve(extension);
      return true;
    });
  });
  client.on('event', ({ name, keycode }) => name === 'KeyPress' && typed.push(keycode));
  const window = client.AllocID();
  const attributes = { eventMask: KEY_PRESS, overrideRedirect: 1 };
  client.CreateWindow(window, display.screen[0].root, 0, 0, 9, 9, 0, 0, 0, 0, attributes);
  client.MapWindow(window);
  client.SetInputFocus(window, 1);
});

beforeEach(() => void vi.stubEnv('DISPLAY', address));
afterAll(() => void server?.kill());

it.runIf(server)('keeps a held letter from typing on, and nothing that is typed after it', async () => {
  press(C);
  await vi.waitUntil(() => typed.length > 2);
  const letGo = await xKeyboard.holdBack?.('c');
  const before = typed.length;
  await new Promise((resolve) => setTimeout(resolve, 500));
  // One may have been on its way.
  expect(typed.length - before).toBeLessThan(2);
  letUp(C);
  await settled();
  expect(await letGo?.()).toBeGreaterThan(2);

  await settled();
  typed.length = 0;
  for (const code of [C, D]) {
    press(code);
    letUp(code);
  }
  await vi.waitUntil(() => typed.includes(D));
  // A server that is held up between a press and its release repeats the letter.
  expect([...new Set(typed)]).toEqual([C, D]);
});

it.runIf(server)(
  'gives the letter back once it is up, though nobody asks, and lets our own keys through',
  async () => {
    typed.length = 0;
    await xKeyboard.holdBack?.('c');
    press(C);
    letUp(C);
    await vi.waitUntil(() => typed.length === 1);

    press(C);
    await xKeyboard.holdBack?.('c');
    await xKeyboard.keyToggle('d', 'down', []);
    await xKeyboard.keyToggle('d', 'up', []);
    await vi.waitUntil(() => typed.includes(D));
    letUp(C);
  },
);

it.runIf(server)(
  'keeps the shortcuts from the program in front, and lets through what we press',
  async () => {
    const [CTRL, ALT] = [37, 64];
    const chord = (...codes: number[]) => {
      codes.forEach(press);
      codes.toReversed().forEach(letUp);
    };
    await xKeyboard.takeChords?.([['control', 'alt', 'd']]);
    typed.length = 0;
    chord(CTRL, ALT, D);
    chord(CTRL, D);
    await vi.waitUntil(() => typed.includes(D));
    expect(typed).toEqual([CTRL, ALT, CTRL, D]);

    // Also while its keys are still held.
    typed.length = 0;
    [CTRL, ALT, D].forEach(press);
    await settled();
    await xKeyboard.keyToggle('c', 'down', []);
    await xKeyboard.keyToggle('c', 'up', []);
    [D, ALT, CTRL].forEach(letUp);
    await settled();
    await xKeyboard.keyToggle('d', 'down', ['control', 'alt']);
    await xKeyboard.keyToggle('d', 'up', ['control', 'alt']);
    await vi.waitUntil(() => typed.includes(D));
    expect(typed).toEqual([CTRL, ALT, C, CTRL, ALT, D]);

    typed.length = 0;
    chord(CTRL, ALT, D);
    chord(C);
    await vi.waitUntil(() => typed.includes(C));
    expect(typed).toEqual([CTRL, ALT, C]);
    await xKeyboard.takeChords?.([]);
  },
);
