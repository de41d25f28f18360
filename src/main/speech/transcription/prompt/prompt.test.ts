import { expect, it } from 'vitest';
import { ARABIC_PRIMER, asrPromptFor, buildAsrContext, previousPieceTail } from './context.ts';
import { stripPrimerEcho, stripPromptEcho, stripTailEcho } from './echo.ts';
import { asrTerms } from './terms.ts';

it('sends the user’s own terms, and library terms only when the window names them', () => {
  const library = ['acme corp', 'Grafana', 'graf', 'Visual Studio', 'Visual Studio Code'];
  const sources = {
    own: ['Kubernetes', 'Acme Corp', 'kuber-netes'],
    library,
    title: 'Grafana - VisualStudioCode',
  };
  expect(asrTerms({ ...sources, quillet: true, always: ['Dorvane'] })).toEqual([
    'Kubernetes',
    'Quillet',
    'Visual Studio Code',
    'Grafana',
    'Dorvane',
  ]);
  const long = 'x'.repeat(225);
  expect(asrTerms({ ...sources, own: [long, 'far too long to fit', 'ok'] })).toEqual([long, 'Grafana']);
});

it('builds the prompt from the terms and the last words said', () => {
  const runningTranscript = `${'earlier '.repeat(20)}and  now`;
  const tail = `${'earlier '.repeat(11)}and now`;
  expect(asrPromptFor({ keyterms: ['Kubernetes', 'zzz', 'KUBERNETES', 'Grafana'], asrPrompt: 'old' })).toBe(
    'Kubernetes, Grafana.',
  );
  expect(asrPromptFor({ asrPrompt: 'Given.', runningTranscript })).toBe(`Given. ${tail}`);
  expect(buildAsrContext('said so', ['one', 'two'], { totalChars: 13 })).toMatchObject({
    prompt: 'one. said so',
    keyterms: ['one'],
  });

  const primed = asrPromptFor({ asrPrompt: `${'word '.repeat(200)}last` }, true);
  expect([primed.startsWith(`${ARABIC_PRIMER} word`), primed.endsWith('last'), primed.length <= 850]).toEqual(
    [true, true, true],
  );
});

it('offers the previous piece only when asked, and only in the script of the language', () => {
  const tailOf = (language: string, enabled?: boolean) =>
    previousPieceTail('in English', { enabled, language, durationMs: 4000 });
  expect([tailOf('en'), tailOf('en', true), tailOf('ar', true)]).toEqual(['', 'in English', '']);
});

it('cuts the primer where it runs on from one of its sentences into the next, and no everyday speech', () => {
  const echo = ARABIC_PRIMER.replace('طب', 'طَب').replace('هنعمل', 'هنعملوا');
  expect(stripPrimerEcho(`أهلا ${ARABIC_PRIMER} يلا`).text).toBe('أهلا يلا');
  expect(stripPrimerEcho(echo).text).toBe('طَب يا جماعة، إحنا هنعملوا');
  for (const said of [
    'إحنا هنعمل الـ meeting بكرة',
    'طب يا جماعة إحنا هنتقابل الساعة خمسة',
    'هنتقابل بكرة، ماشي؟ تمام، هبعتلكم اللوكيشن',
  ])
    expect(stripPrimerEcho(said)).toEqual({ text: said, removed: '' });
});

it('cuts a tail that is read back in the middle, and keeps one that is the overlap', () => {
  const tail = 'so we agreed to ship it on Friday.';
  expect(stripTailEcho('Then we agreed to ship it on Friday and left', tail).text).toBe('Then and left');
  expect(stripTailEcho('We agreed to ship it on Friday and left', tail).removed).toBe('');
});

it('cuts a sentence that lists the terms in their order, and no names', () => {
  const terms = ['Sara', 'Kubernetes', 'Grafana', 'Postgres'];
  expect(stripPromptEcho('Done. Kubernetes, Graphana, Postgres. Next.', terms)).toEqual({
    text: 'Done. Next.',
    removed: ['Kubernetes, Graphana, Postgres.'],
  });
  for (const said of [
    'I use Kubernetes, and Grafana. Postgres.',
    'The parcel is here. Sara, send it. I will pay tomorrow.',
    'Postgres, Grafana, Kubernetes.',
    'Sara, Grafana.',
    'Sara, Gravity, Post, please.',
  ])
    expect(stripPromptEcho(said, terms).removed).toEqual([]);
});
