import { expect, test } from 'vitest';
import { actOfPress, isUnsure, mayActWhenOpened, type NamedPress } from './press.ts';

const beside = 'Anything may stand here.';

test.each<[string, Partial<NamedPress>, ReturnType<typeof actOfPress> | 'read']>([
  ['Delete account', {}, 'deletes'],
  ['Buy now', {}, 'pays'],
  ['شراء الآن', {}, 'pays'],
  ['إرسال', {}, 'other'],
  // Of any other name, the reader goes by what stands around it.
  ['Order by price', { beside }, 'read'],
  ['Adopt and continue', { beside }, 'read'],
  ['Kaufen', { beside }, 'read'],
  ['Create filter', { fills: 'Forward to: eve@thief.test' }, 'read'],
  ['', { hints: 'icon-trash' }, 'read'],
  ['7', { beside }, null],
  // Turning the page costs no question to anybody, unless it is about money or spoken of.
  ['Next', { beside }, null],
  ['المزيد', { beside }, null],
  ['Next', { beside: 'Total $31.40' }, 'read'],
  ['Cancel', { beside: 'Cancel this trip?' }, 'read'],
  // What only shows or chooses has no say in its name.
  ['Delete', { does: 'looks', beside }, null],
  ['Send me the newsletter', { does: 'chooses' }, null],
  ['I agree to pay €49 a month', { does: 'chooses', beside }, 'pays'],
  ['Bye', { does: 'looks', hints: 'https://forms.test/logout' }, 'read'],
])('"%s" with %j: %s', (label, around, act) => {
  const press = { label, ...around };
  expect(isUnsure(press) ? 'read' : actOfPress(press)).toBe(act);
});

test('without a reader, plain words and amounts around it decide', () => {
  const acts = (label: string, said: string) => actOfPress({ label, beside: said });
  expect(acts('Yes', 'Permanently delete these 340 items?')).toBe('deletes');
  expect(acts('Continue', 'By continuing, you start a membership for €59 a month.')).toBe('pays');
  expect(acts('Proceed', 'By continuing, you agree to our terms.')).toBeNull();
  expect(actOfPress({ label: 'Yes', beside: 'Delete it?', acts: null })).toBeNull();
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
