import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { emptyAgentView, type AgentRun } from '../../../shared/agent/run.ts';
import type { OnboardingEvent } from '../../../shared/onboarding/events.ts';
import { currentSlide, type OnboardingRun } from '../../../shared/onboarding/slides.ts';
import { defaultSettingsFor } from '../../../shared/settings/defaults.ts';
import type { SettingsPatch } from '../../../shared/settings/settings.ts';
import { Journey, saveOnboardingDone, type JourneyHost } from './journey.ts';
import { letterFor, splitGraphemes, typingDelay } from './language/letters.ts';
import { demoById } from '../../../shared/onboarding/demo-jobs.ts';
import { demoOutcome, followDemo } from './steps/demo-run.ts';
import { hasProductWord, misheardForm } from './steps/product-word.ts';

function begin(run: OnboardingRun, slide?: string, given: Partial<JourneyHost> = {}) {
  const events: OnboardingEvent[] = [];
  const patches: SettingsPatch[] = [];
  const onFinished = vi.fn();
  const host: JourneyHost = {
    settings: { ...defaultSettingsFor(), onboarding: { done: false, slide } },
    isLocal: false,
    hasKeys: true,
    hasServices: false,
    takesSpoken: false,
    updateSettings: async (patch) => patches.push(patch),
    report: async (event) => events.push(event),
    onFinished,
    ...given,
  };
  const journey = new Journey(run, host);
  journey.attach(host);
  journey.attach(host);
  return { journey, events, patches, onFinished, at: () => currentSlide(journey.view()) };
}

describe('a journey', () => {
  it.each([
    ['first', undefined, 'language', ['onboarding.started', 'onboarding.slide']],
    ['first', 'gone', 'language', ['onboarding.started', 'onboarding.slide']],
    ['first', 'job', 'job', ['onboarding.slide']],
    ['first', 'permissions', 'defaults', ['onboarding.slide']],
    ['rerun', 'job', 'language', ['onboarding.started', 'onboarding.slide']],
  ] as const)('a %s run saved at %s opens on %s', (run, saved, opensOn, types) => {
    const { at, events } = begin(run, saved);
    expect([at(), events.map(({ type }) => type)]).toEqual([opensOn, types]);
  });

  it('passes over a step that is not offered, both ways, and reports only what was passed', () => {
    const { journey, at, events, patches, onFinished } = begin('first', 'job');
    journey.next('job');
    expect(at()).toBe('defaults');
    journey.back();
    expect(at()).toBe('job');
    journey.markReady('job');
    while (!journey.view().finished) journey.next(at());

    expect(events.at(-1)?.payload).toMatchObject({
      // Where a choice holds already, going on accepts it.
      completed: ['job', 'defaults', 'dataset-consent', 'done'],
      // Without its helper the agent is off, and so nothing is asked about it.
      skipped: ['chrome', 'say-it', 'background'],
    });
    expect(patches).toContainEqual({ agentOffWithoutHelper: true });
    expect(patches.at(-1)).toMatchObject({ onboarding: { done: true } });
    expect(onFinished).toHaveBeenCalledOnce();
  });

  it('does not take a connected browser for one to do without', () => {
    const { journey, at, patches } = begin('first', 'chrome');
    journey.markReady('chrome');
    journey.skip('chrome');
    expect(at()).toBe('memory');
    expect(patches).not.toContainEqual({ agentOffWithoutHelper: true });
  });

  it('turns off nothing that worked when a browser that is away for now is skipped', () => {
    const { journey, at, patches } = begin('rerun', undefined, { takesSpoken: true });
    while (at() !== 'memory' && !journey.view().finished) journey.skip(at());
    expect([at(), patches]).toEqual(['memory', []]);
  });

  it('leads from the end to a step that was skipped, and back', () => {
    const { journey, at } = begin('first', 'done');
    journey.visit('signin');
    expect(at()).toBe('signin');
    journey.markReady('signin', true);
    expect(journey.view().goesOn).toBe(true);
    journey.done('signin');
    expect(at()).toBe('done');
  });

  it('says nothing of keys where none reach the program', () => {
    const { journey, at } = begin('first', 'privacy', { hasKeys: false });
    const seen = [];
    while (!journey.view().finished) {
      seen.push(at());
      journey.next(at());
    }
    expect(seen).toEqual([
      'privacy',
      'mode',
      'dictation',
      'job',
      'defaults',
      'chrome',
      'background',
      'dataset-consent',
      'done',
    ]);
  });

  it('ignores a late signal, and does not hurry someone who came back', () => {
    const { journey, at } = begin('first', 'dictation');
    journey.markReady('dictation', true);
    expect(journey.view().goesOn).toBe(true);
    journey.skip('dictation');
    journey.complete('dictation');
    expect([at(), journey.view().outcomes]).toEqual(['job', { dictation: 'completed' }]);
    journey.back();
    journey.markReady('dictation', true);
    expect(journey.view().goesOn).toBe(false);
    journey.done('dictation');
    expect(at()).toBe('dictation');
    journey.next('dictation');
    expect(journey.view().outcomes).toEqual({ dictation: 'completed' });
    journey.back();
    journey.skip('dictation');
    expect(journey.view().outcomes).toEqual({ dictation: 'skipped' });
  });

  it('takes a press just after a step went on by itself for that step', () => {
    vi.useFakeTimers({ now: 0 });
    onTestFinished(() => void vi.useRealTimers());
    const { journey, at } = begin('first', 'dictation');
    journey.done('dictation');
    journey.next(at());
    expect(at()).toBe('job');
    vi.advanceTimersByTime(1000);
    journey.skip(at());
    expect(at()).toBe('defaults');
    // Who has left that step by a press is not held back on the next.
    journey.done('defaults');
    journey.complete('chrome');
    journey.skip('memory');
    expect(journey.view().outcomes).toMatchObject({ chrome: 'completed', memory: 'skipped' });
  });

  it('shows the letter once, even when the languages are confirmed twice in a row', () => {
    const { journey, at } = begin('first');
    journey.languagesConfirmed('ar');
    journey.languagesConfirmed('ar');
    expect([at(), journey.view().letter]).toEqual(['language', 'ar']);
    journey.closeLetter();
    journey.back();
    journey.languagesConfirmed('ar');
    expect([at(), journey.view().letter]).toEqual(['signin', null]);
  });

  it('never writes its progress on a rerun', () => {
    const { journey, at, patches } = begin('rerun');
    while (!journey.view().finished) journey.complete(at());
    expect(patches).toEqual([]);
  });
});

it('tries three times to save that the welcome is done', async () => {
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const triedAt: number[] = [];
  void saveOnboardingDone(() => Promise.reject(new Error(`try ${triedAt.push(Date.now())}`)), 0);
  await vi.runAllTimersAsync();
  expect(triedAt).toEqual([0, 1000, 3000]);
});

it('types the letter grapheme by grapheme, in the language the user reads', () => {
  expect(splitGraphemes('Hi. بِ،👩‍💻').map(typingDelay)).toEqual([26, 26, 380, 34, 26, 170, 26]);
  expect([letterFor('ar', 'en'), letterFor('en', 'ar'), letterFor('ja', 'en')]).toEqual(['ar', 'ar', 'en']);
});

it.each([
  ['hello ＤＯＲＶＡＮＥ', true, ''],
  ["Dorvane's here.", true, ''],
  ['Dorvanes', false, 'Dorvanes'],
  [' Door vain?!، ', false, 'Door vain'],
  ['Hello, this is dorvain speaking to you.', false, 'dorvain'],
  ['I would like to open the door vein now', false, 'door vein'],
  ['Good morning to all of you', false, ''],
])('the name in %j', (text, right, misheard) => {
  expect([hasProductWord(text), misheardForm(text)]).toEqual([right, misheard]);
});

it('takes only a new run for the demo, and only a proved finish for a success', () => {
  const run = (id: string, more: Partial<AgentRun> = {}): AgentRun => ({
    ...emptyAgentView(),
    id,
    task: demoById('note')?.task.ar ?? '',
    ...more,
  });
  const watch = { demoId: 'note', known: new Set(['known']) };
  const tracking = followDemo(watch, [run('known'), run('another', { task: 'Play a song' }), run('demo')]);
  expect(followDemo(tracking, [run('other')]).run?.id).toBe('demo');

  const proved = { tool: 'files.write', summary: '', ok: true, ms: 1, proof: 'proved' } as const;
  const working = followDemo(tracking, [run('demo', { steps: [proved] })]);
  expect(demoOutcome(followDemo(working, [run('demo', { phase: 'done' })]).run)).toBe('proved');
  const endings = [
    { phase: 'done' },
    { phase: 'done', steps: [proved] },
    { phase: 'error', steps: [proved] },
    { phase: 'error', error: 'Cancelled.' },
  ] satisfies Partial<AgentRun>[];
  expect(endings.map((ending) => demoOutcome(run('demo', ending)))).toEqual([
    'notProved',
    'proved',
    'failed',
    'stopped',
  ]);
});
