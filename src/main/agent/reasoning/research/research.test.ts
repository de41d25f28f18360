// What a request says about how it should be begun.
import { describe, expect, it, test } from 'vitest';
import { needsCodingAgent, scratchFolderName } from './coding-task.ts';
import { researchQuery } from './how-to.ts';

describe('the question that is looked up', () => {
  it.each([
    ['Hey Dorvane, can you please export this page as a PDF for me.', 'how to export this page as a PDF'],
    ['Um, I’d like you to set up a new board, please. Thanks!!', 'how to set up a new board'],
    ['How do I reset my router', 'How do I reset my router'],
    ['tell me what I know', 'how to tell me what I know'],
    ['hey please', ''],
    [`please ${'word '.repeat(30)}`, `how to ${'word '.repeat(24).trim()}`],
  ])('%s', (task, question) => {
    expect(researchQuery(task)).toBe(question);
  });
});

test('a request for code is told from a question about it', () => {
  const coding = [
    'Fix the bug in my repo',
    'Debug this',
    'Write a script that quickly renames my photos',
    'make a Chrome extension',
    'Build me a VSCode extension',
    'build a command-line tool',
    'Add the code for the login page',
  ];
  const other = [
    '',
    'Change your code',
    'Order the shoes and add the code SAVE10',
    'Explain what this regex does',
    'Write a letter to my landlord',
    'Open the Python docs',
  ];
  expect([...coding, ...other].filter(needsCodingAgent)).toEqual(coding);
});

test('a scratch folder is named for its task and the local time', () => {
  const now = new Date(2025, 0, 31, 9, 42);
  expect(scratchFolderName('Write a Python script that renames my photos', now)).toBe(
    'python-renames-photos-2025-01-31-0942',
  );
  expect(scratchFolderName('اكتب سكريبت', now)).toBe('script-2025-01-31-0942');
});
