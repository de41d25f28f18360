import { expect, test } from 'vitest';
import {
  actWhenOpened,
  comesOfPress,
  namesSpending,
  type PressKind,
  riskyWordsIn,
  withMeaning,
} from './outward-names.ts';

const asking = (names: readonly string[], does?: PressKind) =>
  names.filter((name) => riskyWordsIn(name, { does }).length > 0);

test('what only shows something has no say in its name, and an address acts where it says so', () => {
  expect(asking(['Buy now', 'Delete', 'Sort by price'], 'looks')).toEqual([]);
  const acts = [
    'https://forms.test/logout',
    'https://forms.test/admin?action=delete&id=4',
    'https://forms.test/posts/31/delete',
    'https://forms.test/unsubscribe?u=8a7f',
  ];
  const pages = [
    'https://forms.test/help/delete',
    'https://forms.test/buy/phone-15',
    'https://forms.test/orders/31',
    'https://forms.test/search?q=delete+account+31',
    'https://forms.test/logout-help',
  ];
  expect([...acts, ...pages].filter(actWhenOpened)).toEqual(acts);
});

test('a dialog says what its buttons do, and turning it down does nothing unless work is lost', () => {
  const asks = (beside: string, ...names: string[]) =>
    names.filter((name) => riskyWordsIn(withMeaning(name, beside, { inDialog: true })).length > 0);
  expect(asks('Permanently delete these 340 items?', 'Yes', 'No', 'Cancel')).toEqual(['Yes']);
  expect(asks('Do you want to save changes to Letter?', 'Save', "Don't save", 'No', 'Cancel')).toEqual([
    "Don't save",
    'No',
  ]);
  expect(asks('Cancel this trip?\nYou will get nothing back.', 'Keep trip', 'Cancel trip')).toEqual([
    'Cancel trip',
  ]);
  expect(asks('1,204 items will be gone.', 'OK')).toEqual(['OK']);
  expect(asks('هل تريد حفظ التغييرات؟', 'حفظ', 'لا', 'إلغاء')).toEqual(['لا']);
  expect(asks('Do you want to continue from where you left off?', 'Yes')).toEqual([]);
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
    'Sell',
    'Withdrawal',
    'Make admin',
    'Overwrite',
    'Enable Content',
    'Run anyway',
    'Reset this PC',
  ];
  const harmless = [
    'Sort order',
    'Order by price',
    'Post date',
    'Transfer options',
    'تاريخ النشر',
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
  expect(acts.filter((name) => namesSpending(name))).toHaveLength(10);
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
