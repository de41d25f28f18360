import { expect, it } from 'vitest';
import { shownBy } from '../../kit/language/shown-sentences.ts';
import { translateFor } from '../../kit/language/ui-language.ts';
import REASONS from './reasons.ar.ts';

it.each([
  ['checks: 1 failed, 4 passed', 'الفحوص: فشل 1 ونجح 4'],
  ['no output for 12 min after a question', 'لا مخرجات منذ 12 دقيقة بعد سؤال'],
  ['your message went in as job t4', 'وصلت رسالتك في المهمة t4'],
])('%j is shown in Arabic', (reason, shown) => {
  expect(shownBy(REASONS)(reason, (text, values) => translateFor('ar', text, values))).toBe(shown);
});
