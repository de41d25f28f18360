import { expect, test } from 'vitest';
import { translateFor } from '../../kit/language/ui-language.ts';
import { answerText } from './answer-text.ts';

test.each([
  ['Enter ABCD-1234 on the GitHub page that just opened.', 'أدخل ABCD-1234 في صفحة GitHub التي فُتحت للتو.'],
  ['Obsidian vault "My $& notes" is connected.', 'خزنة Obsidian «My $& notes» مرتبطة.'],
  ['nora@home.test is disconnected.', 'تم فصل nora@home.test.'],
  ['No folder was chosen.', 'لم يُختر أي مجلد.'],
  ['Slack says no.', 'Slack says no.'],
])('%s', (answer, arabic) => {
  const inLanguage = (code: string) => answerText(answer, (text, values) => translateFor(code, text, values));
  expect([inLanguage('en'), inLanguage('ar')]).toEqual([answer, arabic]);
});
