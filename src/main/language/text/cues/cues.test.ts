import { expect, test } from 'vitest';
import { applyCase, detectCasing } from './casing.ts';
import { looksUnpolished, polishScore, readPolishCue } from './polish.ts';
import { demoteFalseQuestions, markSureQuestions } from './questions.ts';
import { calmShouting } from './shouting.ts';
import { detectStructure } from './structure.ts';

test.each([
  ['make this all caps: hello world', 'upper', 'hello world'],
  ['the report is late, make it all caps', 'upper', 'the report is late'],
  ['send the report, and make it all caps', 'upper', 'send the report'],
  ['Send the report. Make it all caps, please.', 'upper', 'Send the report'],
  ['Make this all caps, please: hello world', 'upper', 'hello world'],
  ['Type it in capitals, please.', undefined, undefined],
  ['we ship on Monday make it all caps', 'upper', 'we ship on Monday'],
  ['You can make it all caps.', undefined, undefined],
  ['Sign the form, and put it in capital letters', undefined, undefined],
  ["Please don't write in all caps.", undefined, undefined],
  ['My boss likes to write in capital letters.', undefined, undefined],
  ['write in capital letters: hello', 'upper', 'hello'],
  ['HELLO. Put it in small letters please.', 'lower', 'HELLO'],
  ['can you make it title case the end', 'title', 'the end'],
  ['hello world in capitals', undefined, undefined],
  ['make it capital letters', undefined, undefined],
  ['Write small functions', undefined, undefined],
  ['Make this small change first', undefined, undefined],
  ['Write it in small letters on the label.', undefined, undefined],
])('reads the casing cue of %j', (text, mode, body) => {
  const cue = detectCasing(text);
  expect([cue?.mode, cue?.body]).toEqual([mode, body]);
});

test('title case spares minor words, but not the first', () => {
  expect(applyCase("the LORD of the ring's end", 'title')).toBe("The Lord of the Ring's End");
});

test.each([
  ['PLEASE SEND THE FILE NOW', 'Please send the file now', 5],
  ["ok SO I HAVE A FILE FOR NASA. I'M DONE", "ok so I have a file for NASA. I'm done", 7],
  ['NASA API SDK, and I WENT', 'NASA API SDK, and I WENT', 0],
])('calms %j', (shouted, text, calmed) => {
  expect(calmShouting(shouted, ['NASA'])).toEqual({ text, calmed });
});

test.each([
  ['as a checklist: buy milk, call mom', 'checklist', 'buy milk, call mom'],
  ['checklist', 'checklist', 'checklist'],
  ['wash, dry, fold, number them', 'numbered', 'wash, dry, fold'],
  ['عيش وجبنة ولبن, make it a list', 'bullets', 'عيش وجبنة ولبن'],
  ['turn this into an email. We ship on Monday', 'email', 'We ship on Monday'],
  ['Can you turn this into an email, please? We ship on Monday', 'email', 'We ship on Monday'],
  ['sunset at the beach as a caption', 'caption', 'sunset at the beach'],
  ['milk eggs bread as a checklist', 'checklist', 'milk eggs bread'],
  ['We need chairs tables and plates in bullet points', 'bullets', 'We need chairs tables and plates'],
  ['number these milk eggs bread', 'numbered', 'milk eggs bread'],
  ['لبن وبيض وعيش كقائمة نقطية.', 'bullets', 'لبن وبيض وعيش'],
  ['I finished the checklist', undefined, undefined],
  ['Can you put these in a checklist: passport, tickets', 'checklist', 'passport, tickets'],
  ['Write this as bullet points, milk, eggs', 'bullets', 'milk, eggs'],
  ['Please format it as a numbered list: wash, dry', 'numbered', 'wash, dry'],
  ['milk, eggs, bread as a checklist, please', 'checklist', 'milk, eggs, bread'],
  ['Milk, eggs. Can you put them in a numbered list?', 'numbered', 'Milk, eggs.'],
  ['I put it in a numbered list.', undefined, undefined],
  ['Make a checklist for the trip: passport, tickets', 'checklist', 'for the trip: passport, tickets'],
  ['Turn this into an email to Sara. We ship today', 'email', 'to Sara. We ship today'],
  ['Our action items are late, such as email', undefined, undefined],
  ['This is a to-do list for the weekend', undefined, undefined],
  ['The slide has too many bullet points.', undefined, undefined],
  ['We should make a checklist for new people.', undefined, undefined],
  ['The process works in steps, and each one matters.', undefined, undefined],
  ['Send it as an email.', undefined, undefined],
  ['He speaks in bullet points.', undefined, undefined],
  ['Please write the answer as bullet points.', undefined, undefined],
  [
    'We discussed hiring, budget and travel in bullet points.',
    'bullets',
    'We discussed hiring, budget and travel',
  ],
  ['My boss writes the minutes in bullet points.', undefined, undefined],
  ['Number these boxes from one to ten.', undefined, undefined],
  ['Turn this into an email to Sam, please.', undefined, undefined],
  ['Can you make it an email instead of a call?', undefined, undefined],
  ['As an email, this is too long.', undefined, undefined],
  ['As an email address I use my own.', undefined, undefined],
])('reads the structure cue of %j', (text, mode, body) => {
  const cue = detectStructure(text);
  expect([cue?.mode, cue?.body]).toEqual([mode, body]);
});

test.each([
  'polish this: we should meet tomorrow',
  'Hey Dorvane, polish we should meet tomorrow',
  'Polish, we should meet tomorrow',
  'Polish this for me, please: we should meet tomorrow',
  'we should meet tomorrow, polish it please',
  'we should meet tomorrow. Polish it, please.',
  'we should meet tomorrow polish this',
  'we should meet tomorrow and polish this please',
  'we should meet tomorrow. Polish.',
])('%j asks for a polish', (text) => {
  expect(readPolishCue(text)).toEqual({ wanted: true, body: 'we should meet tomorrow' });
});

test.each([
  'حسّن الصياغة: نتقابل بكرة الساعة خمسة',
  'حسّن الصياغة نتقابل بكرة الساعة خمسة',
  'حسن صياغة كلامي نتقابل بكرة الساعة خمسة',
  'نتقابل بكرة الساعة خمسة حسّن صياغة كلامي',
  'ظبطلي صياغة الكلام ده نتقابل بكرة الساعة خمسة',
  'نتقابل بكرة الساعة خمسة، حسن الصياغة.',
  'نتقابل بكرة الساعة خمسة حسّن صياغة النص هذا لو سمحت',
])('%j asks for a polish in Arabic', (text) => {
  expect(readPolishCue(text)).toEqual({ wanted: true, body: 'نتقابل بكرة الساعة خمسة' });
});

test.each([
  'النص حسن الصياغة',
  'حسّن الصياغة',
  'حسّن الصياغة في التقرير وابعته',
  'Polished floors look nice',
  'I speak Polish',
  'I speak English and Polish.',
  'Polish people like it',
  'Please polish the silver',
  'She bought nail polish.',
  'We still need to polish it.',
  'polish this',
  'Polish this for me, please.',
  'Polish it with a soft cloth.',
  'Sand the table and polish it.',
])('%j asks for none', (body) => {
  expect(readPolishCue(body)).toEqual({ wanted: false, body });
});

test('scores how much a text reads as raw speech', () => {
  expect(polishScore('so um I think like we should you know go')).toBe(3);
  expect(polishScore('The the plan is fine?')).toBe(4);
  expect(looksUnpolished('The plan is fine. Shall we go?')).toBe(false);
});

test.each([
  ['Is this ok?? I think so?', 'Is this ok? I think so.', ['I think so']],
  ['Right?', 'Right.', ['Right']],
  ['Please let me know?', 'Please let me know.', ['Please let me know']],
  ['What a beautiful day?', 'What a beautiful day.', ['What a beautiful day']],
  ['Send me the file?', 'Send me the file.', ['Send me the file']],
])('settles the question marks of %j', (heard, text, demoted) => {
  expect(demoteFalseQuestions(heard)).toEqual({ text, demoted });
});

test.each([
  ['What time does it open. I forgot.', 'What time does it open? I forgot.'],
  ['Where is the key.', 'Where is the key?'],
  ['Whose jacket is this.', 'Whose jacket is this?'],
  ['Which one is the best is unclear.', 'Which one is the best is unclear.'],
  ['Why do leaves fall. What is the capital.', 'Why do leaves fall? What is the capital?'],
  ['Sara, can you bring the keys.', 'Sara, can you bring the keys?'],
  ['If it rains, do we still go.', 'If it rains, do we still go?'],
  ['Sara, is the shop open. Does this help.', 'Sara, is the shop open? Does this help?'],
  ['Did you ask Dr. Adel. I forgot.', 'Did you ask Dr. Adel? I forgot.'],
  ...[
    'Can we meet at 4 p.m. Sunday or at 6 p.m. on Monday?',
    'The problem, of course, is the price.',
    'It is cheap, but is the best one.',
    'So is the coffee. Did it already.',
    'What time it opens.',
    'What matters is the price.',
    'What does matter is the price.',
    'What we do is our business.',
    'When you arrive, call me.',
    'Do the dishes.',
    'How nice of you.',
    'Can you come on Friday, I need help.',
    "I don't know what does it mean.",
  ].map((statement) => [statement, statement]),
])('%j asks only where its words are sure', (heard, text) => {
  expect(markSureQuestions(heard)).toBe(text);
});

test.each([
  "You're coming, right?",
  'Do the kids like it?',
  'Never been to Paris?',
  'Thanks, and you?',
  'Send it now or later?',
  'Have the documents been signed?',
  'Okay, so, where to?',
  'Sam, can you come?',
  'You did what?',
  'Is Dr. Adel on v2.1 yet?',
  'Can we meet at 4 p.m. on Tuesday?',
  "Hey Tom, where's the report?",
  'If it rains, is the game off?',
  'We could meet at five, or is six better?',
  'Really?',
  'And you?',
  'You free tonight?',
  'Mind if I join you?',
  'Ready to go?',
  'Any questions? No? Good.',
  "You're joking, right? Right?",
  'Three weeks for a passport?',
  'The red one or the blue one?',
  'Sure you don’t want any?',
  'So you’re leaving on Monday?',
  'The train is late again?',
  "I don't know, maybe on Tuesday?",
  'Could I have the bill, please?',
  'كيف حالك?',
  'see example.com?',
  'No way?!',
])('%j stays a question', (text) => {
  expect(demoteFalseQuestions(text).text).toBe(text);
});
