import { expect, test } from 'vitest';
import { toolContext } from '../../../../../test/support/tools.ts';
import { olderAppTools } from './older-app-tools.ts';

test.each([
  [
    { ok: true, title: 'Inbox', via: 'the Start menu' },
    /^focused Inbox$/,
    'launched Mail (via the Start menu)',
  ],
  [{ ok: false, running: false }, /it is not running; use app\.open$/, 'FAILED: could not launch "Mail"'],
  [{ ok: false, unavailable: true, error: 'down' }, /^FAILED: down\. Do not retry/, 'FAILED: down'],
])('the helper answers %j', async (answer, focused, launched) => {
  const answering = async () => answer;
  const tools = olderAppTools({ HELPER_DOWN_MESSAGE: 'down', focusApp: answering, launchTarget: answering });
  const results = await Promise.all(
    tools.map((tool) => tool.run({ name: 'Mail', target: 'Mail' }, toolContext())),
  );
  expect(results.map((result) => result.text)).toEqual([expect.stringMatching(focused), launched]);
});
