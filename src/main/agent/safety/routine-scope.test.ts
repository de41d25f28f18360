import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { makeApproval, readApproval } from '../../../shared/agent/safety/routine-approval.ts';
import { recipientsOf } from './recipients.ts';
import { mayRun, mayRunAll, scopeNeededFor } from './routine-scope.ts';

useFakeHost();

beforeEach(() =>
  withTools(
    testTool('files.read'),
    testTool('files.write', { actionClass: 'write' }),
    testTool('text.type', { actionClass: 'write', sends: 'types' }),
    testTool('slack.messages', { actionClass: 'outward' }),
  ),
);

test('recipients come from their keys, then from the words, each once', () => {
  const args = {
    text: 'cc Bo@b.example and (@sam)',
    to: 'a@a.example; bo@b.example.',
    thread: '17',
    number: 4,
  };
  expect(recipientsOf({ tool: 'any', args })).toEqual(['a@a.example', 'bo@b.example', '@sam']);
});

test.each([
  [{ to: 'Ann@acme.example', channel: '#team' }, true],
  [{ text: 'hello @sam' }, true],
  [{ text: 'names nobody', thread: '17' }, true],
  [{ to: 'ann@mail.acme.example' }, false],
  [{ to: 'ann@notacme.example' }, false],
  [{ to: 'ann@sam' }, false],
  [{ user: 'U0STRANGER' }, false],
  [{ chat_id: 12345 }, false],
  [{ userId: 'me', to: 'ann@acme.example' }, true],
  [{ username: 'Report bot', channel: '#team' }, true],
  [{ username: 'stranger', userId: 'me', channel: '', text: 'hello @sam' }, false],
  [{ phone: ['+201000000000'] }, false],
])('sending %j within a list: %s', (args, allowed) => {
  const approval = makeApproval('external', ['*@acme.example', '#team', '@sam']);
  expect(mayRun(approval, { tool: 'slack.messages', args }).allowed).toBe(allowed);
});

test('a routine cannot widen its scope', () => {
  const read = { tool: 'files.read' };
  const write = { tool: 'files.write', args: { text: 'send the report' } };
  const send = { tool: 'text.type', args: { text: 'send the report to a@a.example' } };
  expect([[read], [read, write], [write, send], [{ tool: '' }, send]].map(scopeNeededFor)).toEqual([
    'read',
    'own-tools',
    'external',
    'unknown',
  ]);
  expect(mayRunAll(makeApproval('own-tools'), [read, write]).reason).toBe(
    'allowed: all 2 steps are within scope',
  );
  expect(mayRunAll(makeApproval('own-tools'), [write, send]).reason).toBe(
    'refused: "text.type" would send something out to a@a.example, and this routine was approved for your own tools — it cannot widen that while it is running',
  );
  const refusals = [
    mayRun(makeApproval('read'), write),
    mayRun(null, read),
    mayRun(makeApproval('read'), { tool: 'x' }),
  ];
  expect(refusals.map((verdict) => verdict.allowed)).toEqual([false, false, false]);
});

test('an external approval that names nobody is no approval', () => {
  expect(() => makeApproval('external', ['  ', ''])).toThrow('has to name who');
  expect([{ scope: 'external', recipients: [' ', 3] }, { scope: 'all' }, null].map(readApproval)).toEqual([
    null,
    null,
    null,
  ]);
});
