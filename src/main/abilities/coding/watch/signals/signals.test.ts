import { describe, expect, it } from 'vitest';
import { MINUTE_MS, SECOND_MS } from '../../../../../shared/basics/time.ts';
import { assess, type JobSigns } from './assess.ts';
import { isNewQuestion, promptIn } from './prompts.ts';

const NOW = 1_800_000_000_000;

/** What a job with this output is doing after so long a silence. */
function after(silentMs: number, tail: string, signs: Partial<JobSigns> = {}) {
  const at = NOW - silentMs;
  const quiet = { lastOutputAt: at, lastActivityAt: at, now: NOW };
  return assess({ tool: 'codex', live: true, exit: undefined, tail, ...quiet, ...signs });
}

const asked = (tail: string, tool = 'other') => {
  const question = promptIn(tail, tool);
  return question && `${question.kind}: ${question.text}`;
};

const PERMISSION = '│ Do you want to proceed? │';
const MENU = "│ ❯ 1. Yes │\n│   2. Yes, and don't ask again │\n│   3. No │\n╰──────╯\n Esc to cancel";

describe('a prompt', () => {
  it.each([
    ['Please enter your token:', 'secret: Please enter your token:'],
    ['Enter passphrase for key /home/n/.ssh/id:', 'secret: Enter passphrase for key /home/n/.ssh/id:'],
    ["Password for 'https://nora@example.com':", "secret: Password for 'https://nora@example.com':"],
    ['Remove it? [Y/n]', 'yes-no: Remove it? [Y/n]'],
    ['Ok to proceed? (y)', 'yes-no: Ok to proceed? (y)'],
    [
      'Are you sure you want to continue connecting (yes/no/[fingerprint])?',
      'yes-no: Are you sure you want to continue connecting (yes/no/[fingerprint])?',
    ],
    ['Press Enter to go on', 'enter: Press Enter to go on'],
    ['Overwrite package.json? (y/N)', 'yes-no: Overwrite package.json? (y/N)'],
    // Something came after it.
    ['Continue? (y/n)\ninstalling', null],
    ['The password was changed.', null],
  ])('%j', (tail, question) => expect(asked(tail)).toBe(question));

  it("is known on an agent's own screen, with its options", () => {
    const claude = promptIn(`${PERMISSION}\n${MENU}`, 'claude');
    expect(claude).toMatchObject({ kind: 'choice', options: ['Yes', "Yes, and don't ask again", 'No'] });
    expect(asked(`${PERMISSION}\n│ 1. Yes │`, 'claude')).toBe('yes-no: Do you want to proceed?');
    // For another agent the words are a plain question, right above its menu.
    expect(asked(`${PERMISSION}\n${MENU}`, 'codex')).toBeNull();
    expect(asked(`${PERMISSION}\n1. Yes`, 'codex')).toBe('yes-no: Do you want to proceed?');
    expect(asked('Add a.txt to the chat? (Y)es/(N)o [Yes]:', 'aider')).toMatch(/^yes-no/);
  });

  it('numbers the options as the agent does, or leaves the answer to the person', () => {
    const always = `2. Yes, and don't ask again for commands that begin with ${'x'.repeat(50)}`;
    const menu = (...lines: string[]) => promptIn([PERMISSION, ...lines].join('\n'), 'gemini');
    const whole = menu('● 1. Yes', always, '3. No');
    expect(whole).toMatchObject({ answerBy: 'type', options: ['Yes', expect.any(String), 'No'] });
    expect(menu('▣ 1. Yes', always, '3. No')).toMatchObject({ answerBy: 'terminal' });
  });

  it('is another one when anything new stands above it, and the same when it is only drawn again', () => {
    const screen = (command: string, menu = MENU) => `$ ${command}\n${PERMISSION}\n${menu}`;
    const first = promptIn(screen('ls'), 'claude')!;
    const isNew = (tail: string) => isNewQuestion(promptIn(tail, 'claude')!, first);
    expect(isNew(screen('ls'))).toBe(false);
    expect(isNew(`${screen('ls')}\n${screen('ls', MENU.replace('❯ 1', '1').replace('  2', '❯ 2'))}`)).toBe(
      false,
    );
    expect(isNew(screen('rm -rf .'))).toBe(true);
  });
});

describe('a job', () => {
  it('has ended with its exit code, or without one when it vanished', () => {
    expect(after(0, 'Go on? (y/n)', { exit: 0 })).toMatchObject({ state: 'ended', exit: 0 });
    expect(after(0, 'Go on? (y/n)', { live: false })).toMatchObject({ state: 'ended', exit: null });
  });

  it('needs input once its prompt has stood for a moment, or a question for some minutes', () => {
    expect(after(2 * SECOND_MS, 'Go on? (y/n)').state).toBe('working');
    expect(after(5 * SECOND_MS, 'Go on? (y/n)').state).toBe('needs-input');
    expect(after(2 * MINUTE_MS, 'Which port?').state).toBe('working');
    expect(after(3 * MINUTE_MS, 'Which port?')).toMatchObject({
      state: 'needs-input',
      question: { kind: 'text', confidence: 'silence', text: 'Which port?' },
    });
    // Claude Code prints only at its end.
    expect(after(60 * MINUTE_MS, 'Which port?', { tool: 'claude' }).state).toBe('quiet');
  });

  it('is quiet and then stuck, by the latest sign of life', () => {
    const states = [9, 10, 45].map((minutes) => after(minutes * MINUTE_MS, 'compiling').state);
    expect(states).toEqual(['working', 'quiet', 'stuck']);
    expect(after(90 * MINUTE_MS, '', { tool: 'claude' }).state).toBe('stuck');
    expect(after(90 * MINUTE_MS, '', { tool: 'claude', lastActivityAt: NOW }).state).toBe('working');
  });
});
