// One showing of the welcome: which step is current, what became of the others, and what is saved and reported.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { SECOND_MS, sleep } from '../../../shared/basics/time.ts';
import { resolveChoice } from '../../../shared/language/languages.ts';
import {
  finishedEvent,
  slideEvent,
  startedEvent,
  type OnboardingEvent,
} from '../../../shared/onboarding/events.ts';
import {
  backSlide,
  completeSlide,
  currentSlide,
  nextSlide,
  ONBOARDING_SLIDES,
  skipSlide,
  startOnboarding,
  type OnboardingRun,
  type OnboardingState,
  type SlideId,
} from '../../../shared/onboarding/slides.ts';
import { uiLanguageOf, type Settings, type SettingsPatch } from '../../../shared/settings/settings.ts';

const SAVE_TRIES = 3;
/** A press this soon after a step has gone on by itself was meant for that one, and must not pass over the next unseen. */
const LATE_PRESS_MS = 700;
/** These need an agent that is on. */
const AGENT_STEPS: readonly SlideId[] = ['memory', 'hotkeys'];
/** These show a choice that holds already, so going on accepts it. */
const HELD_CHOICES: readonly SlideId[] = ['mode', 'defaults', 'dataset-consent'];
/** These are about keys. */
const KEY_STEPS: readonly SlideId[] = ['shortcuts', 'hotkeys', 'say-it'];

type UpdateSettings = (patch: SettingsPatch) => Promise<unknown>;

export interface JourneyHost {
  settings: Settings;
  /** There is no service behind this copy that could learn from anybody's recordings. */
  isLocal: boolean;
  /** There is a service that can be connected. */
  hasServices: boolean;
  /** Keys reach the program. */
  hasKeys: boolean;
  /** The agent starts a task that is said to it: a browser is connected, or was and comes back. */
  takesSpoken: boolean;
  updateSettings: UpdateSettings;
  report: (event: OnboardingEvent) => Promise<unknown>;
  onFinished: () => void;
}

export interface JourneyView extends OnboardingState {
  /** The steps whose work is done, whose choice is made, or that only had to be seen. */
  ready: readonly SlideId[];
  /** While the welcome letter shows: the first language the user chose. */
  letter: string | null;
  /** The current step is done, and goes on by itself in a moment. */
  goesOn: boolean;
}

export async function saveOnboardingDone(updateSettings: UpdateSettings, finishedAt: number): Promise<void> {
  for (let attempt = 1; attempt <= SAVE_TRIES; attempt++) {
    try {
      await updateSettings({ onboarding: { done: true, at: new Date(finishedAt).toISOString() } });
      return;
    } catch (error) {
      console.warn(`[onboarding] could not save that the welcome is done (try ${attempt}):`, error);
      await sleep(attempt * SECOND_MS);
    }
  }
}

export function isReady(view: JourneyView, slide: SlideId): boolean {
  return view.ready.includes(slide) || view.outcomes[slide] === 'completed';
}

/** Whether the welcome has this step here. Nothing that is answered or skipped on the way changes how many there are. */
export function isCounted(slide: SlideId, host: JourneyHost): boolean {
  if (!host.hasServices && slide === 'permissions') return false;
  if (!host.hasKeys && KEY_STEPS.includes(slide)) return false;
  return slide !== 'dataset-consent' || !host.isLocal;
}

/** Whether there is something to do on this step. */
function isOffered(slide: SlideId, { outcomes: { chrome } }: OnboardingState, host: JourneyHost): boolean {
  // The user who turns the agent off by skipping its helper does not wait for that to be stored.
  const isOff = chrome
    ? chrome === 'skipped' && !host.takesSpoken
    : host.settings.agentOffWithoutHelper === true;
  return isCounted(slide, host) && !(isOff && AGENT_STEPS.includes(slide));
}

/** Every action names its step, because a step's timer may fire after the user has moved on. */
export class Journey {
  readonly #changes = new Emitter<[]>();
  #host: JourneyHost;
  #view: JourneyView;
  #furthest: number;
  #begun = false;
  #letterShown = false;
  #wentOnAt = -Infinity;
  /** The last step was left for one that had been skipped. */
  #isVisiting = false;

  constructor(run: OnboardingRun, host: JourneyHost) {
    this.#host = host;
    const state = startOnboarding(run, Date.now(), host.settings.onboarding.slide);
    this.#view = { ...this.#onOffered(state, 1), ready: ['privacy'], letter: null, goesOn: false };
    this.#furthest = this.#view.index;
  }

  readonly subscribe = this.#changes.on;
  readonly view = (): JourneyView => this.#view;

  /** Takes the newest settings and callbacks. The first call announces the first step. */
  attach(host: JourneyHost): void {
    this.#host = host;
    if (this.#begun) return;
    this.#begun = true;
    if (this.#view.index === 0) this.#report(startedEvent(this.#view));
    this.#arrive();
  }

  /** With `goesOn`, `done` follows by itself. */
  markReady(slide: SlideId, goesOn = false): void {
    if (!this.#view.ready.includes(slide)) this.#change({ ready: [...this.#view.ready, slide] });
    if (goesOn && !this.#isLookedAtAgain()) this.#change({ goesOn });
  }

  /** Someone who came back to look at a step again is not hurried on, unless they came to do what they had left. */
  #isLookedAtAgain(): boolean {
    return this.#view.index < this.#furthest && !this.#isVisiting;
  }

  /** The step's work is done. */
  done(slide: SlideId): void {
    this.markReady(slide);
    if (this.#isLookedAtAgain()) return;
    this.complete(slide);
    this.#wentOnAt = Date.now();
  }

  complete(slide: SlideId): void {
    this.#leave(slide, completeSlide(this.#view, slide, Date.now()));
  }

  skip(slide: SlideId): void {
    if (this.#isLatePress()) return;
    // What was done just now is nothing to do without.
    if (isReady(this.#view, slide) && !this.#isLookedAtAgain()) return this.complete(slide);
    this.#leave(slide, skipSlide(this.#view, slide, Date.now()));
  }

  next(slide: SlideId): void {
    if (this.#isLatePress()) return;
    if (this.#view.finished) return this.#host.onFinished();
    const isDone = isReady(this.#view, slide) || HELD_CHOICES.includes(slide);
    this.#leave(slide, nextSlide(this.#view, slide, isDone, Date.now()));
  }

  visit(slide: SlideId): void {
    this.#isVisiting = true;
    this.#change({ index: ONBOARDING_SLIDES.indexOf(slide), slideStartedAt: Date.now() });
    this.#arrive();
  }

  back(): void {
    this.#isVisiting = false;
    const state = backSlide(this.#view, Date.now());
    if (state === this.#view) return;
    this.#change(this.#onOffered(state, -1));
    this.#arrive();
  }

  /** A new user is greeted once; after that, confirming the languages only completes their step. */
  languagesConfirmed(first: string): void {
    if (this.#view.letter !== null || currentSlide(this.#view) !== 'language') return;
    if (this.#view.run === 'first' && !this.#letterShown) {
      this.#letterShown = true;
      this.#change({ letter: first });
    } else {
      this.complete('language');
    }
  }

  closeLetter(): void {
    this.#change({ letter: null });
    this.complete('language');
  }

  #isLatePress(): boolean {
    return Date.now() - this.#wentOnAt < LATE_PRESS_MS;
  }

  #leave(slide: SlideId, state: OnboardingState): void {
    const before = this.#view;
    const outcome = state.outcomes[slide];
    if (state === before || !outcome) return;
    const isBack = this.#isVisiting && !state.finished;
    this.#isVisiting = false;
    this.#wentOnAt = -Infinity;
    this.#change(isBack ? { ...state, index: ONBOARDING_SLIDES.indexOf('done') } : this.#onOffered(state, 1));
    this.#furthest = Math.max(this.#furthest, this.#view.index);
    this.#report(slideEvent(before, slide, outcome, state.slideStartedAt));
    // Skipping turns nothing off that works.
    if (slide === 'chrome' && outcome === 'skipped' && !this.#host.takesSpoken)
      this.#save({ agentOffWithoutHelper: true });
    if (state.finished) this.#finish(state.slideStartedAt);
    else this.#arrive();
  }

  #arrive(): void {
    if (this.#view.goesOn) this.#change({ goesOn: false });
    const slide = currentSlide(this.#view);
    this.#report(slideEvent(this.#view, slide, 'shown', this.#view.slideStartedAt));
    if (this.#view.run === 'first') this.#save({ onboarding: { done: false, slide } });
  }

  #finish(now: number): void {
    const { settings, updateSettings, onFinished } = this.#host;
    const { languages } = resolveChoice(settings.language);
    this.#report(finishedEvent(this.#view, now, { uiLanguage: uiLanguageOf(settings), languages }));
    if (this.#view.run === 'first') void saveOnboardingDone(updateSettings, now);
    onFinished();
  }

  /** Steps that are not offered are passed over and get no outcome. The first and the last always are. */
  #onOffered(state: OnboardingState, direction: 1 | -1): OnboardingState {
    const slide = ONBOARDING_SLIDES[state.index];
    if (!slide || isOffered(slide, state, this.#host)) return state;
    return this.#onOffered({ ...state, index: state.index + direction }, direction);
  }

  #change(change: Partial<JourneyView>): void {
    this.#view = { ...this.#view, ...change };
    this.#changes.emit();
  }

  #report(event: OnboardingEvent): void {
    this.#host.report(event).catch(() => undefined);
  }

  #save(patch: SettingsPatch): void {
    this.#host
      .updateSettings(patch)
      .catch((error: unknown) => console.warn('[onboarding] could not save:', error));
  }
}
