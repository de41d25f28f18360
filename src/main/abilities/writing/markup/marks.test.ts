import { join } from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { describe, expect, it } from 'vitest';
import { markedName, normaliseMarks, type MarkOptions } from './marks.ts';
import { paint } from './paint.ts';

const PICTURE = { width: 1000, height: 500 };

function shapesOf(marks: unknown, options: Partial<MarkOptions> = {}) {
  return normaliseMarks(marks, PICTURE, { units: 'percent', ...options });
}

describe('marks', () => {
  it.each([
    [
      { type: 'arrow', from: [20, 20], to: ['50', 40] },
      { x: 200, y: 100, x2: 500, y2: 200, color: '#E53935' },
    ],
    [
      { type: 'Rectangle', at: [90, 90, 30, 30], color: '#00ff00' },
      { kind: 'box', x: 900, y: 450, w: 100, h: 50, color: '#00FF00' },
    ],
    [
      { kind: 'oval', center: [50, 50], radius: 10, color: 'magenta' },
      { kind: 'circle', x: 400, y: 150, w: 200, h: 200, color: '#E53935' },
    ],
    [
      { type: 'hide', at: [30, 30, -10, -10] },
      { kind: 'redact', x: 200, y: 100, w: 100, h: 50, color: '#111111' },
    ],
    [
      { type: 'note', at: [1, 2, 3, 4], text: ' hi ', size: 999 },
      { kind: 'text', x: 10, y: 10, text: 'hi', size: 200 },
    ],
  ])('%j', (mark, shape) => expect(shapesOf([mark])).toMatchObject({ shapes: [shape], problems: [] }));

  it('say what is wrong with each', () => {
    const marks = [
      { type: 'star' },
      { type: 'arrow', from: [1, 1] },
      { type: 'arrow', from: [1, 1], to: [1, 1] },
      { type: 'text', text: '', label: 'x', at: [1, 1] },
      { type: 'text', text: 'x', at: [101, 1] },
      { type: 'box', at: [101, 1, 5, 5] },
      7,
    ];
    expect(shapesOf(marks).problems.map(({ index, problem }) => `${index} ${problem}`)).toEqual([
      expect.stringMatching(/^0 "type" is one of arrow, box/),
      expect.stringMatching(/^1 an arrow needs "from"/),
      '2 the arrow is too short to see; move its ends apart',
      '3 a text mark needs "text"',
      '4 the text is outside the picture',
      '5 the box is outside the picture or has no size',
      expect.stringMatching(/^6 "type" is one of/),
    ]);
    expect(shapesOf([]).problems).toMatchObject([{ index: -1 }]);
    expect(shapesOf(Array.from({ length: 60 }, () => ({}))).problems).toHaveLength(50);
  });

  it('find words on the picture', () => {
    const marks = [
      { type: 'circle', around: 'sign  IN' },
      { type: 'arrow', around: 'Sign in' },
    ];
    expect(shapesOf(marks)).toEqual({ shapes: [], problems: [], needsText: true });
    const box = { x: 300, y: 200, w: 60, h: 20 };
    const boxes = [
      { text: 'Sign in here', ...box, x: 1 },
      { text: 'Sign in', ...box },
    ];
    expect(shapesOf(marks, { boxes }).shapes).toMatchObject([
      { x: 293, y: 193, w: 74, h: 34 },
      { x: 109, y: 140, x2: 289, y2: 210 },
    ]);
    expect(shapesOf([{ type: 'box', around: 'Log out' }], { boxes }).problems[0]?.problem).toContain(
      'the words "Log out" were not found',
    );
  });
});

it('names the marked copy', () => {
  expect([markedName('a/photo.jpg'), markedName('report.pdf', 3), markedName('my.folder/scan')]).toEqual([
    join('a', 'photo (marked).png'),
    'report p3 (marked).png',
    join('my.folder', 'scan (marked).png'),
  ]);
});

it('covers every pixel that a redaction touches', () => {
  const context = createCanvas(20, 20).getContext('2d');
  context.fillStyle = 'white';
  context.fillRect(0, 0, 20, 20);
  const shape = { kind: 'redact' as const, x: 4.5, y: 4.5, w: 5.1, h: 5.1, color: '#111111', stroke: 3 };
  paint(context, [{ ...shape, text: 'secret' }]);
  const { data } = context.getImageData(0, 0, 20, 20);
  const dark = Array.from({ length: 400 }, (_, pixel) => data[pixel * 4]).filter((red) => red !== 255);
  expect(dark).toEqual(Array.from({ length: 36 }, () => 0x11));
});
