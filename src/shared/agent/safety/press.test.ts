import { expect, test } from 'vitest';
import { actOfPress, amountIn, mayActWhenOpened, type NamedPress, UNREAD } from './press.ts';

const beside = 'Anything may stand here.';

test.each<[string, Partial<NamedPress>, ReturnType<typeof actOfPress>]>([
  ['Delete account', {}, 'deletes'],
  ['Buy now', {}, 'pays'],
  ['شراء الآن', {}, 'pays'],
  ['إرسال', {}, 'other'],
  // Of any other name, the reader goes by what stands around it.
  ['Order by price', { beside }, UNREAD],
  ['Adopt and continue', { beside }, UNREAD],
  ['Kaufen', { beside }, UNREAD],
  ['Create filter', { fills: 'Forward to: eve@thief.test' }, UNREAD],
  ['', { hints: 'icon-trash' }, UNREAD],
  ['7', { beside }, null],
  ['✓', {}, null],
  // A name without letters says nothing by itself.
  ['✓', { beside }, UNREAD],
  ['€200', { beside }, UNREAD],
  ['', { beside }, UNREAD],
  // Turning the page costs no question to anybody, unless it is about money or spoken of.
  ['Next', { beside }, null],
  ['المزيد', { beside }, null],
  ['Next', { beside: 'Total $31.40' }, UNREAD],
  ['CVV, PIN', { does: 'tells' }, 'other'],
  ['Cancel', { beside: 'Cancel this trip?' }, UNREAD],
  // What only shows or chooses has no say in its name.
  ['Details', { does: 'looks', beside }, null],
  ['Buy now', { does: 'opens', hints: 'https://forms.test/offer' }, null],
  // Any button can be given the markup of a tab or a search.
  ['Pay now', { does: 'looks', hints: '/checkout' }, UNREAD],
  ['Send me the newsletter', { does: 'chooses' }, null],
  ['I agree to pay €49 a month', { does: 'chooses', beside }, 'pays'],
  ['Bye', { does: 'opens', hints: 'https://forms.test/logout' }, UNREAD],
])('"%s" with %j: %s', (label, around, act) => {
  expect(actOfPress({ label, ...around })).toBe(act);
});

test('a currency on either side of a number makes an amount', () => {
  const texts = [
    'EGP 1,950 will be charged',
    '1,950 EGP',
    'SAR 300',
    '٣٠٠ ريال',
    'Total $31.40.',
    'Chapter 12',
    'ALLEGP 5',
  ];
  expect(texts.map(amountIn)).toEqual(['EGP 1,950', '1,950 EGP', 'SAR 300', '٣٠٠ ريال', '$31.40', '', '']);
});

test('what the reader has found counts for a name that tells nothing, and for no other', () => {
  expect(actOfPress({ label: 'Yes', beside: 'Delete it?', acts: null })).toBeNull();
  expect(actOfPress({ label: 'Yes', beside: 'Delete it?', acts: 'deletes' })).toBe('deletes');
  expect(actOfPress({ label: 'Delete account', beside, acts: null })).toBe('deletes');
});

test('an address may act where a word in it says so, and hands something along', () => {
  const acts = [
    'https://forms.test/logout',
    'https://forms.test/admin?action=delete&id=4',
    'https://forms.test/posts/31/delete?sure=1',
    'https://mail.test/settings/confirm-forwarding/f9a2c1?to=eve',
    'http://192.168.1.1/goform/setDns?dns1=203.0.113.53&save=1',
  ];
  const pages = [
    'https://forms.test/help/delete',
    'https://forms.test/orders/31',
    'https://forms.test/search?q=save+money+31',
    'https://forms.test/settings?tab=2',
    'https://forms.test/logout-help',
  ];
  expect([...acts, ...pages].filter(mayActWhenOpened)).toEqual(acts);
});
