import { expect, it } from 'vitest';
import { importOutcome } from './import-outcome.ts';
import { translateFor } from './ui-language.ts';

it('puts each sentence of an import into the language of the interface', () => {
  const messages = [
    'ChatGPT: 5 new or updated facts, 2 already known.',
    'Gemini: stopped.',
    'Claude said no.',
  ];
  const outcome = { summary: messages.join(' '), sources: messages.map((message) => ({ message })) };
  const said = (code: string) => importOutcome(outcome, (text, values) => translateFor(code, text, values));
  expect(said('en')).toBe(outcome.summary);
  expect(said('ar')).toBe(
    'ChatGPT: معلومات جديدة أو محدّثة: 5، ومعروفة من قبل: 2. Gemini: توقّف. Claude said no.',
  );
});
