import { expect, test, vi } from 'vitest';
import { openForPerson, personsEnvironment, setOwnVariable } from './own-environment.ts';

test("what is opened for the person goes without our variables, and with the person's own", async () => {
  vi.stubEnv('DORVANE_TEST_THEIRS', 'theirs');
  vi.stubEnv('DORVANE_TEST_OURS', undefined);
  setOwnVariable('DORVANE_TEST_THEIRS', 'ours');
  setOwnVariable('DORVANE_TEST_OURS', 'ours');
  const seen = (env = process.env) => [env.DORVANE_TEST_THEIRS, env.DORVANE_TEST_OURS];
  expect(seen(personsEnvironment())).toEqual(['theirs', undefined]);

  const late = Promise.withResolvers<void>();
  const opening = openForPerson(() => late.promise);
  await expect(openForPerson(() => Promise.reject(new Error('no program')))).rejects.toThrow('no program');
  expect(seen()).toEqual(['theirs', undefined]);
  late.resolve();
  await opening;
  expect(seen()).toEqual(['theirs', 'ours']);
});
