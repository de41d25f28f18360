import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { classifyLogLine } from './log-patterns.ts';
import {
  noteDictationEdited,
  noteError,
  noteFailedSteps,
  noteLogLine,
  noteSettingsChanged,
  resetSignals,
  setSignalAppVersion,
  setSignalSink,
} from './signals.ts';

let sent: unknown[];

beforeEach(() => {
  sent = [];
  setSignalSink((_type, payload) => sent.push(payload));
});

afterEach(() => {
  resetSignals();
  vi.useRealTimers();
});

it.each([
  ['[store] could not save: ENOSPC: no space', 'disk', 'enospc'],
  ['[transcribe] HTTP 503 on whisper', 'asr', 'http_503'],
  ['[transcribe] whisper-large-v3 rejected the request (400) — trying next model', 'asr', 'rejected_400'],
  ['[events] the backend refused run a for good (413 ) — discarding it', 'events', 'refused_413'],
  ['said: [events] the drain failed', undefined, undefined],
  [`${'x '.repeat(300)}ENOSPC`, undefined, undefined],
])('classifies log line %#', (line, category, code) => {
  expect(classifyLogLine(line)).toEqual(category ? { category, code } : null);
});

it('reports a warning 60 times at most, and never what the sink itself logs', () => {
  setSignalAppVersion('1.2.3');
  setSignalSink((_type, payload) => {
    sent.push(payload);
    noteLogLine('WARN ', '[events] the drain failed');
  });
  noteLogLine('INFO ', '[correction] exceeded 900ms');
  expect(sent).toEqual([]);
  for (let time = 0; time < 61; time++) noteLogLine('WARN ', '[correction] exceeded 900ms');
  expect(sent).toEqual(
    Array.from({ length: 60 }, () => ({ where: 'cleanup', code: 'timeout', appVersion: '1.2.3' })),
  );
});

it('gathers the names of changed settings for ten seconds', () => {
  vi.useFakeTimers();
  noteSettingsChanged(['theme', '1st', 'two words']);
  vi.advanceTimersByTime(3000);
  noteSettingsChanged(['language']);
  vi.advanceTimersByTime(7000);
  expect(sent).toEqual([{ keys: ['language', 'theme'] }]);
});

it('reduces errors, edits and failed steps to codes and counts', () => {
  noteError('update', 'Download Failed!');
  noteDictationEdited('send  it', 'send it');
  noteDictationEdited('send it now', 'mail it', 1.5);
  noteFailedSteps('r', [
    { tool: 'a.b', ok: true },
    ...Array.from({ length: 25 }, () => ({ tool: ' Page.Click!! ', ok: false, ms: 1.6 })),
  ]);
  expect(sent).toHaveLength(22);
  expect(sent.slice(0, 3)).toEqual([
    { where: 'update', code: 'download_failed' },
    { editDistance: 2, wordsBefore: 3, wordsAfter: 2, learned: 1 },
    { runId: 'r', index: 1, tool: 'page.click_', ok: false, ms: 2, code: 'no_code' },
  ]);
});
