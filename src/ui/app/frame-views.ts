// What features add to the main window around its pages.
import type { ViewLoader } from '../kit/layout/deferred.tsx';
import type { OnboardingProps, PageProps } from '../shell/page-props.ts';

/** In drawing order. Each is mounted on every page and decides for itself when to show. */
export const FRAME_LAYERS = [
  /** The exception: mounted only on the route "progress". */
  'CelebrationOverlay',
  'DailyGoalPrompt',
  'XpToast',
  'ReviewPrompt',
  /** Draws nothing: it follows the sound-cue preferences for as long as the window lives. */
  'SoundSettingsFollower',
] as const;

interface FrameViews extends Partial<Record<(typeof FRAME_LAYERS)[number], ViewLoader<PageProps>>> {
  /** Takes the whole window on the first run, and on the route "onboarding". */
  OnboardingFlow?: ViewLoader<OnboardingProps>;
}

/** One row for each view that is built. */
export const FRAME_VIEWS: FrameViews = {
  OnboardingFlow: async () => (await import('../general/onboarding/onboarding-flow.tsx')).OnboardingFlow,
  CelebrationOverlay: async () =>
    (await import('../general/grow/celebration/celebration-overlay.tsx')).CelebrationOverlay,
  DailyGoalPrompt: async () => (await import('../general/grow/goal/daily-goal-prompt.tsx')).DailyGoalPrompt,
  XpToast: async () => (await import('../general/grow/xp-toast.tsx')).XpToast,
  ReviewPrompt: async () => (await import('../general/feedback/review/review-prompt.tsx')).ReviewPrompt,
  SoundSettingsFollower: async () =>
    (await import('../kit/sound/sound-settings-follower.tsx')).SoundSettingsFollower,
};
