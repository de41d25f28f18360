import { describe, expect, it } from 'vitest';
import { languageCode } from './languages.ts';
import { renderTranscript, type VideoFacts } from './render.ts';
import { captionTracks, chooseTrack } from './tracks.ts';
import { isWatchPage, parseVideoId } from './video-link.ts';

const ID = 'dQw4w9WgXcQ';

it.each([
  [ID, ID, false],
  [`https://youtu.be/${ID}?t=43`, ID, false],
  [`youtube.com/shorts/${ID}`, ID, false],
  [`https://music.youtube.com/watch?v=${ID}`, ID, false],
  [`https://www.youtube.com/watch?list=a&v=${ID}`, ID, true],
  [`https://www.youtube-nocookie.com/embed/${ID}/x`, ID, false],
  ['https://www.youtube.com/watch?v=dQw4w9WgXc', '', false],
  [`https://youtube.com.evil.test/watch?v=${ID}`, '', false],
  ['', '', false],
])('reads %j', (link, id, isPage) => {
  expect([parseVideoId(link), isWatchPage(link)]).toEqual([id, isPage]);
});

it('knows languages by code and by name', () => {
  const offered = [{ languageCode: 'sw', name: 'Swahili (Kenya)' }];
  const asked = ['Arabic', 'بالعربي', 'pt-BR', 'iw', 'swahili', 'klingon', ''];
  expect(asked.map((text) => languageCode(text, offered))).toEqual(['ar', 'ar', 'pt', 'he', 'sw', '', '']);
});

describe('choosing a track', () => {
  const track = (languageCode: string, name: string, more: object = {}) => ({
    baseUrl: `/${languageCode}`,
    languageCode,
    name: { simpleText: name },
    isTranslatable: true,
    ...more,
  });
  const english = track('en', 'English (auto-generated)', { kind: 'asr' });
  const list = (captionTracks: object[], translations = ['fr', 'French']) => ({
    captions: {
      playerCaptionsTracklistRenderer: {
        captionTracks: [{ baseUrl: 4 }, ...captionTracks],
        translationLanguages: [
          { languageCode: translations[0], languageName: { runs: [{ text: translations[1] }] } },
        ],
        audioTracks: [{ defaultCaptionTrackIndex: 0 }],
      },
    },
  });
  const chosen = (tracks: object[], language?: string) => {
    const choice = chooseTrack(captionTracks(list(tracks)), language);
    return choice && [choice.track.baseUrl, choice.tlang, choice.languageName, choice.note];
  };

  it.each([
    [
      'the manual one of the spoken language',
      [english, track('en-GB', 'English')],
      '',
      ['/en-GB', '', 'English', ''],
    ],
    ['a translation', [english], 'french', ['/en', 'fr', 'French', '']],
    [
      'its own where none can be had',
      [english],
      'de',
      [
        '/en',
        '',
        'English',
        'There are no de captions and YouTube cannot translate this one, so this is English.',
      ],
    ],
    [
      'its own for what is no language',
      [english],
      'klingon',
      [
        '/en',
        '',
        'English',
        `"klingon" is not a language this recognises, so this is the video's own language.`,
      ],
    ],
    ['nothing without tracks', [], 'en', undefined],
  ])('takes %s', (_what, tracks, language, expected) => {
    expect(chosen(tracks, language)).toEqual(expected);
  });
});

describe('rendering', () => {
  const facts: VideoFacts = {
    videoId: ID,
    title: 'Tea',
    author: 'Mona',
    lengthSeconds: 65,
    source: 'captions',
    languageName: 'English',
    auto: false,
    translated: false,
    note: 'Mind the gap.',
  };
  // Each line takes 100 characters with its time and its line break.
  const segments = (count: number) =>
    Array.from({ length: count }, (_, at) => ({ start: at * 12_000, dur: 1000, text: 'w'.repeat(90) }));
  const shown = (count: number, view = {}) => renderTranscript(facts, segments(count), view).split('\n');

  it('says where the words come from', () => {
    expect(shown(1).slice(0, 5)).toEqual([
      `"Tea" by Mona (1:05) — https://www.youtube.com/watch?v=${ID}`,
      "From the video's captions: English, written by a person.",
      'NOTE: Mind the gap.',
      '',
      `[0:00] ${'w'.repeat(90)}`,
    ]);
    expect(shown(0).at(-1)).toBe('The transcript is empty.');
  });

  it('shows a long one in parts, by range, and by search', () => {
    expect(shown(200).slice(4)).toHaveLength(200);
    const first = shown(400);
    expect(first[4]).toMatch(/^[\d,]{6} characters in 3 parts\. This is part 1 of 3\. For the rest, call/);
    expect(first[5]).toMatch(/^ {2}part 1 0:00–29:49 \(below\): w{90} w{49}…$/);
    expect(shown(400, { part: 99 })[4]).toContain('This is part 3 of 3.');
    expect(shown(3, { part: 0.5 })[4]).toMatch(/in 1 part\. This is part 1 of 1\. $/);

    expect(shown(400, { from: 600_000 })[4]).toBe(
      'From 10:00–the end — too long for one answer, so this is 10:00–39:49; ask again with "from": "39:49" for the rest:',
    );
    expect(shown(4, { from: 12_000, to: 24_000 }).slice(4)).toEqual([
      'From 0:12–0:24:',
      '',
      `[0:12] ${'w'.repeat(90)}`,
    ]);
    expect(shown(4, { from: 600_000 }).at(-1)).toBe('Nothing is said between 10:00–the end.');
    expect(shown(4, { find: 'tea' }).at(-1)).toBe(
      'Nothing in the transcript matches "tea". 4 lines were searched.',
    );
  });
});
