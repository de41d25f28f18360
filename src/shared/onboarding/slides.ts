// The slides that walk a new user through Dorvane, and moving between them. A state is never changed in place.
import { clamp } from '../basics/numbers.ts';

export const ONBOARDING_SLIDES = [
  'language',
  'signin',
  'privacy',
  'mode',
  'shortcuts',
  'dictation',
  'job',
  'permissions',
  'defaults',
  'chrome',
  'memory',
  'hotkeys',
  'say-it',
  'background',
  'dataset-consent',
  'done',
] as const;

export type SlideId = (typeof ONBOARDING_SLIDES)[number];

/**
 * What the user gives up by skipping a slide. The last one cannot be skipped. Names in braces stand for what is set.
 * After a restart and on a rerun it may have been done before, so it tells only of what does not come here and now.
 */
export const SKIP_COST: Readonly<Record<Exclude<SlideId, 'done'>, string>> = {
  language:
    'Your languages stay as they are: {languages}. You can change them in Settings → Voice & languages.',
  signin: "Dorvane can't record or act until you sign in. You'll be asked again at the end.",
  privacy: 'Settings → Privacy lists whenever you want what stays here and what is sent.',
  mode: 'Your words stay on {mode}. You can change it in Settings → Text.',
  shortcuts: 'Your keys are all in Settings → Keyboard shortcuts whenever you want them.',
  dictation: "You won't see a dictation land here before you rely on one.",
  job: "You won't see the agent finish a job and prove it here.",
  // Which services can be connected differs from one installation to the next.
  permissions:
    'What is not connected here, the agent uses in your browser, while that is connected. You can connect more later, on the Integrations page.',
  defaults:
    'Your apps stay as they are, and “my email” means {mail}. You can choose others in Settings → Agent.',
  chrome:
    "Your browser stays unconnected, so the agent can't work in your own tabs, and most spoken tasks wait for it. You can connect it later on the Integrations page.",
  memory: 'The agent gets to know you as you go.',
  hotkeys: "Your keys stay as they are, and you won't try the wake word here.",
  'say-it':
    "You won't check here that Dorvane hears and writes its own name. Teach it any word later on the Dictionary page.",
  background:
    'Dorvane downloads by itself what your settings need, once there is a connection and room for it.',
  'dataset-consent':
    "You won't help improve dictation for everyone. You can turn this on later in Settings → Privacy.",
};

export type OnboardingRun = 'first' | 'rerun';
export type SlideOutcome = 'completed' | 'skipped';

export interface OnboardingState {
  run: OnboardingRun;
  index: number;
  /** A slide that was never left has none. */
  outcomes: Partial<Record<SlideId, SlideOutcome>>;
  startedAt: number;
  slideStartedAt: number;
  finished: boolean;
}

function slideAt(index: number): SlideId {
  return ONBOARDING_SLIDES[clamp(Math.floor(index), 0, ONBOARDING_SLIDES.length - 1)] ?? 'language';
}

export function currentSlide(state: OnboardingState): SlideId {
  return slideAt(state.index);
}

/** A first onboarding resumes at the slide where a restart interrupted it; a rerun starts from the top. */
export function startOnboarding(run: OnboardingRun, now: number, savedSlide?: string): OnboardingState {
  const saved = run === 'first' ? ONBOARDING_SLIDES.findIndex((slide) => slide === savedSlide) : 0;
  return {
    run,
    index: Math.max(0, saved),
    outcomes: {},
    startedAt: now,
    slideStartedAt: now,
    finished: false,
  };
}

function leaveSlide(
  state: OnboardingState,
  slide: SlideId,
  outcome: SlideOutcome,
  now: number,
): OnboardingState {
  // A late or repeated action names a slide that is no longer showing.
  if (state.finished || slide !== currentSlide(state)) return state;
  const finished = slide === 'done';
  return {
    ...state,
    outcomes: { ...state.outcomes, [slide]: outcome },
    index: finished ? state.index : state.index + 1,
    slideStartedAt: now,
    finished,
  };
}

export function completeSlide(state: OnboardingState, slide: SlideId, now: number): OnboardingState {
  return leaveSlide(state, slide, 'completed', now);
}

export function skipSlide(state: OnboardingState, slide: SlideId, now: number): OnboardingState {
  return slide === 'done' ? state : leaveSlide(state, slide, 'skipped', now);
}

/** `done` says whether the slide's action was carried out. */
export function nextSlide(
  state: OnboardingState,
  slide: SlideId,
  done: boolean,
  now: number,
): OnboardingState {
  return done || slide === 'done' ? completeSlide(state, slide, now) : skipSlide(state, slide, now);
}

export function backSlide(state: OnboardingState, now: number): OnboardingState {
  if (state.finished || state.index <= 0) return state;
  return { ...state, index: state.index - 1, slideStartedAt: now };
}

export function completedSlides(state: OnboardingState): SlideId[] {
  return ONBOARDING_SLIDES.filter((slide) => state.outcomes[slide] === 'completed');
}

export function skippedSlides(state: OnboardingState): SlideId[] {
  return ONBOARDING_SLIDES.filter((slide) => state.outcomes[slide] === 'skipped');
}
