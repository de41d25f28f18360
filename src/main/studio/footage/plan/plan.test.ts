// What a plan makes of a recording, with and without a model's help.
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { knownRecording } from '../../../../../test/support/video/known-recording.ts';
import type { Ask, AskRequest } from '../../video/model/ask.ts';
import { playedMs } from '../edits/operation.ts';
import { setAudio } from '../edits/sound.ts';
import { pickMusicForEdl } from '../slots.ts';
import { loadEdl } from '../store/edl-store.ts';
import { newEdl } from '../store/new-edl.ts';
import { type FootageCache, readCache } from '../store/footage-cache.ts';
import { pickGraphics } from '../picks/graphics.ts';
import { pickShorts } from '../picks/shorts.ts';
import type { EditPlan } from '../request/edit-plan.ts';
import { momentIn } from '../request/moments.ts';
import { parseRequest } from '../request/parse-request.ts';
import { applyPlan } from './apply-plan.ts';
import { describeText } from './describe-footage.ts';

/** These recordings have no sound. */
vi.mock('../words/exact/hear-words.ts', () => ({
  hearWords: async (cache: unknown) => cache,
  hearFillers: async ({ words }: FootageCache) => words,
}));

const host = useFakeHost();

const TALK = [
  [2, 16, 'Um, in 2019 we sold bread. Thank you.'],
  [20, 36, 'Revenue grew 30% this quarter, and costs fell.'],
  [40, 57, 'Why did it grow?'],
  [80, 98, 'We had 12 new shops in Giza.'],
] as const;

async function opened() {
  const afterUm = [2.5, 2.8] as const;
  const cache = await knownRecording(path.join(host().app.paths.videos, 'talk.mp4'), TALK, 100, [afterUm]);
  return { cache, edl: newEdl(cache) };
}

/** Answers every question alike, and keeps them. */
function modelSaying(answer: unknown): { ask: Ask; asked: AskRequest[] } {
  const asked: AskRequest[] = [];
  const text = typeof answer === 'string' ? answer : `Here: ${JSON.stringify(answer)}`;
  const ask: Ask = async (request) => {
    asked.push(request);
    return { ok: true, text, usage: null, ms: 1 };
  };
  return { ask, asked };
}

async function carryOut(request: string, answer: unknown = 'no idea', given?: EditPlan) {
  const { cache, edl } = await opened();
  const { ask, asked } = modelSaying(answer);
  const plan = given ?? parseRequest(request, [], cache.durationMs).plan;
  return { ...(await applyPlan(edl, cache, plan, request, { ask })), asked };
}

test('cuts, frames and captions in this order, and asks no model for them', async () => {
  const { did, edl, asked } = await carryOut(
    'captions, vertical, cut the silences and the ums, cut "thank you", cut the last 10 seconds',
  );
  expect(did).toEqual([
    'Cut 1:29.9–1:40',
    'Cut "thank you" at 0:12.9',
    expect.stringMatching(/^Cut 4 silences \(\d+s shorter\): 0:00–0:01\.9, /),
    expect.stringMatching(/^Cut 1 filler words \(\d\.\ds shorter\)$/),
    'Made it 9:16 (1080×1920), cropped to fill the frame',
    "Added captions from what's said",
  ]);
  expect(edl).toMatchObject({ captions: { enabled: true, lang: 'en' }, output: { format: '9:16', fps: 30 } });
  expect(asked).toEqual([]);
  const none = await carryOut('cut "good night", put the silences back, split it by chapter, describe');
  expect(none.did).toEqual([
    'There were no cuts to undo',
    `Could not find "good night" in what's said`,
    'Split it into 2 parts by chapter',
  ]);
});

test('a phrase is muted wherever it is said, with a little of the words that it runs into', async () => {
  const { edl, did } = await carryOut('', '', { mute: [{ said: 'we' }] });
  expect(did).toHaveLength(2);
  const { words } = (await opened()).cache;
  const said = words.filter(({ w }) => /^we$/i.test(w));
  const { muted = [] } = edl.audio;
  // A pause comes before the second one.
  const beside = muted.map(({ startMs, endMs }, at) => [
    (said[at]?.s ?? 0) - startMs,
    endMs - (said[at]?.e ?? 0),
  ]);
  expect(beside).toEqual([
    [50, 50],
    [250, 50],
  ]);
});

test.each([
  ['by its words', ''],
  ['by its first and its last words', 'revenue grew'],
  ['by the time of its line', '0:20'],
])('a stretch that is named %s leaves the same pause', async (_, from) => {
  const { cache } = await opened();
  const [fromMs, toMs] = [momentIn(from, 'start', cache) ?? 0, momentIn('costs fell', 'end', cache) ?? 0];
  const plan = from
    ? { cut: [{ fromMs, toMs }] }
    : { words: ['Revenue grew 30% this quarter, and costs fell'] };
  // Four seconds are quiet on both sides of it.
  expect((await carryOut('', '', plan)).edl.cuts).toMatchObject([{ startMs: 17_500, endMs: 38_500 }]);
});

test('a stretch after the end changes nothing, and is not said to be cut', async () => {
  for (const request of ['cut from 2:00 to 2:10', 'keep from 2:00 to 2:10']) {
    const { did, edl } = await carryOut(request);
    expect(did).toEqual(['Nothing changed: the recording ends at 1:40']);
    expect(playedMs(edl)).toBe(100_000);
  }
});

test('a stretch that was cut before is neither cut again nor all that is kept', async () => {
  const { cache } = await opened();
  const { edl } = await carryOut('cut the last 10 seconds');
  for (const request of ['cut the last 10 seconds', 'keep the last 5 seconds']) {
    const again = await applyPlan(edl, cache, parseRequest(request, [], cache.durationMs).plan, request);
    expect(again.did).toEqual([
      expect.stringMatching(
        /^Nothing changed: 1:\d\d\.?\d?–1:40 is cut already, and the edit ends at 1:29\.9 of the recording$/,
      ),
    ]);
    expect(playedMs(again.edl)).toBe(playedMs(edl));
  }
});

test('makes the music that is there louder, and chooses no other', async () => {
  const { cache, edl } = await opened();
  const { plan: louder } = parseRequest('make the music louder');
  expect((await applyPlan(edl, cache, louder, '')).did).toEqual(['There is no music in this edit yet']);
  const { edl: withMusic } = setAudio(edl, { music: '/music/bed.mp3' });
  expect((await applyPlan(withMusic, cache, louder, '')).edl.audio).toMatchObject({
    gainDb: 0,
    music: { path: '/music/bed.mp3', gainDb: -16 },
  });
});

test('shows only numbers that are said, the model’s choice or else its own', async () => {
  const graphic = (line: number, value: number) => ({
    line,
    t: 'stat_callout',
    value,
    label: 'growth',
    suffix: '%',
  });
  const model = await carryOut('captions and stats on screen', {
    graphics: [graphic(2, 30), graphic(4, 99), graphic(9, 30), { line: 3, t: 'caption' }],
  });
  expect(model.edl.overlays).toEqual([
    {
      id: 'o1',
      t: 'stat_callout',
      slots: { value: 30, suffix: '%', label: 'growth', pos: 'auto' },
      sourceId: 'v1',
      atMs: 20_250,
      durMs: 3500,
    },
  ]);
  expect(model.did.at(-1)).toBe('(1 graphics, chosen by reading the transcript)');
  expect(model.asked[0]?.user).toMatch(
    /^TASK graphics\nREQUEST: captions and .*\nTRANSCRIPT:\n1\|0:02\|Um, in 2019/,
  );

  const own = await carryOut('stats on screen', { graphics: [graphic(1, 45)] });
  expect(own.edl.overlays.map(({ slots }) => slots)).toEqual([
    { value: 30, suffix: '%', label: 'this quarter, and costs', pos: 'auto' },
    { value: 12, label: 'new shops in Giza', pos: 'auto' },
  ]);
  expect(own.did.at(-1)).toBe('(2 graphics, chosen by the numbers said)');
});

test('takes a name from the request, else from the model, else asks for it', async () => {
  const named = async (request: string, answer?: unknown) => {
    const { edl, ask, asked } = await carryOut(request, answer);
    return [edl.overlays[0]?.slots ?? ask, asked.length];
  };
  expect(await named('Add a lower third. My name is Sara Adel, editor.')).toEqual([
    { name: 'Sara Adel', title: 'editor', pos: 'auto' },
    0,
  ]);
  expect(await named('lower third with the name "Omar" as head of sales')).toEqual([
    { name: 'Omar', title: 'head of sales', pos: 'auto' },
    0,
  ]);
  expect(await named('put my name on screen', { name: ' Mona  Ali ' })).toEqual([
    { name: 'Mona Ali', pos: 'auto' },
    1,
  ]);
  expect(await named('add a lower third')).toEqual(['What name (and role) should the lower third show?', 1]);
});

test('makes shorts of what the model chose, or of numbers and questions', async () => {
  const shorts = [
    { from: 2, to: 40, title: 'Growth' },
    { from: 3, to: 3 },
    { from: 'x', to: 1 },
    { from: 1, to: 1, why: 'the start' },
  ];
  const model = await carryOut('make 3 shorts 30 seconds each', { shorts });
  expect(model.did.at(-1)).toBe('Picked 3 shorts (the strongest moments)');
  expect(model.extra.map(({ name, note, parent }) => [name, note, parent])).toEqual([
    ['talk short 1', 'Growth', model.edl.id],
    ['talk short 2', undefined, model.edl.id],
    ['talk short 3', 'the start', model.edl.id],
  ]);
  const [first] = model.extra;
  expect(loadEdl(first?.id ?? '')).toEqual(first);
  expect(first).toMatchObject({ captions: { enabled: true }, output: { format: '9:16' } });

  const own = await carryOut('make 2 shorts 40 seconds each', 'sorry, I can not');
  expect(own.did.at(-1)).toBe('Picked 2 shorts (by the numbers and questions said)');
  // The first begins behind the "um" with which the recording opens.
  expect(own.extra.map(({ ranges }) => ranges[0]?.inMs)).toEqual([2600, 79_800]);
});

test('each short has the name, the numbers, the progress and the end card that were asked for', async () => {
  const shorts = [
    { from: 2, to: 2 },
    { from: 4, to: 4 },
  ];
  const request =
    'Make 2 shorts with stats on screen, a progress bar and an end card. Add a lower third, my name is Lina Costa.';
  const { extra, did } = await carryOut(request, { shorts });
  expect(extra.map(({ overlays }) => overlays.map(({ t, atMs }) => `${t} ${atMs}`))).toEqual([
    ['progress_bar 19850', 'stat_callout 20250', 'lower_third 20450', 'end_card 32150'],
    ['progress_bar 79850', 'stat_callout 80250', 'lower_third 80450', 'end_card 94150'],
  ]);
  expect(did).toEqual([
    'Made it 9:16 (1080×1920), cropped to fill the frame',
    'Added a name to each',
    'Added how far through the video to each',
    'Added the closing card after the end of each',
    'Picked 2 shorts (the strongest moments)',
    '(2 graphics, chosen by the numbers said)',
  ]);
});

test.each([
  ['We made 3 million dollars last year.', {}, { value: 3_000_000, label: 'dollars last year' }],
  ['We made 3 million dollars.', { value: 3e6, label: 'million dollars' }, { value: 3e6, label: 'dollars' }],
  [
    'We made 3 million dollars.',
    { value: 3, suffix: 'M', label: 'dollars' },
    { value: 3, suffix: 'M', label: 'dollars' },
  ],
  ['بعنا بـ 3 مليون جنيه.', {}, { value: 3_000_000, label: 'جنيه' }],
  ['In 2019 we sold 45 percent more.', {}, { value: 45, suffix: '%', label: 'more' }],
])('"%s" is called out once: %o', async (text, graphic, slots) => {
  const { ask } = modelSaying({ graphics: [{ line: 1, t: 'stat_callout', ...graphic }] });
  const { picks } = await pickGraphics([{ start: 0, end: 4000, text }], '', { ask });
  expect(picks.map((pick) => pick.slots)).toEqual([slots]);
});

test('a model finds shorts in all of an hour of Arabic talk, though each letter takes it a token', async () => {
  const text = 'أربعون في المئة من عملائنا لم يعودوا في السنة الأولى، فغيرنا التغليف.';
  const segments = Array.from({ length: 600 }, (_, at) => ({
    start: at * 6000,
    end: at * 6000 + 5000,
    text,
  }));
  const shorts = [590, 400, 200, 100, 1].map((from) => ({ from, to: from + 5, title: text, why: text }));
  const { ask, asked } = modelSaying({ shorts });
  const cutOff: Ask = async (request) => {
    const reply = await ask(request);
    return { ...reply, text: reply.text.slice(0, request.maxTokens) };
  };
  const { picks, by } = await pickShorts(segments, 5, 60, '', { ask: cutOff });
  expect([by, picks.length]).toEqual(['model', 5]);
  expect(asked[0]?.user).toContain('\n600|59:54|');
});

test('a telephone number stands by itself on the closing card', async () => {
  for (const button of ['0100 555 0142', '٠١٠٠ ٥٥٥ ٠١٤٢']) {
    const { edl } = await carryOut(`End card "مطبخ هدى، ${button}"`);
    expect(edl.overlays[0]?.slots).toEqual({ line: 'مطبخ هدى', button, pos: 'center' });
  }
});

test('closes with a card, shows the progress, and puts music under it', async () => {
  const file = path.join(host().app.paths.music, 'bed.mp3');
  const { plan } = parseRequest('progress bar, end card "Subscribe", louder', [file]);
  const { edl, did } = await carryOut('', '', plan);
  expect(edl.overlays.map(({ t, atMs, durMs }) => [t, atMs, durMs])).toEqual([
    ['progress_bar', 0, 100_000],
    ['end_card', 96_000, 4000],
  ]);
  expect(edl.audio).toMatchObject({ gainDb: 4, music: { path: file, gainDb: -20, duck: true } });
  expect(did).toContain('Set the sound to +4 dB');

  expect((await carryOut('add music')).did).toEqual([
    expect.stringMatching(/^No music: there is no sound library/),
  ]);
  const pick = {
    ok: true,
    path: file,
    license: 'CC-BY',
    attribution: ' By Ann ',
    title: 'Dawn',
    why: ['calm'],
  } as const;
  onTestFinished(pickMusicForEdl.override(async () => pick));
  expect((await carryOut('add music')).did).toEqual([
    'No music: the chosen music file is not on this computer',
  ]);
});

test('a model describes a recording once', async () => {
  const { cache } = await opened();
  const silent = modelSaying('…');
  expect(await describeText(cache, silent)).toBe(
    [
      'talk.mp4 — 1:40, en, 27 words (25/min), speech 65%, silence 35%, 1 filler words',
      'Chapters:',
      '  0:00 Um, in 2019 we sold bread. Thank you.',
      '  1:20 We had 12 new shops in Giza.',
      'Numbers said:',
      '  0:20 Revenue grew 30% this quarter, and costs fell.',
      '  1:20 We had 12 new shops in Giza.',
    ].join('\n'),
  );
  const model = modelSaying({
    title: ' Sales  2019 ',
    topics: ['bread', 7],
    chapters: ['', 'Two'],
    speakers: 'Ann',
  });
  const again = () => readCache(cache.path) ?? cache;
  expect(await describeText(again(), model)).toMatch(
    /^Sales 2019 — 1:40.*\nTopics: bread\nChapters:\n  0:00 Um, .*\n  1:20 Two\nNumbers/,
  );
  expect(await describeText(again(), model)).toMatch(/^Sales 2019/);
  expect(model.asked.map(({ user }) => user?.split('\n')[0])).toEqual(['CHAPTERS: 1@1 2@4']);
});
