import { describe, expect, it } from 'vitest';
import { alignPrefix, alignPrefixWhy } from './align.ts';
import { nextSlice, settledCut } from './slices.ts';
import { spliceTail, spliceTailParagraphs } from './splice.ts';
import { decideTail, finishTailLocally, planTail, planTailWhyNot } from './tail.ts';

const FIRST = 'We met the supplier on Monday and agreed on the price for the new desks.';
const SECOND = 'Delivery should take about three weeks from today.';

describe('while the user talks', () => {
  it('settles a sentence only once more follows', () => {
    expect(
      ['Hello there. How are', 'Hello there.', 'He said "go." Then', 'Title\n\nBody'].map(settledCut),
    ).toEqual([13, 0, 14, 7]);
  });

  it('cleans each settled stretch once, and starts again when the words before changed', () => {
    const record = { raw: FIRST, cleaned: 'Cleaned.' };
    const text = `${FIRST} ${SECOND} And`;
    expect(nextSlice(text, record)).toEqual({
      raw: `${FIRST} ${SECOND}`,
      slice: SECOND,
      before: 'Cleaned.',
      appends: true,
    });
    expect(nextSlice(text, { ...record, raw: 'Other.' })).toMatchObject({
      slice: `${FIRST} ${SECOND}`,
      appends: false,
    });
    expect(nextSlice(text, record, `${FIRST} ${SECOND}`)).toBeNull();
    expect(nextSlice(`${FIRST} Too short. And`, record)).toBeNull();
    expect(nextSlice(`${SECOND} And`, null)).toBeNull();
  });
});

describe('at the release', () => {
  it('finds the cleaned stretch although words in it changed', () => {
    const changed = FIRST.replace('met', 'saw');
    expect(alignPrefixWhy(FIRST, `${FIRST} More`)).toEqual({ text: FIRST, why: 'exact' });
    expect(alignPrefixWhy(`${FIRST} desks, um, you know`, `${changed} More`)).toEqual({
      text: changed,
      why: 'aligned',
    });
    expect(alignPrefix(FIRST, `${SECOND} ${SECOND} ${FIRST}`)).toBeNull();
    expect(alignPrefixWhy(FIRST, SECOND).why).toContain(
      '("on price for new desks") are not in the release text',
    );
  });

  it('plans only the tail', () => {
    expect(planTail('Kept.', FIRST, `${FIRST} ${SECOND}`)).toEqual({
      keep: 'Kept.',
      context: 'Kept.',
      tail: SECOND,
    });
    expect(planTail('Kept.', FIRST, FIRST)).toEqual({ keep: 'Kept.', context: '', tail: '' });
    expect(planTail('Kept.', FIRST, SECOND)).toBeNull();
    expect(planTailWhyNot('Kept.', FIRST.slice(0, 59), FIRST)).toBe('the cleaned prefix is only 59 chars');
  });

  it('finishes a short, clean tail without a model', () => {
    expect(decideTail('thanks a lot')).toEqual({ local: true, why: 'the last 3 words read clean' });
    expect(decideTail('the the end').local).toBe(false);
    expect(decideTail('word '.repeat(31))).toEqual({ local: false, why: '31 words are left' });
    expect(finishTailLocally('we tried and', 'Then we left.')).toBe('then we left.');
    expect(finishTailLocally('We are done.', 'Then we left.')).toBe('Then we left.');
    expect(finishTailLocally('we flew to', 'Paris')).toBe('Paris');
  });

  it.each([
    ['We agreed on the new desks', 'On  the new desks, and left.', 'We agreed on the new desks and left.'],
    ['We like the new one', 'the new one too', 'We like the new one the new one too'],
    ['Meet me at the car park', 'the car parking is free', 'Meet me at the car park the car parking is free'],
    ['Title\n', 'Body', 'Title\n\nBody'],
    ['', ' Body', 'Body'],
  ])('joins %j and %j', (keep, tail, joined) => {
    expect([spliceTail(keep, tail), spliceTailParagraphs(keep, tail)]).toEqual([joined, joined]);
  });

  it('starts a new paragraph after a full one', () => {
    const full = `${FIRST} ${SECOND} ${FIRST} ${SECOND}`;
    expect(spliceTailParagraphs(full, 'تمام')).toBe(`${full}\n\nتمام`);
    expect(spliceTailParagraphs(full, 'and so on')).toBe(`${full} and so on`);
    expect(spliceTailParagraphs(`${full}\nShort.`, 'Next')).toBe(`${full}\nShort. Next`);
  });
});
