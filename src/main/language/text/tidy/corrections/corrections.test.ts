import { expect, test } from 'vitest';
import { carryOutCorrections } from './corrections.ts';

test.each([
  ["Let's meet on Monday, no, Tuesday at the clinic.", "Let's meet on Tuesday at the clinic."],
  ['On Monday, no, Tuesday, no, Wednesday', 'On Wednesday'],
  ['See you on Monday, no, tomorrow.', 'See you tomorrow.'],
  ['Send it by Thursday, sorry, by Wednesday noon?', 'Send it by Wednesday noon?'],
  ["Let's meet on Friday at six, no, Saturday.", "Let's meet on Saturday at six."],
  ["Don't forget the dentist on Monday, no, Tuesday.", "Don't forget the dentist on Tuesday."],
  ['The train leaves at half past four, no, quarter to five.', 'The train leaves at quarter to five.'],
  ['The call is at 5:30 p.m., no, 6:30 p.m. on Friday.', 'The call is at 6:30 p.m. on Friday.'],
  ['The call is at 3pm, no, 4.', 'The call is at 4pm.'],
  ["I'll be there at five, scratch that, six.", "I'll be there at six."],
  ['Please order twelve, I mean fourteen, chairs.', 'Please order fourteen chairs.'],
  ['Book a table for six, sorry, for eight people.', 'Book a table for eight people.'],
  ['I need two tickets for Friday, no, three.', 'I need three tickets for Friday.'],
  ['It costs $1,250, sorry, $1,350.', 'It costs $1,350.'],
  ['Call 07700 900416, sorry, 07700 900417.', 'Call 07700 900417.'],
  ['It is on the ninth, no, sorry, the nineteenth of May.', 'It is on the nineteenth of May.'],
  ['I spoke to Karim, I mean Kareema, about the invoice.', 'I spoke to Kareema about the invoice.'],
  ['The keys are under the red pot, no wait, the blue pot.', 'The keys are under the blue pot.'],
  ['الساعة تلاتة، لا أربعة', 'الساعة أربعة'],
  ['يوم الأحد لا لا الاثنين', 'يوم الاثنين'],
  ['هنتقابل يوم الاتنين، لا، قصدي التلات، قدام السينما.', 'هنتقابل يوم التلات، قدام السينما.'],
  ['الحفلة الجمعة لأ قصدي السبت في النادي', 'الحفلة السبت في النادي'],
  ['عندنا meeting يوم الحد، لا sorry، يوم الاتنين مع الـ HR.', 'عندنا meeting يوم الاتنين مع الـ HR.'],
  ['السعر مية وعشرين، أقصد مية وثلاثين ريال.', 'السعر مية وثلاثين ريال.'],
  ['كلم أستاذ هاني، لا آسف، أستاذ هشام.', 'كلم أستاذ هشام.'],
])('writes %j as %j', (said, meant) => {
  expect(carryOutCorrections(said)).toBe(meant);
});

test.each([
  'The witness said, "I saw him on Monday, no, Tuesday."',
  'He said Monday, no, Tuesday.',
  'Is it on Monday? No, Tuesday.',
  'Not Monday, no, Tuesday.',
  'Yes on Monday, no on Tuesday.',
  'We meet on Monday, actually Tuesday too.',
  "I can't do Monday, sorry, Tuesday works better.",
  "I'm late for my two o'clock, sorry, three trains were cancelled.",
  "I'm with Sarah, sorry, Dana.",
  'I live in London, actually Camden.',
  'It was a good day, no, a great day.',
  "I've told you a hundred, no, a thousand times.",
  "I'm calling the police, sorry, the noise is too much.",
  'Bake it for five minutes, wait ten, then serve.',
  "I'm sorry, I mean it.",
  'يقول لي بكرة، لأ بعده، وما بيجيش.',
  'قال الشاهد: رأيته يوم الاثنين، لا، يوم الثلاثاء.',
  'قالي أشوفك الحد لأ الاتنين وبعدها ماجاش خالص',
  'الاجتماع يوم الاثنين، لا الثلاثاء.',
  'مش يوم الاتنين، لا، التلات.',
  'هنتقابل الاتنين، لا التلات أحسن.',
  'عندي اجتماع الساعة تلاتة، معلش، خمس دقايق وأكلمك.',
  'الاجتماع الساعة ٣، لا تتأخر.',
])('leaves %j as it was said', (said) => {
  expect(carryOutCorrections(said)).toBe(said);
});
