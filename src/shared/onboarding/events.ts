// The three telemetry events of onboarding: how the page builds them, and how the main process checks them.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isOneOf,
  isRecord,
  oneOf,
} from '../basics/records.ts';
import { MAX_ENABLED_LANGUAGES } from '../language/languages.ts';
import type { UiLanguage } from '../settings/settings.ts';
import {
  completedSlides,
  ONBOARDING_SLIDES,
  skippedSlides,
  type OnboardingRun,
  type OnboardingState,
  type SlideId,
  type SlideOutcome,
} from './slides.ts';

type SlideEventOutcome = SlideOutcome | 'shown';

export type OnboardingEvent =
  | { type: 'onboarding.started'; payload: { run: OnboardingRun } }
  | {
      type: 'onboarding.slide';
      payload: { slide: SlideId; index: number; outcome: SlideEventOutcome; ms: number; run: OnboardingRun };
    }
  | {
      type: 'onboarding.finished';
      payload: {
        completed: SlideId[];
        skipped: SlideId[];
        ms: number;
        run: OnboardingRun;
        uiLanguage: UiLanguage;
        languages: string[];
      };
    };

function wholeMs(value: unknown): number {
  return Math.max(0, Math.round(asNumber(value)));
}

function slidesIn(value: unknown): SlideId[] {
  return asList(value).filter((slide) => isOneOf(slide, ONBOARDING_SLIDES));
}

export function startedEvent(state: OnboardingState): OnboardingEvent {
  return { type: 'onboarding.started', payload: { run: state.run } };
}

export function slideEvent(
  state: OnboardingState,
  slide: SlideId,
  outcome: SlideEventOutcome,
  now: number,
): OnboardingEvent {
  const ms = wholeMs(now - state.slideStartedAt);
  return {
    type: 'onboarding.slide',
    payload: { slide, index: ONBOARDING_SLIDES.indexOf(slide), outcome, ms, run: state.run },
  };
}

export function finishedEvent(
  state: OnboardingState,
  now: number,
  choice: { uiLanguage: UiLanguage; languages: readonly string[] },
): OnboardingEvent {
  return {
    type: 'onboarding.finished',
    payload: {
      completed: completedSlides(state),
      skipped: skippedSlides(state),
      ms: wholeMs(now - state.startedAt),
      run: state.run,
      uiLanguage: choice.uiLanguage,
      languages: choice.languages.slice(0, MAX_ENABLED_LANGUAGES),
    },
  };
}

/** Rebuilds an event from the fields that can be vouched for, so that no free text of a page is ever uploaded. */
export function cleanOnboardingEvent(event: unknown): OnboardingEvent | null {
  const { type, payload } = asRecord(event);
  if (!isRecord(payload)) return null;
  const run = payload.run === 'rerun' ? 'rerun' : 'first';
  const ms = wholeMs(payload.ms);
  switch (type) {
    case 'onboarding.started':
      return { type, payload: { run } };
    case 'onboarding.slide': {
      const { slide } = payload;
      if (!isOneOf(slide, ONBOARDING_SLIDES)) return null;
      const outcome = oneOf(payload.outcome, ['completed', 'skipped'], 'shown');
      return { type, payload: { slide, index: ONBOARDING_SLIDES.indexOf(slide), outcome, ms, run } };
    }
    case 'onboarding.finished': {
      const uiLanguage = asString(payload.uiLanguage).startsWith('ar') ? 'ar' : 'en';
      const languages = asStrings(payload.languages)
        .filter((code) => /^[a-z]{2}$/.test(code))
        .slice(0, MAX_ENABLED_LANGUAGES);
      return {
        type,
        payload: {
          completed: slidesIn(payload.completed),
          skipped: slidesIn(payload.skipped),
          ms,
          run,
          uiLanguage,
          languages,
        },
      };
    }
    default:
      return null;
  }
}
