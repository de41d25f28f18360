// What a step does where there is no Windows helper.
import { expect, it, vi } from 'vitest';
import { input, useFakeInput } from '../../../../../test/support/fake-host/fake-input.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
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
