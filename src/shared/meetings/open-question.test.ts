import { expect, test } from 'vitest';
import { isOpenQuestion } from './open-question.ts';

test.each([
  ['Who was Speaker 1? The call named a voice there but not clearly enough to be sure.', true],
  ['By when does Nora need it?', true],
  ['من يرسل العقد؟', true],
  ['Should Nora send the contract?', false],
  ['هل يرسل سامي العقد؟', false],
])('%s', (text, isOpen) => expect(isOpenQuestion(text)).toBe(isOpen));
