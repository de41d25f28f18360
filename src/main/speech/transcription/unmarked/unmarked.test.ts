import { expect, test } from 'vitest';
import { capitaliseNames, isUnmarked, writeSentences } from './write-marks.ts';

test.each([
  'The lift is broken again. Somebody has to call the service. Can you do it before lunch.',
  'I went to the market this morning. The tomatoes were terrible. I bought peppers instead.',
  'When we got home the house was dark. My brother had already gone to bed.',
  "The man in the shop says it can't be mended. What time are you coming.",
  'The report is late because two people were ill. Please accept our apologies.',
  'We met at university. He studied law and I studied music. After that we lost touch for ten years.',
  // One sentence each
  'I think the man you met yesterday is her uncle.',
  'I told him we could look at the plans they made.',
  'It was the first time I saw a film that made me cry.',
  'Ask her if the shop on the corner is open and whether they take cards.',
  'But now I know why nobody answered the letter she wrote.',
])('finds the sentences of %j', (text) => {
  const heard = text.replaceAll('.', '').toLowerCase();
  expect(isUnmarked(heard)).toBe(true);
  expect(writeSentences(heard).replace(/\bi\b/g, 'I')).toBe(text);
});

test('a few words, and marks and breaks that were said, stay as they are', () => {
  expect(writeSentences('double glazing in the back bedroom')).toBe('Double glazing in the back bedroom');
  for (const text of ['dear nadia,\nthe post is here', 'it works! we are done'])
    expect(writeSentences(text)).toBe(text);
  expect(['See you soon', 'it is late.', 'انا جاي'].map(isUnmarked)).toEqual([false, false, false]);
});

test('names get their capital, and other words stay', () => {
  expect(capitaliseNames("Ask hassan's sister, who doesn't live in nile street, or john")).toBe(
    "Ask Hassan's sister, who doesn't live in Nile Street, or John",
  );
  const plain = 'Send yesterday’s notes to sara@example.com, open index.html and reboot the wifi';
  expect(capitaliseNames(plain)).toBe(plain);
});
