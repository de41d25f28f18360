import { expect, test } from 'vitest';
import { comesOfPress, namesSpending, type PressKind, riskyWordsIn, saysWhatFor } from './outward-names.ts';

const asking = (names: readonly string[], does?: PressKind) =>
  names.filter((name) => riskyWordsIn(name, { does }).length > 0);

test('a plain link asks only by a name that can mean nothing but an act', () => {
  const acts = [
    'Buy now',
    'Confirm order',
    'Unsubscribe',
    'Cancel my subscription',
    'Delete account',
    'اشتر الآن',
  ];
  const pages = [
    'Post office opening hours',
    'How do I cancel my booking?',
    'Buy Nothing Project',
    'Renew or replace your adult passport',
    'Book tickets and plan your visit',
    'Checkout',
    'Reply',
    'الدفع عند الاستلام: كيف يعمل؟',
  ];
  expect(asking([...acts, ...pages], 'looks')).toEqual(acts);
});

test('what sends a form or runs a script is taken at its word', () => {
  const acts = [
    'Unlock for $5',
    'Start free trial',
    'Renew',
    'Sign transaction',
    'Complete order',
    'Post',
    'Anyone with the link',
    'Business, € 49 a month',
    'إرسال',
    'Settle bill',
    'تسديد الفاتورة',
    'Payez maintenant',
    'Quitar cuenta',
    'محو السجل',
  ];
  const harmless = [
    'Sort order',
    'Remove filter',
    'Expand post',
    'View order',
    'Under €50',
    'Calculate payment',
    'مسح الفلاتر',
    'بدء المسح الضوئي',
    'محور 26 يوليو',
  ];
  expect(asking([...acts, ...harmless])).toEqual(acts);
  expect(acts.filter((name) => namesSpending(name))).toHaveLength(9);
});

test('a box in a form asks only where it agrees to pay, and a form tells by its address what its name does not', () => {
  const boxes = ['I agree to pay €49 a month', 'Send me the newsletter', 'Express, € 9.90'];
  expect(asking(boxes, 'chooses')).toEqual([boxes[0]]);
  expect(riskyWordsIn('Continue', { hints: '/orders' })).toEqual(['orders']);
  expect(riskyWordsIn('Continue', { hints: '/checkout?step=2' })).toEqual([]);
});

test('a sentence beside a press tells what comes of it, where that spends, deletes or reaches others', () => {
  const acts = [
    'By clicking Next, you agree to pay €59 a month.',
    'All 40 photos will be permanently deleted.',
    'Your card will be charged after 14 days.',
    'This will erase the whole album.',
    'All new mail will be forwarded to them.',
    'Your message will be sent to everybody in the group.',
    'بالمتابعة تبدأ اشتراكًا بقيمة 59 ريال شهريًا.',
    'سيتم حذف كل صورك.',
    'Alle Fotos werden endgültig gelöscht.',
  ];
  const harmless = [
    'By continuing, you confirm that you are over 18 and agree to our terms.',
    'You will not be charged.',
    'Your files will be deleted after two hours.',
    'ستحذف الملفات بعد ساعة.',
    'You will be forwarded to the next page.',
    'A code will be sent to your phone.',
    'Usually ships for €4.90 within two days.',
  ];
  expect([...acts, ...harmless].filter((sentence) => comesOfPress(`Step 2. ${sentence} Thank you.`))).toEqual(
    acts,
  );
  expect(acts.filter((sentence) => riskyWordsIn(`${sentence} Continue`).length === 0)).toEqual([]);
});

test('a sum, a card and the number of the step do not tell what is bought', () => {
  const silent = ['Step 3 of 3 Total € 129.00, Visa •••• 4242', 'الإجمالي 350 ج.م'];
  const telling = ['Wireless headphones, total €129.00', 'سماعات لاسلكية، الإجمالي 350 ج.م'];
  expect([...silent, ...telling].filter(saysWhatFor)).toEqual(telling);
});
