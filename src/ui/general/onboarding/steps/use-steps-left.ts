// The steps that were passed without what they are for. The dots at the top and the last page both go by this.
import { ONBOARDING_SLIDES, type SlideId } from '../../../../shared/onboarding/slides.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import type { JourneyView } from '../journey.ts';
import { useOfflineParts } from './use-offline-parts.ts';

export function useStepsLeft({ outcomes, ready }: JourneyView, settings: Settings): SlideId[] {
  const { isSignedIn, hasBrowser } = useWhatWorks();
  const { lacksModel, lacksVoice } = useOfflineParts(settings);
  /** What these steps bring can also come after them, or go again. */
  const lacks: Partial<Record<SlideId, boolean>> = {
    signin: !isSignedIn,
    chrome: !hasBrowser,
    background: lacksModel || lacksVoice,
  };
  return ONBOARDING_SLIDES.filter(
    (slide) => outcomes[slide] && (lacks[slide] ?? (outcomes[slide] === 'skipped' && !ready.includes(slide))),
  );
}
