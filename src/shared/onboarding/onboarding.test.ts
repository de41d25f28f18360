import { afterEach, expect, test } from 'vitest';
import { withSpokenLanguages } from './choices.ts';
import { demoStartRefusal, isDemoTask } from './demo-jobs.ts';
import { cleanOnboardingEvent, finishedEvent } from './events.ts';
import { backSlide, completeSlide, currentSlide, nextSlide, skipSlide, startOnboarding } from './slides.ts';
import {
  clearTourSteps,
  practiceProgress,
  registerTourStep,
  registerTourSteps,
  tourSteps,
  type TourStep,
} from './tour.ts';

afterEach(clearTourSteps);

test('a first onboarding resumes, ignores late actions, and ends on its last slide', () => {
  expect(startOnboarding('rerun', 0, 'background').index).toBe(0);
  let state = skipSlide(startOnboarding('first', 100, 'background'), 'background', 200);
  expect(completeSlide(state, 'background', 250)).toBe(state);
  expect(backSlide(state, 300)).toMatchObject({ index: 13, outcomes: { background: 'skipped' } });
  state = nextSlide(state, 'dataset-consent', true, 400);
  expect(skipSlide(state, 'done', 450)).toBe(state);
  state = nextSlide(state, 'done', false, 500);
  expect([state.finished, currentSlide(backSlide(state, 600))]).toEqual([true, 'done']);
  expect(finishedEvent(state, 500, { uiLanguage: 'en', languages: ['en'] }).payload).toMatchObject({
    completed: ['dataset-consent', 'done'],
    skipped: ['background'],
    ms: 400,
  });
});

test("nothing of a page's own wording survives the cleaning of an event", () => {
  const clean = (type: string, payload: unknown) =>
    cleanOnboardingEvent({ type: `onboarding.${type}`, payload })?.payload;
  expect(clean('slide', { slide: 'mode', index: 9, outcome: 'finished', ms: 12.6, note: 'private' })).toEqual(
    { slide: 'mode', index: 3, outcome: 'shown', ms: 13, run: 'first' },
  );
  expect(
    clean('finished', {
      completed: ['mode', 'private'],
      skipped: 'all',
      ms: -5,
      run: 'rerun',
      uiLanguage: 'ar-EG',
      languages: ['EN', 'eng', 'en', 'ar', 'fr', 'de'],
    }),
  ).toEqual({
    completed: ['mode'],
    skipped: [],
    ms: 0,
    run: 'rerun',
    uiLanguage: 'ar',
    languages: ['en', 'ar', 'fr'],
  });
  expect([clean('slide', { slide: 'private' }), clean('started', 'private'), clean('other', {})]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

test('spoken languages become the language block', () => {
  expect(withSpokenLanguages({ target: 'fr' }, ['ar', 'ar', 'en'])).toEqual({
    target: 'fr',
    languages: ['ar', 'en'],
    mode: 'auto',
    primary: 'ar',
    secondary: 'en',
    autoDetectCodeSwitch: true,
  });
  expect(withSpokenLanguages({}, [])).toMatchObject({ languages: ['en'], mode: 'pinned', secondary: 'en' });
});

test('a demo runs once, and is known however it is punctuated', () => {
  const context = { started: new Set(['note']), busy: true };
  expect(['other', 'note', 'list'].map((id) => demoStartRefusal(id, context))).toEqual([
    'unknown',
    'already-ran',
    'busy',
  ]);
  expect(
    isDemoTask(
      'Please: write a short text file called Dorvane-Hello.txt in my documents folder that says Dorvane works!',
    ),
  ).toBe(true);
  expect(isDemoTask('Write a short text file')).toBe(false);
});

const step = (id: string, fields: Partial<TourStep> = {}): TourStep => ({
  id,
  order: 1,
  title: 'Title',
  body: 'Body',
  ...fields,
});

test('tour steps are checked, filtered and ordered', () => {
  const broken = () => {
    throw new Error('broken');
  };
  registerTourSteps([
    step('ux.b'),
    step('ux.a'),
    step('ux.a'),
    step('ux.z', { order: 0 }),
    step('ux.hidden', { when: broken }),
  ]);
  expect(
    tourSteps({
      os: '',
      pinned: [],
      signedIn: false,
      hasKeys: true,
      dictatesAnywhere: true,
      isHosted: true,
      values: {},
    }).map(({ id }) => id),
  ).toEqual(['ux.z', 'ux.a', 'ux.b']);
  expect(() => registerTourStep(step('ux.a'))).toThrow('registered twice');
  expect(() => registerTourStep(step('plain'))).toThrow('must look like');
  expect(() => registerTourStep(step('ux.c', { body: ' ' }))).toThrow('needs a title and a body');
});

test('practice counts its own signal', () => {
  const twice = step('ux.a', { practice: { signal: 'pressed', times: 2 } });
  expect([practiceProgress(twice, 1, 'other'), practiceProgress(twice, 1, 'pressed')]).toEqual([
    { seen: 1, done: false },
    { seen: 2, done: true },
  ]);
});
