import { setImmediate as nextTurn } from 'node:timers/promises';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import {
  capturePrivacyScope,
  captureRecordingPrivacy,
  dictationScoped,
  incognitoOn,
  isIncognito,
  onIncognito,
  privacyScoped,
  setIncognito,
} from './incognito.ts';
import { registerStorage } from './register.ts';

const host = useFakeHost();
afterEach(() => setIncognito(false));

const slowWork = privacyScoped(async () => {
  await nextTurn();
  return { own: isIncognito(), nested: capturePrivacyScope()(isIncognito) };
});

test('awaited work that incognito has touched stays private to its end, and other work does not', async () => {
  const before = slowWork();
  setIncognito(true);
  const during = slowWork();
  setIncognito(false);
  const after = slowWork();
  setIncognito(false);
  expect(await Promise.all([before, during, after])).toEqual([
    { own: true, nested: true },
    { own: true, nested: true },
    { own: false, nested: false },
  ]);
  expect(isIncognito()).toBe(false);
});

test('listeners see the bare switch, once per change, whatever an earlier listener does', () => {
  const seen: boolean[] = [];
  onTestFinished(
    onIncognito(() => {
      throw new Error('broken');
    }),
  );
  onTestFinished(onIncognito(() => seen.push(isIncognito())));
  setIncognito(true);
  setIncognito(true);
  capturePrivacyScope()(() => setIncognito(false));
  expect(seen).toEqual([true, false]);
});

test('every step of a dictation shares the scope of its start', () => {
  const onStop = dictationScoped(isIncognito);
  expect(onStop()).toBe(false);
  setIncognito(true);
  captureRecordingPrivacy();
  setIncognito(false);
  expect(onStop()).toBe(true);
  captureRecordingPrivacy();
  expect(onStop()).toBe(false);
});

test('a page switches it, only with true itself, and every page hears', async () => {
  registerStorage();
  const [page, other] = [host().openPage(), host().openPage()];
  const heard: boolean[] = [];
  other.incognito.onState((on) => heard.push(on));
  expect([await page.incognito.set(true), await other.incognito.get()]).toEqual([true, true]);
  await Reflect.apply(page.incognito.set, undefined, ['true']);
  expect([heard, incognitoOn()]).toEqual([[true, false], false]);
});
