// What features add to the main window around its pages.
import type { FrameViews } from '../shell/views.ts';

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
