import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { registerDeliveryHandlers } from './handlers.ts';

const host = useFakeHost();

it('copies a text, and leaves the clipboard alone for an empty one', async () => {
  registerDeliveryHandlers();
  const dorvane = host().openPage();

  expect(await dorvane.clipboard.write('مرحبا')).toBe(true);
  expect(await dorvane.clipboard.write('')).toBe(false);
  expect(await host().clipboard.readText()).toBe('مرحبا');
});
