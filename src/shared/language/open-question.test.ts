import { expect, test } from 'vitest';
import { isOpenQuestion, readyAnswers } from './open-question.ts';

test.each([
  ['Who was Speaker 1? The call named a voice there but not clearly enough to be sure.', true],
  ['By when does Nora need it?', true],
  ['من يرسل العقد؟', true],
  ['Should Nora send the contract?', false],
  ['هل يرسل سامي العقد؟', false],
])('%s', (text, isOpen) => expect(isOpenQuestion(text)).toBe(isOpen));

test.each([
  ['Every day at 08:30: Tell me what is new — shall I save that?', true],
  ['كل يوم الساعة 06:46: أنشئ ملفًا اسمه ري.txt — هل أحفظ ذلك؟', true],
  ['The file exists. Shall I replace it, and keep the old one?', true],
  ['لقيت الملف. أحذفه؟', true],
  ['There are two people called Sara. Which one?', false],
  ['To send it, which address should I use?', false],
  ['Should I keep it or delete it?', false],
  ['هل أحفظه هنا أم في المستندات؟', false],
  ['أحفظه فين؟', false],
  ['Tell me the code.', false],
])('a yes or a no answers "%s": %s', (text, answers) => expect(readyAnswers(text).length > 0).toBe(answers));

test('the answers are in the language of the question, unless it brought its own', () => {
  expect(readyAnswers('هل أحفظ ذلك؟')).toEqual(['نعم', 'لا']);
  expect(readyAnswers('Shall I save that?', [])).toEqual(['Yes', 'No']);
  expect(readyAnswers('Shall I save that?', ['Save', 'Save as'])).toEqual(['Save', 'Save as']);
});
