import { describe, expect, it } from 'vitest';
import { lineAt, participant } from '../../../../../test/support/meetings/wraps.ts';
import type { CaptionEntry } from '../calls/helper-page.ts';
import { type CaptionLine, type CaptionMap, upsertCaptions } from './caption-lines.ts';
import { captionWords, fuseCaptions } from './fuse.ts';

const ZERO = 1_000_000;

describe('filing', () => {
  const entry = (id: number, first: number, text = 'hello', last = first): CaptionEntry => ({
    id,
    speaker: ' Ana  Ruiz ',
    self: false,
    text,
    first: ZERO + first,
    last: ZERO + last,
  });

  it('lays lines on the clock, and counts only what is new', () => {
    const captions: CaptionMap = new Map();
    const entries = [entry(1, -5000), entry(2, -1000, 'still talking', 200), entry(3, 9000)];
    expect(upsertCaptions(captions, entries, ZERO)).toBe(2);
    expect([...captions.values()]).toMatchObject([
      { id: '2', speaker: 'Ana Ruiz', start: 0, end: 900 },
      { id: '3', start: 7500, end: 9700 },
    ]);
    expect(upsertCaptions(captions, [entry(3, 9000), entry(2, -1000, 'still talking now', 300)], ZERO)).toBe(
      1,
    );
    expect([...captions.keys()]).toEqual(['2', '3']);
  });

  it('keeps the newest 6000 lines', () => {
    const captions: CaptionMap = new Map();
    upsertCaptions(
      captions,
      Array.from({ length: 6001 }, (_, id) => entry(id, id)),
      ZERO,
    );
    expect([captions.size, captions.has('0')]).toEqual([6000, false]);
  });
});

describe('fusing', () => {
  const caption = (speaker: string, start: number, end: number, text: string, self = false): CaptionLine => ({
    id: `${speaker}${start}`,
    speaker,
    self,
    text,
    start,
    end,
  });
  const roster = [participant('Ana Ruiz', { personId: 'p1', aliases: ['ana'] })];
  const speakers = (segments: ReturnType<typeof lineAt>[], captions: CaptionLine[]) =>
    fuseCaptions(segments, captions, { roster }).segments.map(({ speaker }) => speaker);

  it('names a line whose words are clearly in one speaker’s captions', () => {
    const said = lineAt(0, 1000, 'we ship the report on friday');
    const ana = caption('ANA', 100, 1200, 'We ship the report on Friday.');
    expect(fuseCaptions([said], [ana], { roster })).toMatchObject({
      segments: [{ speaker: 'Ana Ruiz', personId: 'p1', speakerConfidence: 0.95 }],
      named: 1,
      added: 0,
    });
    const ben = caption('Ben', 100, 1200, 'ship the report on friday');
    expect(speakers([said], [ana, ben])).toEqual(['']);
    expect(
      speakers([lineAt(0, 900, 'yes')], [caption('Ben', 0, 900, 'yes'), caption('ana', 0, 900, 'yes')]),
    ).toEqual(['']);
    expect(speakers([said], [caption('You', 0, 1000, said.text, true)])).toEqual(['']);
  });

  it('hands the name on through the voice, once the voice is agreed on', () => {
    const line = (at: number, text: string, speakerConfidence = 0) =>
      lineAt(at * 10_000, at * 10_000 + 1000, text, { voice: 'v1', speaker: 'Speaker 1', speakerConfidence });
    const captions = [0, 1, 2].map((at) =>
      caption(at === 2 ? 'Ben' : 'Ana', at * 10_000, at * 10_000 + 900, `number ${at}`),
    );
    const lines = [line(0, 'number 0'), line(1, 'number 1'), line(5, 'unheard'), line(6, 'sure', 0.9)];
    expect(speakers(lines, captions.slice(0, 2))).toEqual(['Ana Ruiz', 'Ana Ruiz', 'Ana Ruiz', 'Speaker 1']);
    expect(speakers([...lines, line(2, 'number 2')], captions)).toContain('Speaker 1');
    expect(speakers([lines[0]!, lines[2]!], captions.slice(0, 1))).toEqual(['Ana Ruiz', 'Speaker 1']);
  });

  it('adds a caption that the recording did not hear', () => {
    const { segments, added } = fuseCaptions(
      [lineAt(1000, 2000, 'other words')],
      [caption('Ben', 800, 1000, 'just before'), caption('Ben', 1999, 2500, 'overlaps')],
      { roster },
    );
    expect(added).toBe(1);
    expect(segments[0]).toMatchObject({ id: 'cap-Ben800', end: 1800, speaker: 'Ben', from: 'meet-captions' });
  });

  it('folds the writings of one Arabic word', () => {
    expect(captionWords('إلى المدرسةِ')).toEqual(captionWords('الي المدرسه'));
    expect(captionWords("It's")).not.toEqual(captionWords('its'));
  });
});
