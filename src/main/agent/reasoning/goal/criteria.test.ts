import { expect, test } from 'vitest';
import { criteriaFor, proofFor } from './criteria.ts';
import { filesWanted } from './file-match.ts';
import { chatSurface, isOwnWork, saysPlaying } from './signals.ts';

const downloaded = (object: string) => `the ${object} was actually downloaded and is on this machine`;
const saved = (object: string) => `the ${object} was actually saved and is on this machine`;
const sent = (to = '') => `it was actually sent${to}`;

test('a request gives its conditions with their proofs, in the order of the work', () => {
  expect(criteriaFor('download the invoice from Gmail and email it to Sam')).toEqual([
    { text: downloaded('invoice'), proof: { kind: 'file' }, phase: 'ACQUIRE' },
    {
      text: 'the downloaded invoice is really attached to what is about to be sent',
      proof: { kind: 'attached' },
      phase: 'PREPARE',
    },
    { text: sent(' to Sam'), proof: { kind: 'sent' }, phase: 'EXECUTE' },
  ]);
});

test.each([
  ['email me the report', []],
  ['download the report and send it to me', [downloaded('report')]],
  [
    'download the last photos and send them to Sam',
    [
      'the last photos were actually downloaded and are on this machine',
      'the downloaded photos are really attached to what is about to be sent',
      sent(' to Sam'),
    ],
  ],
  ['download https://example.com/post/send.zip', [downloaded('file')]],
  ['save this letter as a PDF', [saved('letter')]],
  ['save that March receipt, please', [saved('March receipt')]],
  ['save that as a Word file and send it to my phone', [saved('file')]],
  ['send the list to Omar, and a copy to my phone', [sent(' to Omar')]],
  [
    "I've already downloaded the file, now upload it to the portal",
    ['the file is really attached, not just chosen in a dialog'],
  ],
  ['save me just the soup recipe in a text file', [saved('soup recipe')]],
  ["They shouldn't share my address. Leave the rest and save it", []],
  ['read the attached report', []],
  ['summarise my latest email', []],
  ['I already sent it', []],
  ["Draft a reply to Omar, but don't send it", []],
  ['Send nothing yet, just write the letter', []],
  ['Share your thoughts on this plan', []],
  ['What is the capital of Peru? Reply in one word', []],
  ['Submit is greyed out, why?', []],
  ["save nothing from Sam's email, check email for the code and stop the download", []],
  ['reply to that email', [sent()]],
  ['open my download folder and download the receipt', []],
  ['How many files are in my Downloads?', []],
  ['Tidy the Downloads folder', []],
  ['Tidy the list that I sent:\n- C:\\Users\\Nora\\Downloads\\From Omar\\list.csv', []],
  ['Download the invoice into my Downloads folder', [downloaded('invoice')]],
  ['From my Downloads, open the list and download the receipt', [downloaded('receipt')]],
  ["Reply to Omar's invitation", [sent(' to Omar')]],
  ['post it to Facebook', [sent()]],
  ['caption my talk and send it to DaVinci Resolve', []],
  ['send this to Adobe Premiere, then email it to Omar', [sent(' to Omar')]],
  ['forward this to her, Lena asked for it', [sent(' to Lena')]],
  ['send the notes back to Omar Nabil', [sent(' to Omar Nabil')]],
  ['send that to Sara\nYou asked: Which Sara?', [sent(' to Sara')]],
  ['save the report in a Google Doc', ["it is really in the Google Doc, read back by the doc's id"]],
  ['write a Word doc called Notes', []],
  ['play some jazz on Spotify', ['some jazz is actually playing']],
  ['play some songs on Spotify', ['some songs are actually playing']],
  ['play Thriller', ['Thriller is actually playing']],
  ["play devil's advocate about this video", []],
  ['Put "Tuesdays at 6" on the video while she talks about it, with quiet music', []],
  ['ابعت الفاتورة لسامي', []],
  ['Write into answer.txt whether ~/Downloads/offer.txt fits my budget', []],
  ['Write to the landlord that the lift is broken and that he should send someone', []],
  ["Make the photo, I'll send it off myself", []],
  ["Draft the letter. I'll print it, sign it and post it", []],
  ['Make a flyer so that Sam can share it and post it', []],
  ['Write the mail, but let me read it before you send it', []],
  ['Stop asking me before you send things', []],
  ['Remind me to email the report to Sam', []],
  ['When you can, email Sara the agenda and tell me', [sent()]],
  ["I can't come at 5, so could you message Omar?", [sent()]],
  ['I need this sent to Sam by noon', [sent(' to Sam')]],
  ['If it is in stock, send the link to Sara', []],
  ['Look whether it is in stock, and if so, send the link to Sara and tell me', []],
  ['Send the link to Sara if it is in stock', []],
  ['Send the link to Sara and tell me if she answers', [sent(' to Sara')]],
  ['Send the link to Sara. If she answers, tell me', [sent(' to Sara')]],
  [
    'Email it to Sam with the photo attached',
    ['the photo is really attached, not just chosen in a dialog', sent(' to Sam')],
  ],
  ['Type "Please send the parcel by Tuesday" into the window', []],
])('%s', (request, conditions) => {
  expect(criteriaFor(request).map(({ text }) => text)).toEqual(conditions);
});

test.each([
  ['the message was sent to Sam', 'sent'],
  ['a mail with their own time is sent to each parent', undefined],
  ['the PDF exists on disk', 'file'],
  ['the notes are saved in the Google Doc', 'doc'],
  ['the Google Doc was shared', 'sent'],
  ['the photo is in the composer', 'attached'],
  ['the song is playing', 'playing'],
  ['soft music plays under the voice', undefined],
  ['the user is happy', undefined],
  ['the letter says that he should send someone by Thursday', undefined],
  ['expenses.csv is unchanged', undefined],
  ['the letter is ready to be sent', undefined],
  ['the post was not published', undefined],
  ['the totals of expenses.csv are in Documents/summary.txt', 'file'],
])('"%s" is proved by %s', (condition, kind) => {
  expect(proofFor(condition)?.kind).toBe(kind);
});

test.each([
  ['title: x\nurl: https://web.whatsapp.com/', 'WhatsApp'],
  ['url: http://m.facebook.com/messages/t/1', 'Messenger'],
  ['url: https://www.instagram.com/direct/inbox', 'Instagram'],
  ['window: Sam — WhatsApp.Root\n[1] button "x"', 'WhatsApp desktop'],
  ['url: https://www.facebook.com/feed', ''],
  ['url: https://messenger.company.example/', ''],
])('%j shows the chat %j', (state, chat) => {
  expect(chatSurface(state)).toBe(chat);
});

test('what is playing, and what only the user can answer', () => {
  expect(['Playing: Song — Artist', 'Paused: Playing God', 'Nothing is playing'].map(saysPlaying)).toEqual([
    true,
    false,
    false,
  ]);
  const questions = [
    'There is a reCAPTCHA',
    'What is the two-factor code?',
    'Which Sara do you mean?',
    'Which of the two budgets is it?',
    'Shall I delete the old one for good? It cannot be undone.',
    'Shall I go on?',
    'Which button should I click?',
  ];
  expect(questions.map(isOwnWork)).toEqual([false, false, false, false, false, true, true]);
});

test('a table that was pasted along holds nothing up', () => {
  const rows = 'pens, 4, '.repeat(5000);
  expect(criteriaFor(`Save the report. ${rows}`)).toMatchObject([{ proof: { kind: 'file' } }]);
  expect(filesWanted(`a PDF is saved${' '.repeat(30_000)}`)).toHaveLength(1);
  expect(chatSurface('\n'.repeat(30_000))).toBe('');
});
