import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, expect, onTestFinished, test } from 'vitest';
import { srtTime, toSrt, toVtt } from './caption-files.ts';
import { breakCaptionLines, captionUnitChars, lineEditToWords } from './caption-lines.ts';
import type { PlayableEdl } from './edl.ts';
import { frameFit, mergeCuts, playedPieces } from './pieces.ts';
import { creditOnEndCard, recordFrameToSource, resolveEdl, sourceToRecord } from './resolve-edl.ts';

const WHOLE = { x: 0, y: 0, w: 1, h: 1 };
const fill = { mode: 'fill', x: 0.5, y: 0.5 } as const;

function edl(more: Partial<PlayableEdl> = {}): PlayableEdl {
  return {
    sources: [{ id: 'v1', width: 1920, height: 1080 }],
    ranges: [{ sourceId: 'v1', inMs: 0, outMs: 10_000 }],
    cuts: [],
    reframe: fill,
    output: { width: 1080, height: 1920, fps: 30 },
    captions: { enabled: false, lang: 'en' },
    overlays: [],
    audio: { music: null },
    ...more,
  };
}

const cut = (startMs: number, endMs: number, reason: 'silence' | 'user' = 'silence') => ({
  sourceId: 'v1',
  startMs,
  endMs,
  reason,
});

describe('pieces', () => {
  test('are what the cuts leave, without slivers', () => {
    const pieces = playedPieces(edl({ cuts: [cut(2200, 5000), cut(2000, 2100), cut(9900, 12_000)] }));
    expect(pieces.map(({ inMs, outMs }) => [inMs, outMs])).toEqual([
      [0, 2000],
      [5000, 9900],
    ]);
  });

  test('cuts that touch are one, and the user’s own keep their reason', () => {
    const found = [cut(1900, 3000, 'user'), cut(1000, 2000), cut(5, 5), cut(3100, 3200)];
    expect(mergeCuts(found)).toEqual([cut(1000, 3000, 'user'), cut(3100, 3200)]);
    expect(mergeCuts([cut(0, 10), cut(60, 70)], 50)).toEqual([cut(0, 70)]);
  });

  test('a narrow frame keeps all who are seen at once in view, and is filled where they sit close', () => {
    const face = { x: 0.2, y: 0.2, w: 0.1, h: 0.2 };
    const withOther = (x: number) => ({ ...fill, face, others: [{ ...face, x }] });
    const [wide, square] = [
      { width: 1920, height: 1080 },
      { width: 1080, height: 1080 },
    ];
    const { crop, dest } = frameFit(wide, square, withOther(0.7));
    expect([crop.x < 0.2, crop.x + crop.w > 0.8, crop.h]).toEqual([true, true, 1]);
    expect((dest.w * crop.h) / (dest.h * crop.w)).toBeCloseTo(1920 / 1080);
    expect(frameFit(wide, square, withOther(0.5)).dest).toEqual(WHOLE);
  });

  test('a picture fills the frame around its focus, or is shown whole', () => {
    const [wide, tall] = [
      { width: 1920, height: 1080 },
      { width: 1080, height: 1920 },
    ];
    const share = 0.31640625;
    expect(frameFit(wide, tall, fill)).toEqual({
      crop: { x: 0.5 - share / 2, y: 0, w: share, h: 1 },
      dest: WHOLE,
    });
    expect(frameFit(wide, tall, { ...fill, x: 0 }).crop.x).toBe(0);
    const both = frameFit(wide, tall, { ...fill, x: 0.5, width: 0.5 });
    expect([both.crop.x, both.crop.w, both.dest.w]).toEqual([0.25, 0.5, 1]);
    expect(frameFit(wide, tall, { ...fill, mode: 'fit' })).toEqual({
      crop: WHOLE,
      dest: { x: 0, y: (1 - share) / 2, w: 1, h: share },
    });
    const corner = frameFit(wide, { width: 100, height: 100 }, fill, { x: 0.8, y: 0, w: 0.2, h: 1 }).crop;
    expect([corner.w * 1920, corner.h * 1080]).toEqual([384, 384]);
    expect(corner.x).toBeCloseTo(0.8);
  });
});

describe('caption lines', () => {
  const spoken = (text: string, gap = 0) =>
    text.split(' ').map((word, at) => ({ text: word, s: at * (200 + gap), e: at * (200 + gap) + 200 }));
  const lines = (words: ReturnType<typeof spoken>, maxChars = 20) =>
    breakCaptionLines(words, maxChars).map(({ text }) => text);

  test('end with a sentence, a full clause, a pause or their room', () => {
    expect(lines(spoken('Why now? Because it grew, and it grew a lot'))).toEqual([
      'Why now?',
      'Because it grew,',
      'and it grew a lot',
    ]);
    expect(lines(spoken('one two', 700))).toEqual(['one two']);
    expect(lines(spoken('one two', 701))).toEqual(['one', 'two']);
  });

  test('end at a comma or before a short word, and only where they are too long', () => {
    const lasting = (text: string, wordMs: number) =>
      text.split(' ').map((word, at) => ({ text: word, s: at * wordMs, e: (at + 1) * wordMs }));
    const oil = 'Wipe it with an old cloth, and put one drop of oil on every link.';
    const [wipe, drop] = ['Wipe it with an old cloth,', 'and put one drop of oil on every link.'];
    expect(lines(lasting(oil, 200), 74)).toEqual([oil]);
    expect(lines(lasting(oil, 250), 74)).toEqual([wipe, drop]);
    expect(lines(lasting(oil, 200), 32)).toEqual([wipe, 'and put one drop', 'of oil on every link.']);
    const tips = 'اليوم أعطيكم ثلاث نصائح قبل الامتحان.';
    expect(lines(lasting(tips, 700), 89)).toEqual([tips]);
    expect(lines(lasting(tips, 1000), 89)).toHaveLength(2);
  });

  test('take in a lone word, and stay a moment', () => {
    expect(lines(spoken('alpha beta gamma, delta'), 30)).toEqual(['alpha beta gamma, delta']);
    expect(lines(spoken('even the ducks wear socks.'))).toEqual(['even the ducks', 'wear socks.']);
    const [first, last] = breakCaptionLines(spoken('Stop! Go on'), 20);
    expect([first?.endMs, last?.endMs]).toEqual([300, 1200]);
  });

  test('give an edited line back to its words', () => {
    expect([...lineEditToWords(['a', 'b', 'c'], 'one two').values()]).toEqual(['one', '', 'two']);
    expect([...lineEditToWords(['a', 'b'], '  ').values()]).toEqual(['', '']);
    expect([captionUnitChars(1080, 1920, 'en'), captionUnitChars(1920, 1080, 'ar')]).toEqual([32, 89]);
  });
});

describe('a resolved edit', () => {
  const words = {
    v1: ['We', 'cut', 'this', 'part.'].map((w, i) => ({ i, w, s: i * 1000, e: i * 1000 + 400 })),
  };

  test('an edited caption keeps its place and its time, and moves none beside it', () => {
    const said = 'Under thirty eight, rest. Call after two days'.split(' ');
    const own = { v1: said.map((w, i) => ({ i, w, s: i * 400, e: i * 400 + 300 })) };
    const linesWith = (edits: Readonly<Record<string, string>>) =>
      resolveEdl(edl({ captions: { enabled: true, lang: 'en', edits } }), own).captions.map(
        ({ text, startMs, endMs }) => [text, startMs, endMs],
      );
    const [first, second] = linesWith({});
    expect(second).toEqual(['Call after two days', 1600, expect.any(Number)]);
    const long = 'Under thirty-eight and a half degrees: water. And rest are quite enough for now';
    const edits = Object.fromEntries(lineEditToWords(['v1:0', 'v1:1', 'v1:2', 'v1:3'], long));
    // It fills more than two rows, so its parts follow each other.
    const [from, until] = first?.slice(1) ?? [];
    expect(linesWith(edits)).toEqual([
      ['Under thirty-eight and a half degrees: water.', from, expect.closeTo(932, 0)],
      ['And rest are quite enough for now', expect.closeTo(932, 0), until],
      second,
    ]);
    const short = Object.fromEntries(lineEditToWords(['v1:0', 'v1:1', 'v1:2', 'v1:3'], 'Rest.'));
    expect(linesWith(short)).toEqual([['Rest.', ...(first?.slice(1) ?? [])], second]);
  });

  test('a caption that words of the next one were moved to lasts until they are said', () => {
    const said = 'Open from nine until. Seven, and Friday is off'.split(' ');
    const own = { v1: said.map((w, i) => ({ i, w, s: i * 400, e: i * 400 + 300 })) };
    const keys = said.map((_, i) => `v1:${i}`);
    const written = (first: string, second: string) => {
      const edits = Object.fromEntries([
        ...lineEditToWords(keys.slice(0, 4), first),
        ...lineEditToWords(keys.slice(4), second),
      ]);
      return resolveEdl(edl({ captions: { enabled: true, lang: 'en', edits } }), own).captions.map(
        ({ text, startMs, endMs }) => [text, startMs, endMs],
      );
    };
    expect(written('Open from nine until seven,', 'and Friday is off')).toEqual([
      ['Open from nine until seven,', 0, 2000],
      ['and Friday is off', 2000, expect.any(Number)],
    ]);
    expect(written('Nine to seven, and Friday is off', '')).toEqual([
      ['Nine to seven, and Friday is off', 0, 4100],
    ]);
    expect(written('Open from nine', 'Seven, and Friday is free')[1]?.[1]).toBe(1600);
  });

  test('a translated line has no word that is being said, and a corrected one has', () => {
    const of = (said: string, written: string) => {
      const spoken = said.split(' ').map((w, i) => ({ i, w, s: i * 300, e: i * 300 + 250 }));
      const keys = spoken.map(({ i }) => `v1:${i}`);
      const edits = Object.fromEntries(lineEditToWords(keys, written));
      const { captions } = resolveEdl(edl({ captions: { enabled: true, lang: 'en', edits } }), {
        v1: spoken,
      });
      return captions.map((line) => line.isReworded === true);
    };
    expect(of('اطلبه الآن والتوصيل مجاني', 'Order now, delivery is free')).toEqual([true]);
    expect(of('Paris est très belle', 'Paris is very beautiful')).toEqual([true]);
    expect(of('we met dora van', 'We met Dorvane.')).toEqual([false]);
    expect(of('call Sara', 'Call Sarah!')).toEqual([false]);
    expect(of('forty new cakes', 'forty new cakes')).toEqual([false]);
  });

  test('a line in two languages has both for as long as it lasts', () => {
    const said = 'I built it in my own garage.'.split(' ');
    const own = { v1: said.map((w, i) => ({ i, w, s: i * 300, e: i * 300 + 250 })) };
    const rows = 'I built it all by myself, here in my own garage.\nبنيته كله بنفسي هنا في مرآبي الخاص.';
    const edits = Object.fromEntries(
      lineEditToWords(
        Object.keys(said).map((i) => `v1:${i}`),
        rows,
      ),
    );
    const resolved = resolveEdl(edl({ captions: { enabled: true, lang: 'en', edits } }), own);
    expect(resolved.captions).toMatchObject([{ text: rows, startMs: 0, isReworded: true }]);
  });

  test('plays whole frames, with its captions and graphics on the output', () => {
    const resolved = resolveEdl(
      edl({
        cuts: [cut(900, 2500, 'user')],
        captions: { enabled: true, lang: 'en', edits: { 'v1:0': 'I' } },
        overlays: [
          { id: 'o1', t: 'title_overlay', slots: { title: 'Hi' }, sourceId: 'v1', atMs: 1000, durMs: 2000 },
          { id: 'o2', t: 'title_overlay', slots: { title: 'No' }, sourceId: 'v2', atMs: 0, durMs: 100 },
        ],
        audio: { music: { credit: ' Song by Ada ' } },
      }),
      words,
    );
    expect(resolved).toMatchObject({ totalFrames: 252, width: 1080, fps: 30 });
    expect(resolved.captions.map(({ text, startMs }) => [text, Math.round(startMs)])).toEqual([
      ['I', 0],
      ['part.', 1400],
    ]);
    expect(resolved.overlays).toMatchObject([
      { id: 'o1', startFrame: 27, frames: 60 },
      { id: 'music-credit', startFrame: 162, frames: 90, slots: { handle: 'Song by Ada', pos: 'center' } },
    ]);
    const { segments } = resolved;
    expect(recordFrameToSource(segments, 27, 30)).toMatchObject({ sourceMs: 2500 });
    expect(recordFrameToSource(segments, 252, 30)).toBeUndefined();
    expect(sourceToRecord(segments, 'v1', 1000)).toBeUndefined();
  });

  test.each(['Um,', 'then'])('begins a sentence anew whose "%s" was cut', (first) => {
    const said = ['Done.', first, 'people', 'left.'];
    const textsOf = (edits = {}) =>
      resolveEdl(edl({ cuts: [cut(900, 1900, 'user')], captions: { enabled: true, lang: 'en', edits } }), {
        v1: said.map((w, i) => ({ i, w, s: i * 1000, e: i * 1000 + 400 })),
      }).captions.map(({ text }) => text);
    expect(textsOf()).toEqual(['Done.', 'People left.']);
    expect(textsOf({ 'v1:2': 'iPhones' })).toEqual(['Done.', 'iPhones left.']);
  });

  test('shows no "um" nor the commas around it, also where it is heard', () => {
    const said = ['Um,', 'people', 'left,', 'uh,', 'early.'].map((w, i) => ({
      i,
      w,
      s: i * 500,
      e: i * 500 + 400,
    }));
    const resolved = resolveEdl(edl({ captions: { enabled: true, lang: 'en' } }), { v1: said });
    expect(resolved.captions.map(({ text }) => text)).toEqual(['People left early.']);
  });

  test('shows a name after the number that stands in its place', () => {
    const at = { sourceId: 'v1', durMs: 2000 };
    const overlays = [
      { ...at, id: 'o1', t: 'lower_third', slots: { name: 'Sara' }, atMs: 500 },
      { ...at, id: 'o2', t: 'stat_callout', slots: { value: 3, label: 'cups' }, atMs: 1000 },
    ] as const;
    expect(resolveEdl(edl({ overlays })).overlays).toMatchObject([
      { id: 'o1', startFrame: 90, frames: 60 },
      { id: 'o2', startFrame: 30 },
    ]);
  });

  test('lets a name go when the next one comes in its place', () => {
    const named = (id: string, atMs: number, pos = 'auto') =>
      ({ id, t: 'lower_third', slots: { name: id, pos }, sourceId: 'v1', atMs, durMs: 5000 }) as const;
    const overlays = [named('o1', 0), named('o2', 3000), named('o3', 4000, 'top')];
    expect(resolveEdl(edl({ overlays })).overlays.map(({ frames }) => frames)).toEqual([90, 150, 150]);
  });

  test('shows the titles of a list one after the other, and lets one stay that was to', () => {
    const titled = (id: string, atMs: number, untilMs?: number) =>
      ({ id, t: 'title_overlay', slots: { title: id }, sourceId: 'v1', atMs, durMs: 3000, untilMs }) as const;
    const shown = (...overlays: ReturnType<typeof titled>[]) =>
      resolveEdl(edl({ overlays })).overlays.map(({ startMs, endMs }) => [startMs, endMs].map(Math.round));
    expect(shown(titled('o1', 0), titled('o2', 1200), titled('o3', 1600))).toEqual([
      [0, 1200],
      [1200, 2200],
      [2200, 5200],
    ]);
    expect(shown(titled('o1', 0, 6000), titled('o2', 1000), titled('o3', 1000))).toEqual([
      [0, 6000],
      [1000, 4000],
      [1000, 4000],
    ]);
  });

  test('lets a graphic stay until its moment, whatever is cut within, and keeps no name waiting for it', () => {
    const at = { sourceId: 'v1', durMs: 1500, atMs: 0 };
    const overlays = [
      { ...at, id: 'o1', t: 'title_overlay', slots: { title: '0100 555 0142' }, untilMs: 10_000 },
      { ...at, id: 'o2', t: 'lower_third', slots: { name: 'Sara' }, untilMs: 4000 },
      { ...at, id: 'o3', t: 'lower_third', slots: { name: 'Omar' }, untilMs: 2000 },
    ] as const;
    const cuts = [cut(1000, 3000, 'user')];
    expect(resolveEdl(edl({ overlays, cuts })).overlays).toMatchObject([
      { id: 'o1', startFrame: 0, frames: 240 },
      { id: 'o2', startFrame: 0, frames: 60 },
      { id: 'o3', startFrame: 0, frames: 45 },
    ]);
  });

  test.each([
    ['with a page after the footage', false, { mode: 'card', startFrame: 300 }, 390],
    ['for as long as a number takes to note', false, { startFrame: 300 }, 449, 'Call 0100 555 0142'],
    ['over the last seconds, where that was asked for', true, { startFrame: 180, frames: 120 }, 300],
  ])('closes %s', (_, isOver, card, totalFrames, line = 'Bye') => {
    const place = { sourceId: 'v1', atMs: 6000, durMs: 4000, ...(isOver && { mode: 'overlay' as const }) };
    const overlays = [{ id: 'o1', t: 'end_card', slots: { line, pos: 'top' }, ...place }] as const;
    expect(resolveEdl(edl({ overlays }))).toMatchObject({ totalFrames, overlays: [card] });
  });

  test('credits the music on the end card that is there, once', () => {
    const card = (handle: string) =>
      resolveEdl(
        edl({
          overlays: [
            { id: 'o1', t: 'end_card', slots: { line: 'Bye', handle }, sourceId: 'v1', atMs: 0, durMs: 900 },
          ],
        }),
      );
    const handles = ['', '@acme', '@acme · Ada'].map(
      (handle) => creditOnEndCard(card(handle), 'Ada').overlays[0]?.slots.handle,
    );
    expect(handles).toEqual(['Ada', '@acme · Ada', '@acme · Ada']);
  });

  test('of which all was cut has no frames', () => {
    const empty = resolveEdl(edl({ cuts: [cut(0, 10_000)], audio: { music: { credit: 'Ada' } } }));
    expect(empty).toMatchObject({ totalFrames: 0, segments: [], overlays: [] });
  });
});

test('ffmpeg reads the caption files back with the same words and times', () => {
  const folder = mkdtempSync(join(tmpdir(), 'captions-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const cues = [
    { startMs: 0, endMs: 1500.4, text: 'Is 3 < 4 & 5 > 4?' },
    { startMs: 3_723_004.4, endMs: 3_725_000, text: 'نعم، "بالطبع"' },
  ];
  const read = (name: string, text: string) => {
    writeFileSync(join(folder, name), text);
    const args = ['-v', 'error', '-i', join(folder, name), '-f', 'srt', '-'];
    return execFileSync('ffmpeg', args, { encoding: 'utf8' }).trim();
  };
  const expected = toSrt(cues).trim();
  expect(read('captions.vtt', toVtt(cues))).toBe(expected);
  expect(read('captions.srt', toSrt(cues))).toBe(expected);
  expect([toSrt([]), toVtt([])]).toEqual(['', 'WEBVTT\n\n']);
  expect([srtTime(-5, ','), srtTime(360_000_000, '.')]).toEqual(['00:00:00,000', '100:00:00.000']);
});
