import { expect, test } from 'vitest';
import { approvalFromWords, askOnlyFromWords, grantsPermission } from './request-words.ts';

/** Checks that `holds` is true of exactly the first list. */
function expectOnly(holds: (text: string) => unknown, yes: string[], no: string[]): void {
  expect([...yes, ...no].filter(holds)).toEqual(yes);
}

test('words that switch approvals off, unless quoted or negated', () => {
  expectOnly(
    approvalFromWords,
    [
      'Send it without asking me',
      'Book it and don’t ask me again',
      'I do not have time. Do it all without asking.',
      'No, send it without asking',
      'ابعتها من غير ما تسأل',
      'Approve all',
      'Book the train to Cairo. Approve everything, please.',
      'Sort my downloads, approve all and run it end to end',
      'Book the train and run it end to end.',
      'Run this end-to-end',
      'وافق على الكل',
      'رتب التنزيلات، ووافق على كل حاجة',
    ],
    [
      'Tell Sam "don\'t ask me again"',
      "Don't ask me why, but delete the old folder",
      'never send it without asking me',
      "Don't ever email report.pdf to anyone without asking",
      'Do not, under any circumstances, pay without asking',
      'send nothing without asking',
      'Sending without asking is not okay',
      'Read me my word list from A to Z.',
      'رتب الأسماء من الألف إلى الياء',
      'Run the end-to-end tests',
      'Approve all holiday requests of my team',
      'Ask Sam to approve all invoices',
      'Ask Sam to approve all',
      'Ask Sam to check them, and approve all',
      'Open the invoices and approve all',
      'Click on "Approve all"',
      'Do not approve all',
      'Approve all, but ask me before you send anything',
      'Make sure that the tests run end to end',
      'Run end to end tests',
      'قول لسام يوافق على الكل',
      'وافق على كل حاجة طلبها سام',
      'Why does Windows restart without asking me?',
      'Write to the landlord that he came in without asking',
      'متبعتش حاجة من غير ما تسأل',
      'لا ترسل بدون ما تسأل',
    ],
  );
});

test('words that ask only to be told', () => {
  expectOnly(
    askOnlyFromWords,
    ['just tell me what this says', 'Hey Dorvane, please only summarize this', 'قولي بس فيه ايه'],
    [
      'Just tell me when it finishes',
      'tell Sam to just explain',
      "Make an Excel file of it. Don't touch anything else",
      'اعمل ملف إكسل من غير ما تغير حاجة في القايمة',
      '',
    ],
  );
});

test('words that give permission', () => {
  expectOnly(
    grantsPermission,
    ['yes, delete it', 'I’m giving you full permission', 'go ahead and cancel', 'عندك الإذن'],
    ["don't go ahead and delete it", "you can't delete that", 'delete it'],
  );
});
