import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { FakeHook } from '../../../../test/support/dictation/keyboard.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { CRASH, GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../test/support/helper-peer/usual-replies.ts';
import { needsClipboardNotice, type DeliveryTarget } from '../../../shared/focus/delivery.ts';
import { installOnboardingIpc } from '../../core/account/handlers/onboarding.ts';
import { echoGate } from '../../core/input/echo-gate.ts';
import { noteFieldChange } from '../../core/input/before-cursor.ts';
import { setSettings } from '../../core/store/settings.ts';
import { createMainWindow } from '../../core/windows/main-window.ts';
import { startHotkeys, stopHotkeys } from '../hotkeys/register.ts';
import { restoreClipboard, snapshotClipboard } from './clipboard-snapshot.ts';
import { deliverText } from './deliver-text.ts';
import { deliverTranscript } from './deliver-transcript.ts';
import { clearHeld, heldText } from './held-text.ts';
import { captureSelection } from './selection.ts';

const host = useFakeHost();
const TARGET: DeliveryTarget = {
  hwnd: 77,
  process: 'notepad',
  fieldName: '',
  editable: true,
  isPassword: false,
};

function ownWindowInFront(focusedElement = 'none') {
  const window = host().windows.create({ name: 'main-window', kind: 'framed' });
  window.evaluate = async (script) => (script.includes('selectionStart') ? undefined : focusedElement);
  window.bringForward();
  return window;
}

// No test may press keys on the developer's own desktop.
vi.mock('../../core/input/input-library.ts', () => ({ inputLibrary: () => null }));
beforeEach(clearHeld);
afterEach(() => void vi.useRealTimers());

describe('on Windows', () => {
  const peer = useHelperPeer();
  /** Besides looking at the window and the field in front. */
  const commands = () =>
    peer().requests.flatMap(({ command }) => (['field', 'fg'].includes(command) ? [] : command));

  it.each([
    ['spoken', 'Hello\n', ['\n'], 'win32 SendInput (ctrl+v) + Enter'],
    ['spoken', 'Hello', [], 'win32 SendInput (ctrl+v)'],
    ['never', 'Hello\n\n', [], 'win32 SendInput (ctrl+v)'],
    ['always', 'Hello', ['\n'], 'win32 SendInput (ctrl+v) + Enter'],
  ] as const)('with submit mode %s, pastes %j and then types %j', async (submitMode, text, typed, method) => {
    setSettings({ submitMode });
    expect(await deliverTranscript(text, 'paste', TARGET)).toMatchObject({
      ok: true,
      clipboardOnly: false,
      method,
    });
    expect(host().clipboard.content).toEqual({ text: 'Hello' });
    expect(peer().sent('pasteinto')).toEqual(['0']);
    expect(peer().typed()).toEqual(typed);
  });

  it('reports no Enter that was not pressed', async () => {
    peer().next('type', { ok: false, error: 'blocked' }, { ok: true }, GARBLED);
    expect(await deliverTranscript('Hi\n', 'paste', TARGET)).toMatchObject({
      ok: true,
      method: 'win32 SendInput (ctrl+v)',
    });
    expect(await deliverTranscript('Hi\n', 'type', TARGET)).toMatchObject({
      ok: true,
      method: 'keystrokes (SendInput)',
    });
  });

  it('sets a dictation apart from the last one in the same window only', async () => {
    startHotkeys(new FakeHook());
    onTestFinished(stopHotkeys);
    const pasted = [];
    // The last one's window was too slow to be known at the start.
    for (const hwnd of [77, 77, NOTEPAD.hwnd, null]) {
      await deliverTranscript('Hello.', 'paste', hwnd ? { ...TARGET, hwnd } : null);
      pasted.push(host().clipboard.content.text);
    }
    expect(pasted).toEqual(['Hello.', ' Hello.', 'Hello.', ' Hello.']);
  });

  it('sets it apart whatever was done in other windows, until the cursor is put elsewhere in that one', async () => {
    const hook = new FakeHook();
    startHotkeys(hook);
    onTestFinished(stopHotkeys);
    let front = 77;
    host().screen.windowInFront = () => front;
    const dictate = async (hwnd = front) => {
      await deliverTranscript('Next.', 'paste', { ...TARGET, hwnd });
      // The peer sends no echoes of what is pasted, which the gate would take the keys below for.
      echoGate.reset();
      return host().clipboard.content.text;
    };
    const click = () => hook.emit('mousedown', { x: 5, y: 5, button: 1 });
    await dictate();
    hook.tap('alt+tab');
    front = 88;
    expect(await dictate()).toBe('Next.');
    click();
    front = 77;
    expect(await dictate()).toBe(' Next.');
    front = 99;
    hook.tap('a');
    expect(await dictate()).toBe(' Next.');
    click();
    expect(await dictate()).toBe(' Next.');
    for (const key of ['enter', 'left']) {
      hook.tap(key);
      expect([await dictate(), await dictate()]).toEqual(['Next.', ' Next.']);
    }
  });

  it.each([
    ['Yes! We won.', ' Next.'],
    ['We won.\r\n', 'Next.'],
    ['We won. ', 'Next.'],
    ['We won. Then', 'Next.'],
    [null, 'Next.'],
  ])('after a click, %j at the caret tells whether it follows on the last one', async (text, pasted) => {
    const target = { ...TARGET, hwnd: NOTEPAD.hwnd };
    await deliverTranscript('We won.', 'paste', target);
    noteFieldChange('click');
    peer().next('carettext', { ok: true, text });
    await deliverTranscript('Next.', 'paste', target);
    expect(host().clipboard.content.text).toBe(pasted);
  });

  it.each([
    ['in an empty field', '', 'Next.'],
    ['in an empty line', '\r\n', 'Next.'],
    ['behind a text', 'Hi', ' Next.'],
    ['in a window that is new and cannot be read', null, 'Next.'],
  ])('after something was typed, and then a click %s', async (_, text, pasted) => {
    const hook = new FakeHook();
    startHotkeys(hook);
    onTestFinished(stopHotkeys);
    hook.tap('a');
    hook.emit('mousedown', { x: 5, y: 5, button: 1 });
    peer().next('carettext', { ok: true, text });
    const hwnd = text === null ? 4711 : NOTEPAD.hwnd;
    await deliverTranscript('Next.', 'paste', { ...TARGET, hwnd });
    expect(host().clipboard.content.text).toBe(pasted);
  });

  it('types only short single lines, and leaves the clipboard alone then', async () => {
    expect(await deliverTranscript(`${'س'.repeat(600)}\n`, 'type', TARGET)).toMatchObject({
      method: 'keystrokes + Enter',
    });
    expect(host().clipboard.content).toEqual({});
    await deliverTranscript('س'.repeat(601), 'type', TARGET);
    await deliverTranscript('two\nlines', 'type', TARGET);
    expect(commands()).toEqual(['type', 'type', 'pasteinto', 'pasteinto']);
  });

  it('types into the window in front alone, or into that of the start where the user wants it', async () => {
    await deliverTranscript('Hi', 'type', TARGET);
    setSettings({ pasteTarget: 'start' });
    peer().next('type', { ok: false, error: 'the window is no longer in front', partial: false });
    await deliverTranscript('Hi', 'type', TARGET);
    expect(
      peer()
        .sent('type')
        .map((argument) => argument.split('|')[1]),
    ).toEqual(['front', '77']);
    expect(peer().sent('pasteinto')).toEqual(['77']);
  });

  it.each([CRASH, GARBLED, { ok: false, error: 'blocked', partial: true }])(
    'never pastes after typing that may have happened: %j',
    async (answer) => {
      peer().next('type', answer);
      const result = await deliverTranscript('Once\n', 'type', TARGET);
      expect(result).toMatchObject({ ok: false, clipboardOnly: true, reason: 'helper-silent' });
      expect(host().clipboard.content.text).toBe('Once');
      expect(commands()).toEqual(['type']);
    },
  );

  it('copies what the first window lacks when another comes to the front midway', async () => {
    const stopped = { ok: false, error: 'the window is no longer in front', partial: true, landed: 6 };
    peer().next('type', stopped);
    const result = await deliverTranscript('First second', 'type', TARGET);
    expect(result).toMatchObject({ ok: false, clipboardOnly: true, reason: 'focus-changed' });
    expect(host().clipboard.content.text).toBe('second');
  });

  it('pastes after typing that was refused, and never pastes twice', async () => {
    peer().next('type', { ok: false, error: 'blocked' });
    peer().next('pasteinto', GARBLED);
    expect(await deliverTranscript('Once\n', 'type', TARGET)).toMatchObject({
      ok: false,
      reason: 'helper-silent',
    });
    expect(commands()).toEqual(['type', 'pasteinto']);
  });

  it('brings the window back from behind ours, and then leaves the text on the clipboard', async () => {
    setSettings({ clipboardRestore: true });
    await host().clipboard.writeText('before');
    ownWindowInFront();
    peer().always('pasteinto', { ok: false, focusChanged: true });
    peer().next('activatepaste', { ok: true }, { ok: false });
    expect(await deliverTranscript('Hi', 'type', TARGET)).toMatchObject({
      method: 'win32 SendInput (refocused + ctrl+v)',
      clipboardRestored: false,
    });
    expect(await deliverTranscript('Hi', 'type', TARGET)).toMatchObject({
      ok: false,
      reason: 'focus-changed',
    });
    expect(peer().sent('activatepaste')).toEqual(['77', '77']);
  });

  it('pastes nothing that another program has put on the clipboard meanwhile', async () => {
    const { clipboard } = host();
    const write = vi.spyOn(clipboard, 'writeText');
    const takenOver = async () => void (clipboard.content = { text: 'from the phone' });
    write.mockImplementationOnce(takenOver);
    expect(await deliverTranscript('Hi', 'paste', TARGET)).toMatchObject({ ok: true, clipboardOnly: false });
    expect(clipboard.content.text).toBe('Hi');
    write.mockImplementation(takenOver);
    expect(await deliverTranscript('Hi', 'paste', TARGET)).toMatchObject({ ok: false });
    expect(peer().sent('pasteinto')).toHaveLength(1);
  });

  it('puts no blank before a password, and takes it off the clipboard', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
    await deliverTranscript('My name.', 'paste', TARGET);
    await host().clipboard.writeText('before');
    peer().next('field', { hwnd: TARGET.hwnd, editable: true, isPassword: true });
    expect(await deliverTranscript('secret', 'paste', TARGET)).toMatchObject({
      ok: true,
      clipboardOnly: false,
    });
    expect(host().clipboard.content.text).toBe('secret');
    await vi.advanceTimersByTimeAsync(3000);
    expect(host().clipboard.content.text).toBe('before');
  });

  it('keeps out of the password field that the dictation started in', async () => {
    setSettings({ pasteTarget: 'start' });
    const result = await deliverTranscript('secret', 'type', { ...TARGET, isPassword: true });
    expect(result).toMatchObject({ ok: true, clipboardOnly: true, reason: 'password-field' });
    expect(commands()).toEqual([]);
  });

  it('holds the text when no text box is in front, or none is certain', async () => {
    peer().next('field', { editable: false }, {});
    expect(await deliverTranscript('One', 'paste')).toMatchObject({ method: 'held', offerPaste: true });
    expect([heldText(), host().clipboard.content.text, commands()]).toEqual(['One', 'One', []]);
    expect(await deliverTranscript('Two', 'paste')).toMatchObject({ clipboardOnly: false, offerPaste: true });
    expect([heldText(), heldText(Date.now() + 120_001)]).toEqual(['Two', null]);
    expect(await deliverTranscript('Three', 'paste')).not.toHaveProperty('offerPaste');
    // A button had the focus when the words were spoken, and still has.
    peer().next('field', { editable: false });
    const onButton = { ...TARGET, editable: false };
    expect(await deliverTranscript('Yes', 'type', onButton)).toMatchObject({ method: 'held' });
    // A question has come up meanwhile, or the focus is in a text that can only be read.
    peer().next('field', { editable: false });
    expect(await deliverTranscript('No', 'type', TARGET)).toMatchObject({ method: 'held' });
    expect(peer().typed()).toEqual([]);
  });

  it('restores the clipboard later, unless something else was copied or it cannot be rebuilt', async () => {
    const { clipboard } = host();
    const earlier = { text: 'before', html: '<b>before</b>' };
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const paste = async () =>
      (await deliverText('words', TARGET, { restoreClipboard: true })).clipboardRestored;
    expect(await paste()).toBe(false);

    await clipboard.write(earlier);
    expect(await paste()).toBe(true);
    await vi.advanceTimersByTimeAsync(2500);
    expect(clipboard.content).toEqual(earlier);

    expect(await restoreClipboard({ ...(await snapshotClipboard()), content: {} }, 'words')).toBe(false);
    clipboard.formats = async () => ['text/plain', 'text/uri-list'];
    expect(await paste()).toBe(false);
  });

  it('does not paste what was on the clipboard when it cannot be written', async () => {
    host().clipboard.writeText = () => Promise.reject(new Error('locked'));
    expect(await deliverText('words')).toMatchObject({ ok: false, clipboardOnly: false, error: 'locked' });
    expect(commands()).toEqual([]);
  });

  it('reads a selection and gives the clipboard back, also with two readers at once', async () => {
    const earlier = { text: 'before', html: '<b>before</b>' };
    await host().clipboard.write(earlier);
    peer().next('copy', () =>
      host()
        .clipboard.writeText('selected')
        .then(() => ({ ok: true })),
    );
    expect(await Promise.all([captureSelection(), captureSelection(40)])).toEqual(['selected', '']);
    expect(host().clipboard.content).toEqual(earlier);
  });

  it('pastes into the practice page, unless that says that no field has the focus', async () => {
    installOnboardingIpc();
    createMainWindow();
    const window = host().windows.named('main-window')!;
    const { onboarding } = host().openPage(window);
    window.bringForward();
    await onboarding.practiceField(true);
    window.evaluate = async () => 'none';
    expect(await deliverTranscript('Hi', 'paste')).toMatchObject({ reason: 'dorvane-has-focus' });
    expect(peer().sent('pasteinto')).toEqual([]);
    window.evaluate = () => Promise.reject(new Error('busy'));
    expect(await deliverTranscript('Hi', 'paste')).toMatchObject({ ok: true, clipboardOnly: false });
    await onboarding.practiceField(false);
  });

  it('presses no Ctrl+C in a terminal, where it would end what runs', async () => {
    peer().always('ctx', { ...NOTEPAD, process: 'WindowsTerminal' });
    peer().next('seltext', { ok: true, text: 'npm test' });
    expect([await captureSelection(), await captureSelection()]).toEqual(['npm test', '']);
    expect(peer().sent('copy')).toEqual([]);
  });
});

it('types into a field of our own, and falls back to the clipboard', async () => {
  const window = ownWindowInFront('text');
  expect(await deliverTranscript('مرحبا\n', 'paste')).toMatchObject({
    method: 'Dorvane field (insertText) + Enter',
  });
  expect([window.typed, host().clipboard.content]).toEqual(['مرحبا\n', {}]);
  window.insertText = () => Promise.reject(new Error('gone'));
  expect(await deliverTranscript('Hi', 'paste')).toMatchObject({
    clipboardOnly: true,
    reason: 'own-field-failed',
  });
});

it.each([
  ['Dirty Dore thing', ' Door thing'],
  ['Is it C#', ' Door thing'],
  ['See "', 'Door thing'],
  ['See (', 'Door thing'],
  ['', 'Door thing'],
])('behind %j in a field of our own, writes %j, whatever was written there last', async (before, written) => {
  const window = ownWindowInFront('text');
  await deliverTranscript('Hello.', 'paste');
  noteFieldChange();
  window.typed = '';
  window.evaluate = async (script) => (script.includes('selectionStart') ? before : 'text');
  await deliverTranscript('Door thing', 'paste');
  expect(window.typed).toBe(written);
});

it.each([null, TARGET])(
  'leaves the text on the clipboard behind our own window (target %j)',
  async (target) => {
    ownWindowInFront('password');
    const result = await deliverTranscript('Hi', 'paste', target);
    expect(result).toMatchObject({ ok: true, reason: 'dorvane-has-focus' });
    expect(needsClipboardNotice(result)).toBe(true);
  },
);

it('says so when no key can be pressed, and does nothing for a blank text', async () => {
  expect(needsClipboardNotice(await deliverText(' \n'))).toBe(false);
  expect(await captureSelection()).toBe('');
  expect(host().clipboard.content).toEqual({});
  expect(await deliverText('Hi')).toMatchObject({ ok: false, method: 'none', clipboardOnly: true });
});
