import { describe, expect, it } from 'vitest';
import { chunksFor, classifyLink, isWholeFile, mediaCandidates } from './links.ts';
import { renderClip } from './render.ts';

it.each([
  ['tiktok.com/@a/video/1', 'tiktok'],
  ['<https://m.tiktok.com/v/1>', 'tiktok'],
  ['https://fb.watch/abc', 'facebook'],
  ['https://mobile.twitter.com/a/status/1', 'x'],
  ['https://nottiktok.com/a', 'web'],
  ['files.test/a/clip.MP4?x=1', 'direct'],
  ['ftp://files.test/a.mp4', undefined],
  ['plain words', undefined],
  ['', undefined],
])('takes %j for %s', (link, site) => expect(classifyLink(link)?.site).toBe(site));

it.each([
  ['https://a.test/clip.mp4', '', true],
  ['https://a.test/list.m3u8', 'json', false],
  ['https://a.test/play?file=list.m3u8?x', 'json', false],
  ['https://a.test/clip.mp4?bytestart=0', '', false],
  ['https://x.com/i/videos/1', 'json', false],
  ['https://v16-web.tiktokcdn-eu.com/abc', '', true],
  ['https://a.test/abc', 'json', true],
  ['https://a.test/abc', 'og', false],
  ['https://a.test/abc.html', 'json', false],
  ['blob:https://a.test/1', 'src', false],
])('%s found by %j is a whole file: %s', (address, via, whole) =>
  expect(isWholeFile(address, via)).toBe(whole),
);

it('tries the files of a page in the best order, and none without sound', () => {
  const probe = {
    candidates: [
      { url: 'https://a.test/r.mp4', via: 'resource' },
      { url: 'https://a.test/silent.mp4', via: 'json', kind: 'video' },
      { url: ' https://a.test/j.mp4', via: 'json', kind: 'muxed' },
      { url: 'https://a.test/sound.m4a', via: 'resource' },
      { url: 4 },
    ],
    src: 'https://a.test/s.mp4',
    currentSrc: 'https://a.test/s.mp4',
    ogVideo: 'https://a.test/page',
  };
  expect(mediaCandidates(probe).map(({ url, kind }) => [url.slice(15), kind])).toEqual([
    ['sound.m4a', 'audio'],
    ['j.mp4', 'muxed'],
    ['s.mp4', 'muxed'],
    ['r.mp4', 'muxed'],
  ]);
  expect(mediaCandidates(null)).toEqual([]);
});

it('takes only the chunks of a range', () => {
  const chunks = (fromMs: number, toMs?: number) => chunksFor(300, 120, { fromMs, toMs });
  expect([chunks(0), chunks(30_000, 120_000), chunks(130_000), chunks(900_000)]).toEqual([
    [0, 1, 2],
    [0],
    [1, 2],
    [2],
  ]);
});

describe('rendering', () => {
  const facts = {
    url: 'https://x.com/a/status/1',
    site: 'x',
    title: '',
    caption: ' My\nlunch ',
    durationMs: 65_000,
    source: 'listen',
    language: 'en',
  } as const;
  const segments = Array.from({ length: 300 }, (_, at) => ({
    start: at * 12_000,
    dur: 1000,
    text: 'w'.repeat(90),
  }));

  it('says how it was heard, and cuts at a line', () => {
    const text = renderClip(facts, segments, { fromMs: 0 });
    expect(text.split('\n').slice(0, 5)).toEqual([
      '"X" on X (1:05) — https://x.com/a/status/1',
      'Dorvane listened to the clip at 2x in a muted tab and transcribed it with its own speech-to-text, en. It may mishear names.',
      `The post's own caption: "My lunch"`,
      '',
      `[0:00] ${'w'.repeat(90)}`,
    ]);
    expect(text.length).toBeLessThan(16_000);
    const [last, cut] = text.split('\n').slice(-2);
    expect(cut).toBe(
      `…(cut here — call clip.transcribe again with "from": "${/\[(.*)\]/.exec(last ?? '')?.[1]}" or "find": "words" for the rest)`,
    );
  });

  it('shows a range, or says that nothing is there', () => {
    const body = (fromMs: number, toMs?: number) =>
      renderClip(facts, segments, { fromMs, toMs }).split('\n').slice(4);
    expect(body(12_000, 20_000)).toEqual(['From 0:12–0:20:', '', `[0:12] ${'w'.repeat(90)}`]);
    expect(body(9_000_000)).toEqual(['Nothing is said between 2:30:00–the end.']);
    expect(renderClip(facts, [], { fromMs: 0 })).toMatch(/\n\nNothing was said in it\.$/);
  });
});
