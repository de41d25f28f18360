// What a step does where there is no Windows helper.
import { expect, it, onTestFinished, vi } from 'vitest';
import { FakeHook } from '../../../../../test/support/dictation/keyboard.ts';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { noteFieldChange } from '../../../core/input/before-cursor.ts';
import { deliverTranscript } from '../../../shell/delivery/deliver-transcript.ts';
import { startHotkeys, stopHotkeys } from '../../../shell/hotkeys/register.ts';
import { runStep } from './run-step.ts';

vi.mock(
  '../../../core/input/input-library.ts',
  () => import('../../../../../test/support/fake-host/fake-input.ts'),
);

const host = useFakeHost();
useFakeInput();

it('pastes a text that nothing can type', async () => {
  expect(await runStep({ kind: 'text', text: 'good morning' })).toMatchObject({ ok: true });
  expect(input.events).toContain('keys control+v');
  expect(host().clipboard.content).toEqual({ text: 'good morning' });
});

it('sets what is said apart from what was written there last, also by a command', async () => {
  const hook = new FakeHook();
  startHotkeys(hook);
  onTestFinished(stopHotkeys);
  noteFieldChange();
  const pasted = async (kind: 'said' | 'written', text: string) => {
    if (kind === 'said') await deliverTranscript(text, 'paste');
    else await runStep({ kind: 'text', text, follows: true });
    return host().clipboard.content.text;
  };
  expect([
    await pasted('written', 'The pump is here on Monday.'),
    await pasted('said', 'This one is a secret.'),
    (await runStep({ kind: 'keys', combo: 'ctrl+z' })) && (await pasted('said', 'This one is not.')),
    await pasted('written', 'Good morning.'),
  ]).toEqual([
    'The pump is here on Monday.',
    ' This one is a secret.',
    ' This one is not.',
    ' Good morning.',
  ]);

  // "Delete that" takes what was said last, unless something may be selected.
  const pressed = async () => {
    input.events.length = 0;
    await runStep({ kind: 'keys', combo: 'delete', until: 'deleted' });
    return input.events.filter((event) => /backspace|delete/.test(event)).length;
  };
  expect(await pressed()).toBe(' Good morning.'.length);
  expect(await pasted('said', 'And you?')).toBe(' And you?');
  hook.emit('mousedown', { x: 5, y: 5, button: 1 });
  expect(await pressed()).toBe(1);
});
