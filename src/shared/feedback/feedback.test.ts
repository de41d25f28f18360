import { describe, expect, it } from 'vitest';
import { DAY_MS, HOUR_MS } from '../basics/time.ts';
import { shareIntentUrl, shareTargets } from '../grow/share-targets.ts';
import { said } from '../language/said.ts';
import { decideAsk, readAskState, runOutcomeOf, type AskEvent, type AskState } from './feedback-ask.ts';
import { feedbackCardPayload, feedbackPayload } from './report.ts';
import { cleanAskState, shouldAsk, type AskRequest, type ReviewAskState } from './review-ask.ts';
import { draftProblem, readDraft, REVIEW_PHOTO_MAX_BYTES, shortName } from './review.ts';
import { isFeedbackRequest } from './spoken-request.ts';

const NOW = 1000 * DAY_MS;
const daysAgo = (days: number) => NOW - days * DAY_MS;

it.each([
  ['send feedback', true],
  ['Hey, I have some feedback.', true],
  ['OK Dorvane, I’ve got feedback', true],
  ['let me leave a bit of feedback about dorvane', true],
  ['عندي ملاحظة', true],
  ['يا دورفين عايز أقول رأي؟', true],
  ['I have feedback on the meeting', false],
  ['عندي ملاحظة على التقرير', false],
])('hears "%s" as a request: %s', (text, is) => expect(isFeedbackRequest(text)).toBe(is));

it('takes a run that was stopped for neither done nor failed', () => {
  const ended = { result: null, error: null };
  expect(runOutcomeOf({ ...ended, phase: 'done', status: said('Stopped') })).toBe('stopped');
  expect(runOutcomeOf({ ...ended, phase: 'error', status: '', error: 'Cancelled.' })).toBe('stopped');
  expect(runOutcomeOf({ ...ended, phase: 'done', status: said('Done') })).toBe('done');
  const refused = { error: 'I left it.', endedAs: 'You said no' };
  expect(runOutcomeOf({ ...ended, phase: 'error', status: '', ...refused })).toBeNull();
  const handoff = { jobId: 'j', wait: { since: 0 } };
  expect(runOutcomeOf({ ...ended, phase: 'error', status: '', handoff })).toBeNull();
});

describe('reports', () => {
  it('need words, unless they name a run', () => {
    expect(feedbackPayload({ kind: 'run-wrong', runId: 'r:1' })).toEqual({
      ok: true,
      payload: { kind: 'run-wrong', text: '', runId: 'r:1' },
    });
    expect(feedbackPayload({ kind: 'bug', text: ' ', runId: 'r:1' })).toEqual({
      ok: false,
      error: 'Say what happened first.',
    });
    expect(feedbackPayload({ kind: 'rant', text: 'Hi' }).ok).toBe(false);
    const sendable = [
      { tag: 'love' },
      { tag: 'idea' },
      { tag: 'problem', trigger: 'run-failed', runId: 'r' },
      { tag: 'problem', trigger: 'periodic', runId: 'r' },
    ];
    expect(sendable.map((card) => feedbackCardPayload(card, {}).ok)).toEqual([true, false, true, false]);
  });

  it('carry only well-formed context', () => {
    const context = {
      appVersion: '1.2',
      os: 'win32 10.0.22631',
      feature: 'mine',
      runOutcome: 'failed',
      failureCodes: ['a.b:c', 'a.b:c', 'A:B', 'a b:c'],
    };
    expect(
      feedbackCardPayload(
        { text: ' Hi ', tag: 'problem', trigger: 'run-failed', runId: 'r', shotId: '../x' },
        context,
      ),
    ).toEqual({
      ok: true,
      payload: {
        kind: 'run-wrong',
        text: 'Hi',
        trigger: 'run-failed',
        appVersion: 'unknown',
        os: 'win32 10.0.22631',
        uiLanguage: 'en',
        tag: 'problem',
        runId: 'r',
        runOutcome: 'failed',
        failureCodes: ['a.b:c'],
      },
    });
  });
});

describe('the feedback ask', () => {
  const regular = { activeDays: ['2026-01-01', '2026-01-02', '2026-01-03'] };
  const failed: AskEvent = { kind: 'run', outcome: 'failed' };
  const tick: AskEvent = { kind: 'tick' };

  it.each<[Partial<AskState>, AskEvent, string]>([
    [{ dictations: 11 }, { kind: 'dictation' }, 'dictation-10'],
    [
      { dictations: 11, usedDictationMilestone: true },
      { kind: 'dictation' },
      'nothing worth asking about yet',
    ],
    [{}, { kind: 'run', outcome: 'done' }, 'first-agent'],
    [{}, { kind: 'run', outcome: 'stopped' }, 'run-stopped'],
    [{ ...regular, lastRunAskAt: daysAgo(2) }, failed, 'asked about a run less than 3 days ago'],
    [{ ...regular, lastPeriodicAt: daysAgo(8) }, tick, 'periodic'],
    [{ ...regular, lastPeriodicAt: daysAgo(7) }, tick, 'the periodic ask is not due'],
    [{ ...regular, lastSentAt: daysAgo(6) }, tick, 'feedback was sent less than a week ago'],
    [{ askedAt: [daysAgo(0.9)] }, failed, 'asked less than a day ago'],
    [{ askedAt: [29, 9, 5].map(daysAgo) }, failed, 'the 30-day cap is reached'],
    [{ askedAt: [30, 9, 5].map(daysAgo) }, failed, 'run-failed'],
    [{ asks: 12 }, failed, 'the lifetime cap is reached'],
  ])('with %j and %j: %s', (state, event, expected) => {
    const decision = decideAsk({ ...readAskState({}), ...state }, event, {
      now: NOW,
      busy: false,
      askedThisSession: false,
    });
    expect(decision.ask ? decision.trigger : decision.reason).toBe(expected);
  });

  it('reads a damaged state as a sound one', () => {
    expect(
      readAskState({
        dictations: -2,
        activeDays: ['x', 4],
        askedAt: ['1'],
        neverAsk: 'yes',
        lastSentAt: '1',
      }),
    ).toEqual(readAskState({}));
  });
});

describe('reviews', () => {
  const quiet: AskRequest = { kind: 'dictations' };

  it.each<[Partial<ReviewAskState>, AskRequest, boolean]>([
    [{}, quiet, true],
    [{ lastActivityAt: NOW - 59_000 }, quiet, false],
    [{ dictations: 24 }, quiet, false],
    [{ firstSeenAt: NOW - 71 * HOUR_MS }, quiet, false],
    [{ shownAt: [daysAgo(13)] }, quiet, false],
    [{ shownAt: [daysAgo(14)] }, quiet, true],
    [{ shownAt: [1, 2, 3] }, quiet, false],
    [{ submittedAt: 0 }, quiet, false],
    [{ dictations: 10 }, { kind: 'moment', ids: ['streak:3', 'level:5'] }, true],
    [{}, { kind: 'moment', ids: ['streak:3'] }, false],
  ])('are asked for with %j at %j: %s', (stored, request, asks) => {
    expect(
      shouldAsk(
        cleanAskState({ dictations: 25, firstSeenAt: daysAgo(3), ...stored }, NOW),
        request,
        NOW,
        false,
      ),
    ).toBe(asks);
  });

  it.each([
    [{ stars: 4.5 }, 'Pick one to five stars.'],
    [{ text: ' 123456789 ' }, 'Write a sentence or two.'],
    [{ name: ' ' }, 'Add the name to show.'],
    [{ photo: 'upload', photoType: 'image/gif' }, 'Use a JPEG, PNG or WebP photo.'],
    [
      { photo: 'upload', photoType: 'image/png', photoBytes: new Uint8Array(REVIEW_PHOTO_MAX_BYTES + 1) },
      'That photo is too large.',
    ],
    [{ photo: 'upload', photoType: 'image/png', photoBytes: new Uint8Array(REVIEW_PHOTO_MAX_BYTES) }, null],
  ])('are checked (%#)', (form, problem) => {
    expect(draftProblem(readDraft({ stars: 5, text: '1234567890', name: 'Mona', ...form }))).toBe(problem);
  });

  it('shorten a name to its first word and an initial', () => {
    expect(['', 'Mona', ' Mona  Ali Hassan ', 'Li 𠮷田'].map(shortName)).toEqual([
      '',
      'Mona',
      'Mona H.',
      'Li 𠮷.',
    ]);
  });
});

it('hands a shared text to every network intact', () => {
  for (const { template } of shareTargets) {
    const values = [
      ...new URL(shareIntentUrl(template, 'https://a.example/?b&c', '5 days & #1 $&')).searchParams.values(),
    ].join(' ');
    expect(values).toContain('https://a.example/?b&c');
    expect(values.includes('5 days & #1 $&')).toBe(template.includes('{t}'));
  }
});
