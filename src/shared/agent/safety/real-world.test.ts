import { expect, test } from 'vitest';
import { cleanRealWorld } from './real-world-settings.ts';
import {
  amountUsd,
  realWorldGate,
  realWorldKind,
  unverifiedRealWorld,
  type RealWorldKind,
} from './real-world.ts';

test('settings are made safe', () => {
  const marketplaces = [
    'https://www.Upwork.com/jobs',
    'upwork.com',
    'notupwork.com',
    'upwork.com.example',
    7,
  ];
  expect(cleanRealWorld({ marketplaces, capPerTaskUsd: -5, capPerMonthUsd: 250_000 })).toEqual({
    callAccount: '',
    marketplaces: ['upwork.com'],
    capPerTaskUsd: 50,
    capPerMonthUsd: 100_000,
  });
});

test.each([
  ['Hire the designer and pay $1,300.50', 'hire', 1300.5],
  ['Call the restaurant', 'call', null],
  ['call +20 100 123 4567', 'call', null],
  ['call me back later', null, null],
  ['Check out for 1200 dollars', 'payment', 1200],
  ['ادفع €30', 'payment', null],
  ['Pay $1.5k to the studio', 'payment', null],
  ['Pay $2 million', 'payment', null],
])('%s', (text, kind, amount) => {
  expect([realWorldKind(text), amountUsd(text)]).toEqual([kind, amount]);
});

const SET_UP = { callAccount: 'my line', marketplaces: ['upwork.com'] };

test.each<[RealWorldKind, string, string | null, object, RegExp]>([
  ['call', '$900', null, SET_UP, /^The call is made from \{account\}/],
  ['call', '', null, {}, /^refused: Phone calls are not turned on/],
  ['hire', '$5', 'https://www.upwork.com/x', {}, /^refused: Hiring is not turned on/],
  [
    'hire',
    '$5',
    'https://upwork.com.example/',
    SET_UP,
    /^refused: .* upwork\.com\.example is not one of them/,
  ],
  ['hire', '$5', null, SET_UP, /^refused: .* This page is not one of them/],
  ['hire', '$5', 'https://fiverr.com/', SET_UP, /^refused: There is no account set up for fiverr\.com/],
  ['hire', '$5', 'https://m.upwork.com/', SET_UP, /^After that/],
  ['payment', '$9.90', null, {}, /^After that/],
  ['payment', '$11', null, { capPerTaskUsd: 500 }, /^refused: That is \$11\.00, over the spend cap/],
  ['payment', '€900', null, {}, /in dollars, and was not applied to this/],
  ['payment', 'the ticket', null, {}, /^Nothing there tells how much/],
])('a %s of %s on %s with %j', (kind, description, page, settings, outcome) => {
  const action = { description, page, walletHasCard: true };
  const gate = realWorldGate(kind, action, cleanRealWorld(settings), { task: 40.1, month: 190 });
  expect(gate.allowed ? gate.notes.map((note) => note.text).join() : `refused: ${gate.reason}`).toMatch(
    outcome,
  );
});

test('the card says what is left, and that the site charges what it has saved', () => {
  const gate = realWorldGate(
    'payment',
    { description: 'Pay £30', page: null, walletHasCard: false },
    cleanRealWorld({}),
    { task: 40.1, month: 190 },
  );
  expect(gate).toMatchObject({
    notes: [{ values: { task: '9.90', month: '10.00' } }, { text: /^Your wallet/ }],
  });
});

test('an answer must name proof of each kind', () => {
  expect(unverifiedRealWorld('Paid, order #A1B2C3', ['payment', 'payment'])).toBeNull();
  expect(unverifiedRealWorld('They said it went through', ['payment', 'call'])).toContain(
    'name the proof: the receipt or order number, or',
  );
});

test('changing to another branch of a project pays nothing', () => {
  expect(
    ['run git checkout -f main', 'git -C shop checkout main', 'go to checkout'].map((text) =>
      realWorldKind(text),
    ),
  ).toEqual([null, null, 'payment']);
});
