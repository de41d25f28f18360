import { describe, expect, it } from 'vitest';
import { powerShellFaults } from '../../../../../../test/support/processes/powershell-syntax.ts';
import type { RunBounds } from '../../../../../shared/agent/safety/run-bounds.ts';
import { promptIn } from '../signals/prompts.ts';
import { answerLevel, autoAnswer } from './auto-answer.ts';
import { keysFor } from './keys.ts';
import { jobWindowScript } from './type-keys.ts';

const MENU = "1. Yes\n2. Yes, and don't ask again\n3. No";

describe('an automatic answer', () => {
  const answer = (tail: string, level: 'money' | 'sends' = 'money') =>
    autoAnswer(promptIn(tail, 'claude')!, level);

  it('is given only to a harmless prompt', () => {
    expect(answer('Ok to proceed? (y)')).toBe('yes');
    expect(answer('Ok to proceed? (y)', 'sends')).toBeNull();
    expect(answer('Press Enter to go on')).toBe('');
    expect(answer(`Do you want to proceed?\n${MENU}`)).toBe('1');
    expect(answer('Do you want to proceed?\n1. Allow once\n2. No')).toBeNull();
    expect(answer('Overwrite package.json? (y/n)')).toBeNull();
    expect(answer('Run the installer with -g? (y/n)')).toBeNull();
    expect(answer('Enter your password:')).toBeNull();
  });

  it('looks at what the prompt is about, too', () => {
    expect(answer(`Bash command\n  rm -rf build\nDo you want to proceed?\n${MENU}`)).toBeNull();
    expect(answer(`Bash command\n  ls build\nDo you want to proceed?\n${MENU}`)).toBe('1');
  });

  it('keeps to the limits of the run behind the job', () => {
    const open = { agentSecurity: 'balanced', agentAskFirst: false } as const;
    const level = (bounds: RunBounds) => answerLevel(open, bounds);
    expect([level({}), level({ askFirst: true }), level({ approval: 'every' })]).toEqual([
      'money',
      'sends',
      'every',
    ]);
    expect([level({ mode: 'ask' }), level({ sendsTo: ['a@example.com'] })]).toEqual(['every', 'every']);
  });
});

describe('the keys for an answer', () => {
  it.each([
    ['Continue? [Y/n]', 'Yes!', 'y'],
    ['Are you sure you want to continue connecting (yes/no)?', 'ايوه', 'yes'],
    ['Do you want to go on?', 'لا', 'no'],
    ['Overwrite it?', 'go ahead', 'y'],
    ['Continue? [Y/n]', 'maybe', null],
    [`Do you want to run it?\n${MENU}`, '2', '2'],
    [`Do you want to run it?\n${MENU}`, '4', null],
    [`Do you want to run it?\n${MENU}`, 'لأ', '3'],
    [`Do you want to run it?\n${MENU}`, "yes, and don't ask again", '2'],
    ['Press Enter to go on', 'whatever', ''],
    ['Enter your password:', 'hunter2', null],
  ])('%j, %j', (tail, answer, keys) => expect(keysFor(promptIn(tail, 'claude')!, answer)).toBe(keys));

  it('of a free answer are its words, on one line', () => {
    const question = { kind: 'text', text: 'Which port?', options: [] } as const;
    expect(keysFor({ ...question, options: [] }, ' 80\r\n81 ')).toBe('80 81');
    expect(keysFor({ ...question, options: [] }, ' ')).toBeNull();
  });
});

it('finds the window on Windows by a script that no title can break out of', async () => {
  const script = jobWindowScript({ title: "'; calc; ’", pid: 42, titleIsOwn: true });
  expect(await powerShellFaults(script)).toEqual([]);
  expect(script).toContain("-ceq '''; calc; ’’'");
});
