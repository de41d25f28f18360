// Keys in, calls out: the dispatcher and its detectors, behind a hook that the test plays.
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { GARBLED, type PeerAnswer } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { FakeHook } from '../../../../../test/support/dictation/keyboard.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { SettingsPatch } from '../../../../shared/settings/settings.ts';
import { asAgent, echoGate, whileInjecting } from '../../../core/input/echo-gate.ts';
import { beforeCursor, noteWritten } from '../../../core/input/before-cursor.ts';
import { restartHookNow } from '../hook/global-hook.ts';
import { activities } from '../../../core/lifecycle/activity.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { refreshHotkeys } from '../bindings.ts';
import { keyTrace } from '../hook/key-trace.ts';
import { registerHotkeys, startHotkeys, stopHotkeys } from '../register.ts';
import * as slots from '../slots.ts';
import { dictationKeyIsUp } from './keyboard.ts';
import { lettersAreGone } from './typed-letters.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const host = useFakeHost();
useFakeInput();

let hook: FakeHook;
let calls: string[];
let state: { dictating: boolean; listening: boolean; running: boolean };

const wait = (ms: number) => vi.advanceTimersByTime(ms);
const taken = () => calls.splice(0);

function use(settings: SettingsPatch): void {
  setSettings(settings);
  refreshHotkeys();
}

/** Holds a chord, with its last key repeating as a keyboard's does. */
function hold(chord: string, ms: number): void {
  hook.down(chord);
  for (let held = 100; held <= ms; held += 100) {
    wait(100);
    hook.down(chord.split('+').at(-1) ?? '');
  }
}

function call(name: string, change: Partial<typeof state> = {}) {
  return (detail?: unknown) => {
    calls.push(typeof detail === 'string' ? `${name}: ${detail}` : name);
    Object.assign(state, change);
  };
}

beforeEach(() => {
  calls = [];
  state = { dictating: false, listening: false, running: false };
  activities.fill('dictationRequested', () => state.dictating);
  activities.fill('agentListening', () => state.listening);
  activities.fill('agentRun', () => state.running);
  slots.dictationKeys.fill({
    start: call('start', { dictating: true }),
    stop: call('stop', { dictating: false }),
    cancel: call('cancel', { dictating: false }),
    startCommand: call('command', { dictating: true }),
    startHandsFree: call('hands-free'),
    stopHandsFree: call('hands-free off'),
    upgradeToHandsFree: call('upgrade'),
  });
  slots.agentKeys.fill({
    openMicrophone: call('listen', { listening: true }),
    openFollowUp: call('follow up', { listening: true }),
    answerByKeyboard() {},
    tellNoBrowser: call('no browser'),
    askAboutScreen: call('screen', { listening: true }),
    closeMicrophone: call('send', { listening: false }),
    clearListening: call('clear'),
    showHearing: (line) => call('hearing')(fillPlaceholders(line)),
  });
  slots.agentRunKeys.fill({ cancelRun: call('cancel run') });
  slots.noteKeys.fill({
    noteKeyPressed: call('note'),
    noteKeyReleased: ({ downAt }, kind) => calls.push(`${kind} up after ${Date.now() - downAt}`),
  });
  keyTrace.clear();
  host().power.idle = 60;
  hook = new FakeHook();
  registerHotkeys();
  startHotkeys(hook);
});

afterEach(() => {
  stopHotkeys();
  echoGate.reset();
  vi.useRealTimers();
});

describe('on a clock of our own', () => {
  beforeEach(() => void vi.useFakeTimers());

  it('knows the modifier that Windows misses after each start of the hook, until it comes up', () => {
    hook.missesFirstModifier = true;
    hook.tap('ctrl+space');
    hook.tap('space');
    expect(taken()).toEqual(['start']);
  });

  it('ends a dictation whose key came up while the hook was away, and none whose key is still held', async () => {
    use({ hotkeyMode: 'hold' });
    hold('ctrl+space', 600);
    restartHookNow();
    hold('space', 2000);
    await vi.advanceTimersByTimeAsync(100);
    expect(taken()).toEqual(['start']);
    restartHookNow();
    await vi.advanceTimersByTimeAsync(2000);
    expect(taken()).toEqual(['stop']);
  });

  it('toggles a dictation once per press, on exactly the bound chord, and logs each press once', () => {
    const lines = consoleLines();
    hold('ctrl+space', 3000);
    hook.up('ctrl+space');
    hook.tap('ctrl+space');
    hook.tap('space');
    hook.tap('ctrl+shift+space');
    expect(taken()).toEqual(['start', 'stop', 'command']);
    wait(1);
    expect(lines.filter((line) => line.includes('saw space'))).toHaveLength(3);
  });

  it('starts reading aloud once, however long its keys are held', () => {
    slots.readAloudKey.fill(call('read'));
    use({ readHotkey: 'ctrl+alt+shift+k' });
    hold('ctrl+alt+shift+k', 1000);
    expect(taken()).toEqual(['read']);
  });

  it('takes the repeats of a shortcut whose Alt came up first for no other shortcut', () => {
    hold('ctrl+alt+space', 1000);
    hook.up('alt');
    hold('space', 2000);
    hook.up('space');
    hook.up('ctrl');
    hook.tap('ctrl+space');
    expect(taken()).toEqual(['listen: agent key', 'send: agent key released', 'start']);
  });

  it('in hold mode stops at the release, and lets a tap latch until the next', () => {
    use({ hotkeyMode: 'hold' });
    hold('ctrl+space', 200);
    hook.up('ctrl');
    hook.up('space');
    expect(taken()).toEqual(['start', 'stop']);
    hook.tap('ctrl+space');
    expect(taken()).toEqual(['start']);
    hook.tap('ctrl+space');
    expect(taken()).toEqual(['stop']);
  });

  it('is not locked by a missed key-up, nor by a feature that throws', () => {
    hook.down('ctrl+space');
    wait(1501);
    hook.tap('ctrl+space');
    onTestFinished(slots.readAloudKey.fill(() => expect.unreachable()));
    hook.tap('ctrl+alt+k');
    hold('ctrl+alt+m', 700);
    hook.up('ctrl+alt+m');
    expect(taken()).toEqual(['start', 'stop', 'note: meeting', 'meeting up after 700']);
  });

  it('goes by when a key moved, when the program was too busy to hear of it', () => {
    function holdAt(start: number, busyMs: number): void {
      hook.time = start;
      hook.down('ctrl+alt+space');
      wait(busyMs);
      hook.time = start + 660;
      hook.down('space');
      hook.time = start + 1800;
      hook.up('ctrl+alt+space');
    }
    holdAt(0, 1800);
    holdAt(5000, 0);
    const held = ['listen: agent key', 'send: agent key released'];
    expect(taken()).toEqual([...held, ...held]);
  });

  it.each([
    ['ctrl+alt+space', 'listen: agent key', 'agent key'],
    ['ctrl+alt+y', 'follow up', 'follow-up key'],
  ])('%s sends at its release, or at the press after a tap', (chord, opens, reason) => {
    use({ agentHotkey: 'ctrl+alt+space', followUpHotkey: 'ctrl+alt+y' });
    hold(chord, 200);
    hook.up(chord);
    hook.tap(chord);
    hook.tap(chord);
    expect(taken()).toEqual([opens, `send: ${reason} released`, opens, `send: ${reason}`]);
  });

  it('tells AltGr from Ctrl with right Alt', () => {
    hook.tap('ctrl+altright+n');
    expect(taken()).toEqual([]);
    hook.down('ctrl');
    wait(30);
    hook.tap('altright+n');
    expect(taken()[0]).toBe('note: quick');
  });

  it('dictates while Ctrl is held alone, and never for a shortcut', () => {
    const heldCtrl = (ms: number, meanwhile = () => {}) => {
      hook.down('ctrl');
      wait(ms);
      meanwhile();
      wait(2000);
      hook.up('ctrl');
      return taken();
    };
    expect(heldCtrl(700)).toEqual(['start', 'stop']);
    expect(heldCtrl(100, () => hold('c', 1000))).toEqual([]);
    hook.up('c');
    expect(heldCtrl(100, () => hook.emit('wheel', {}))).toEqual([]);
    expect(heldCtrl(1300, () => hook.tap('v'))).toEqual(['start', 'cancel']);
    expect(heldCtrl(1301, () => hook.tap('v'))).toEqual(['start', 'stop']);
    expect(heldCtrl(100, refreshHotkeys)).toEqual([]);
    state.listening = true;
    expect(heldCtrl(100, () => (state.listening = false))).toEqual([]);

    hold('ctrl', 1000);
    hook.up('ctrl');
    hook.down('ctrl');
    wait(121_000);
    expect(taken()).toEqual(['start', 'cancel', 'start', 'stop']);
  });

  it.each(['ctrl+space', 'ctrl', 'c'])(
    'keeps earlier words back while %s is held to dictate',
    async (key) => {
      use({ hotkeyMode: 'hold' });
      hold(key, 1000);
      let isFree = false;
      void dictationKeyIsUp().then(() => (isFree = true));
      for (let repeat = 0; repeat < 50; repeat++) {
        await vi.advanceTimersByTimeAsync(100);
        hook.down(key.split('+').at(-1) ?? '');
      }
      expect([taken(), isFree]).toEqual([['start'], false]);
      hook.up(key);
      await vi.advanceTimersByTimeAsync(400);
      expect([taken(), isFree]).toEqual([['stop'], true]);
    },
  );

  it('does not keep them back for a key that came up unheard, which no longer repeats', async () => {
    use({ hotkeyMode: 'hold' });
    hold('ctrl+space', 1000);
    let isFree = false;
    void dictationKeyIsUp().then(() => (isFree = true));
    await vi.advanceTimersByTimeAsync(1400);
    expect(isFree).toBe(false);
    await vi.advanceTimersByTimeAsync(400);
    expect([taken(), isFree]).toEqual([['start'], true]);

    // Any other key ends the repeating too.
    hook.up('ctrl+space');
    hold('ctrl+space', 1000);
    hook.tap('v');
    isFree = false;
    void dictationKeyIsUp().then(() => (isFree = true));
    await vi.advanceTimersByTimeAsync(5000);
    expect(isFree).toBe(false);
    hook.up('ctrl+space');
    await vi.advanceTimersByTimeAsync(400);
    expect(isFree).toBe(true);
  });

  it("starts no hold from the program's own keystrokes", () => {
    echoGate.expect({ keys: 10, budgetMs: 5000 });
    hook.down('ctrl');
    wait(1000);
    hook.up('ctrl');
    hold('c', 1000);
    expect(taken()).toEqual([]);
    expect(keyTrace.format()).toContain('dictate:c  down ---- INJECTED');
  });

  it('takes a held letter for a hold, and back all that it typed, but not one that is being typed', async () => {
    for (const letter of ['c', 'x']) {
      hold(letter, 1000);
      hook.up(letter);
      await vi.advanceTimersByTimeAsync(200);
    }
    expect(taken()).toEqual(['start', 'stop', 'listen: agent key long press', 'send: agent key released']);
    expect(input.events).toEqual(Array.from({ length: 22 }, () => 'keys backspace'));
    hook.down('c');
    hook.tap('a');
    hold('c', 1000);
    expect(taken()).toEqual([]);
  });

  it('reads the modifier chords when they are on', () => {
    use({ modifierShortcuts: true, ctrlHoldToTalk: { enabled: false } });
    hook.down('ctrl');
    hook.tap('shift');
    hook.tap('shift');
    hook.up('ctrl');
    hook.tap('ctrl');
    hook.tap('ctrl');
    expect(taken()).toEqual(['start', 'upgrade', 'stop']);
    for (const chord of ['ctrl+c', 'ctrl+c', 'ctrl+shift+s', 'ctrl']) hook.tap(chord);
    wait(451);
    hook.tap('ctrl');
    hold('ctrl+shift', 1000);
    hook.up('ctrl+shift');
    expect(taken()).toEqual([]);
  });

  it('leaves a tap of Caps Lock alone unless the agent listens', () => {
    use({ agentHotkeyAlt: 'capslock' });
    hook.tap('capslock');
    hold('shift+capslock', 1000);
    hook.up('shift+capslock');
    hold('capslock', 400);
    hook.up('capslock');
    state.listening = true;
    hook.tap('capslock');
    expect(taken()).toEqual(['listen: Caps Lock held', 'send: Caps Lock released', 'send: Caps Lock tapped']);
  });

  it('leaves the keys that type to themselves while the agent is off, and tells whoever holds Caps Lock', () => {
    use({ agentHotkeyAlt: 'capslock', agentOffWithoutHelper: true });
    for (const key of ['x', 'capslock']) {
      hold(key, 1000);
      hook.up(key);
    }
    hook.tap('capslock');
    expect(taken()).toEqual(['no browser']);
    setSettings({ agentOffWithoutHelper: false });
    hold('x', 1000);
    expect(taken()).toEqual(['listen: agent key long press']);
  });

  it('stops a run with Shift+Escape anywhere, and with two Escapes in our own window', () => {
    hook.tap('shift+escape');
    state.running = true;
    hook.tap('escape');
    hook.tap('shift+escape');
    expect(taken()).toEqual(['clear', 'cancel run']);
    host().windows.create({ name: 'main-window', kind: 'framed' }).bringForward();
    hook.tap('escape');
    wait(901);
    hook.tap('escape');
    wait(899);
    hook.tap('escape');
    const armed = ['hearing: Press escape again to stop', 'hearing: '];
    expect(taken()).toEqual([...armed, ...armed, 'clear', 'cancel run']);
  });

  it('stops a run that works on the screen with two Escapes in any program', async () => {
    state.running = true;
    // A dictation is pasted while the run thinks.
    await whileInjecting({ keys: 2 }, async () => {});
    hook.tap('escape');
    hook.tap('escape');
    expect(taken()).toEqual([]);
    await asAgent(() => whileInjecting({ clicks: 1 }, async () => {}));
    wait(20_000);
    hook.tap('escape');
    hook.tap('escape');
    expect(taken()).toEqual(['hearing: Press escape again to stop', 'hearing: ', 'clear', 'cancel run']);
  });

  it('gives a pending capture the next chord, and nobody else', async () => {
    const { shortcuts } = host().openPage();
    const [replaced, captured] = [shortcuts.capture(), shortcuts.capture()];
    hook.tap('alt+ctrl+n');
    const cancelled = shortcuts.capture();
    hook.tap('escape');
    const expired = shortcuts.capture();
    wait(15_000);
    expect(await Promise.all([replaced, captured, cancelled, expired])).toEqual([
      null,
      'ctrl+alt+n',
      null,
      null,
    ]);
    expect(taken()).toEqual([]);
  });

  it('routes the mouse buttons', () => {
    const follower = (name: string, takes: boolean) => ({
      press: () => calls.push(`${name} press`) > 0 && takes,
      move() {},
      release: call(`${name} release`),
    });
    onTestFinished(slots.pointerFollowers.fill('agentCard', follower('card', true)));
    onTestFinished(slots.pointerFollowers.fill('bar', follower('bar', true)));
    onTestFinished(
      slots.fixKeys.fill({
        fixSelection: call('fix'),
        offerFix: call('offer'),
        dismissFixChip: call('dismiss'),
      }),
    );
    for (const button of [2, 1]) {
      hook.emit('mousedown', { x: 1, y: 1, button });
      hook.emit('mouseup', { x: 1, y: 1, button });
    }
    expect(taken()).toEqual(['offer', 'bar press', 'dismiss', 'bar release', 'card release']);
  });
});

describe('on Windows', () => {
  const peer = useHelperPeer();

  it('turns capitals back off, and does not hear its own correction', async () => {
    use({ agentHotkeyAlt: 'capslock' });
    peer().next('capsstate', { on: true }, { on: true }, { on: false });
    peer().always('keys', () => {
      state.listening = true;
      hook.tap('capslock');
      return { ok: true };
    });
    vi.useFakeTimers({ toFake: ['Date'] });
    state.listening = true;
    hook.tap('capslock');
    await vi.waitUntil(() => peer().sent('capsstate').length === 3, { timeout: 20_000, interval: 1 });
    expect(peer().sent('keys')).toEqual(['1|capslock', '1|capslock']);
    expect(taken()).toEqual(['send: Caps Lock tapped']);
  });

  it.each<[string, PeerAnswer, string[]]>([
    ['the rest was kept from the program', { ok: true, kept: 4 }, ['7']],
    ['one came through before', { ok: true, kept: 3 }, ['7', '1']],
    ['nobody knows what came through', GARBLED, ['7']],
  ])('takes back what a held letter typed, when %s', async (_, kept, erased) => {
    peer().next('holdback', kept);
    vi.useFakeTimers({ toFake: ['Date'] });
    noteWritten(null, 'Hello.', beforeCursor(null));
    hold('c', 600);
    await expect.poll(() => peer().sent('backspace')).toEqual(['7']);
    // The echoes of our own keys are awaited now, and these are not among them.
    for (let repeat = 0; repeat < 4; repeat++) hook.down('c');
    wait(400);
    hook.up('c');
    await expect.poll(() => calls).toEqual(['start', 'stop']);
    expect(peer().sent('backspace')).toEqual(erased);
    if (kept !== GARBLED) expect(beforeCursor(null)).toMatchObject({ text: 'Hello.', trust: 'sure' });
  });

  const UNDONE = ['1|ctrl+z', '1|ctrl+y'];
  it.each([
    ['gives back the selected text that a held letter replaced', 'Open at noon', 'noon', ['1|ctrl+z'], []],
    // A classic field has one Undo, which takes itself back and selects what it brings.
    ['undoes no other words where none was selected', '', '', [...UNDONE, '1|ctrl+z'], ['Open at ']],
    [
      'brings back no text that was replaced long before',
      'Shut',
      'Shut',
      [...UNDONE, '1|ctrl+z'],
      ['Open at '],
    ],
  ])('%s', async (_, replaced, back, pressed, retyped) => {
    const letters = 'Open at ccccccc';
    const field = { text: letters, selected: '' };
    peer().always('keys', ({ argument }) => {
      const undone = { text: replaced, selected: back };
      if (argument === '1|ctrl+z')
        Object.assign(field, field.text === letters ? undone : { text: letters, selected: letters });
      return { ok: true };
    });
    peer().always('carettext', () => ({ ok: true, text: field.text }));
    peer().always('seltext', () => ({ ok: true, text: field.selected }));
    hook.tap('shift+home');
    vi.useFakeTimers({ toFake: ['Date'] });
    hold('c', 600);
    vi.useRealTimers();
    await expect.poll(() => peer().sent('holdback')).toEqual(['c']);
    hook.up('c');
    await expect.poll(() => calls).toEqual(['start', 'cancel']);
    expect([peer().sent('keys'), peer().typed(), peer().sent('backspace')]).toEqual([pressed, retyped, []]);
  });

  it('leaves the letters once the user has gone on, and lets nothing be typed before that', async () => {
    const field = Promise.withResolvers<{ ok: boolean }>();
    peer().next('field', () => field.promise);
    vi.useFakeTimers({ toFake: ['Date'] });
    hold('c', 600);
    hook.up('c');
    vi.useRealTimers();
    const gone = vi.fn<() => void>();
    void lettersAreGone().then(gone);
    await expect.poll(() => peer().sent('field')).toHaveLength(1);
    hook.tap('a');
    expect(gone).not.toHaveBeenCalled();
    field.resolve({ ok: true });
    await expect.poll(() => gone.mock.calls).toHaveLength(1);
    expect(peer().sent('backspace')).toEqual([]);
  });

  it('presses no Backspace in a password field', async () => {
    peer().next('field', { isPassword: true });
    vi.useFakeTimers({ toFake: ['Date'] });
    hold('c', 1000);
    hook.up('c');
    await expect.poll(() => calls).toEqual(['start', 'stop']);
    expect(peer().sent('backspace')).toEqual([]);
  });

  it('keeps its shortcuts from the program in front, also after the helper was started anew', async () => {
    const ours = () => peer().sent('shortcuts').at(-1)?.split('|');
    use({ hotkey: 'ctrl+space', noteHotkey: 'win+e', agentHotkeyAlt: 'capslock' });
    await expect.poll(ours).toContain('ctrl+space');
    for (const shared of ['meta+e', 'capslock', 'escape']) expect(ours()).not.toContain(shared);
    const asked = peer().sent('shortcuts').length;
    peer().crash();
    await expect.poll(() => peer().sent('shortcuts').length).toBeGreaterThan(asked);
  });
});
