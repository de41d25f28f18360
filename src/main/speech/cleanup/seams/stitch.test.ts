import * as fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { applyHeals, healWindows } from './heal-windows.ts';
import { joinOntoLine } from './join-seam.ts';
import { type ChunkPiece, closeDictation, describeSeams, stitch, UNNUMBERED_FINAL } from './stitch.ts';

const piece = (index: number, text: string, more: Partial<ChunkPiece> = {}) => ({
  index,
  text,
  hardCut: true,
  ...more,
});
/** A different word of three letters for each index. */
const wordAt = (index: number) => `n${String.fromCodePoint(97 + Math.floor(index / 26), 97 + (index % 26))}`;
const words = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, at) => wordAt(from + at)).join(' ');

describe('one seam', () => {
  it.each([
    ['meet on Tuesday at', 'Tuesday at noon', { overlapMs: 1500 }, 'meet on Tuesday at noon', 'merged'],
    ['go to the office', 'The office, then lunch', {}, 'go to the office, then lunch', 'merged'],
    ['go to the office', 'the office.', {}, 'go to the office.', 'contained'],
    ['we left', 'left early', { overlapMs: 800 }, 'we left early', 'merged'],
    ['we left', 'left early', {}, 'we left left early', 'unresolved'],
    ['we left', 'Left.', { final: true }, 'we left.', 'contained'],
    ['a nice colour', 'nice color', { final: true }, 'a nice colour', 'contained'],
    ['we like the colour here', 'we like the color here too', {}, 'we like the colour here too', 'merged'],
    ['the colour here', 'the blue here', {}, 'the colour here the blue here', 'unresolved'],
    ['a b c d e f g h', 'a x c d y f g h i', {}, 'a b c d e f g h i', 'merged'],
    [
      'so we send the data base',
      'uh send the database Then rest',
      { overlapMs: 1500 },
      'so we send the data base then rest',
      'realigned',
    ],
    ['we left.', 'Then rest', {}, 'we left. Then rest', 'unresolved'],
    ['we left', "I'm McDonald", {}, "we left I'm McDonald", 'unresolved'],
    ['هنروح المكتب بكرة', 'المكتب بكرة، وبعدين', { overlapMs: 1500 }, 'هنروح المكتب بكرة، وبعدين', 'merged'],
    [
      'ورجعت إليه وأنا أضحك',
      'اليه وأنا اضحك من نفسي',
      { overlapMs: 1000 },
      'ورجعت إليه وأنا أضحك من نفسي',
      'merged',
    ],
    ['we met', 'Sara in the park', { overlapMs: 0 }, 'we met Sara in the park', 'clean'],
    [
      'nos vemos',
      'Entonces a las dos',
      { overlapMs: 0, language: 'es' },
      'nos vemos entonces a las dos',
      'clean',
    ],
  ])('joins %j and %j (%j)', (left, right, options, text, resolution) => {
    expect(joinOntoLine(left, right, options)).toMatchObject({ text, resolution });
  });

  it.each([
    // The pause between them is not recorded, so nothing was heard twice.
    [
      'The blue chair costs fifty pounds and comes on Monday.',
      'The red chair costs sixty pounds and comes on Monday.',
      0,
    ],
    ['And mind the rocks ahead.', 'And mind the rocks ahead.', 0],
    ['No.', 'No.', 0],
    ['The first speaker has ten minutes.', 'The second speaker has ten minutes.', 1000],
    ['The hall is 1500 by 3000.', 'The hall is 1600 by 3000.', 2000],
    [
      'Pay forty pounds to Green Gardens, account 117.',
      'Pay forty pounds to Green Motors, account 711.',
      2000,
    ],
  ])('keeps both of %j and %j with %i ms in common', (left, right, overlapMs) => {
    expect(joinOntoLine(left, right, { overlapMs, final: true }).text).toBe(`${left} ${right}`);
  });

  it('takes for an echo only what fits into the shared sound', () => {
    const left = 'The first speaker has ten minutes, the second speaker';
    const right = 'The second speaker has ten minutes, the third speaker has fifteen minutes.';
    expect(joinOntoLine(left, right, { overlapMs: 1000 }).text).toBe(
      'The first speaker has ten minutes, the second speaker has ten minutes, the third speaker has fifteen minutes.',
    );
  });

  it('takes no long run with too many differences, nor one longer than the overlap can hold', () => {
    expect(joinOntoLine('a b c d e f g h', 'a x c z y f g h i', {}).merged).toBe(false);
    expect(joinOntoLine(words(0, 30), words(5, 40), { overlapMs: 1000 }).merged).toBe(false);
  });
});

describe('a dictation', () => {
  it('comes out exactly, however it was cut and in whatever order the pieces came', async () => {
    const cuts = fc.array(
      fc.record({
        fresh: fc.integer({ min: 6, max: 40 }),
        shared: fc.integer({ min: 2, max: 6 }),
        order: fc.nat(),
      }),
      { minLength: 1 },
    );
    await fc.assert(
      fc.property(cuts, (planned) => {
        let end = 0;
        const pieces = planned.map(({ fresh, shared, order }, index) => {
          const text = words(Math.max(0, end - shared), (end += fresh));
          return { ...piece(index, text, { overlapMs: 1500 }), order };
        });
        const arrived = pieces.toSorted((first, second) => first.order - second.order);
        expect(stitch(arrived, { quiet: true })).toMatchObject({ text: words(0, end), needsHealing: false });
      }),
    );
  });

  it('keeps the longer of two pieces with one index, and looks for no overlap across a missing one', () => {
    const result = stitch([
      piece(0, 'one two'),
      piece(0, 'one two three'),
      piece(2, 'two three four'),
      piece(3, ' '),
      piece(4, 'three four five'),
      piece(UNNUMBERED_FINAL, 'Six'),
    ]);
    expect(result).toMatchObject({
      text: 'one two three two three four five six',
      needsHealing: true,
      merged: 1,
      unresolved: 2,
    });
    expect(result.text.slice(result.seams.at(-1)?.at)).toBe('six');
    expect(describeSeams(result.seams)).toBe(
      `4 seam(s): 1 merged, 1 duplicate, 1 gap, 1 unresolved · stitch mismatches: 2 · #0 duplicate, #2 gap, #4 merged 2w, #${UNNUMBERED_FINAL}* unresolved`,
    );
  });

  it('goes by the times of the recogniser: what one of the two did not hear was not heard twice', () => {
    const refrain = 'And mind the rocks ahead.';
    const join = (endMs: number) =>
      stitch([
        piece(0, refrain, { quiet: { startMs: 0, endMs } }),
        piece(1, refrain, { overlapMs: 2000, quiet: { startMs: 100, endMs: 0 } }),
      ]).text;
    expect([join(100), join(1950)]).toEqual([refrain, `${refrain} ${refrain}`]);
  });

  it('closes with its missing pieces, or with nothing', () => {
    expect(closeDictation([], [2, 0, 2])).toMatchObject({ text: '', pieces: 0, missing: [0, 2] });
    expect(closeDictation([], [])).toBeNull();
  });
});

describe('seam windows', () => {
  function cutAt(total: number, cuts: number[], final = false) {
    const edges = [0, ...cuts];
    const { text, seams } = stitch(
      edges.map((from, index) => piece(index, words(from, cuts[index] ?? total))),
    );
    return { text, windows: healWindows(text, seams, { final }) };
  }

  it.each([
    [60, [30], [[18, 42, [1], true]]],
    [60, [30, 35], [[18, 47, [1, 2], true]]],
    [
      80,
      [30, 50],
      [
        [18, 42, [1], true],
        [42, 62, [2], true],
      ],
    ],
    [13, [5], [[0, 13, [1], false]]],
    [42, [30], [[18, 42, [1], false]]],
  ] as const)('of %i words cut at %j', (total, cuts, expected) => {
    expect(cutAt(total, [...cuts]).windows).toMatchObject(
      expected.map(([from, to, seams, settled]) => ({ text: words(from, to), seams, settled })),
    );
    expect(cutAt(total, [...cuts], true).windows.every(({ settled }) => settled)).toBe(true);
  });

  it('are made only for hard cuts', () => {
    const { text, seams } = stitch([piece(0, 'one two'), piece(1, 'three four', { hardCut: false })]);
    expect(healWindows(text, seams)).toEqual([]);
  });

  it('are spliced back, up to the first that is pending when asked to stop', () => {
    const { text, windows } = cutAt(100, [20, 70]);
    const first = (repair: string | null) => (window: { seams: number[] }) =>
      window.seams[0] === 1 ? repair : undefined;
    expect(applyHeals(text, windows, first(' X '))).toEqual({
      text: `${words(0, 8)} X ${words(32, 100)}`,
      complete: true,
      healed: 1,
    });
    expect(applyHeals(text, windows, first(null), true)).toEqual({
      text: words(0, 58),
      complete: false,
      healed: 0,
    });
    expect(applyHeals(text, windows, first(' '))).toMatchObject({ text, healed: 0 });
  });
});
