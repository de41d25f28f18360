// The welcome keeps a whole set of texts for each interface language, so that each can be written in its own voice.
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { ARABIC } from './arabic.ts';
import { ENGLISH, type OnboardingTexts } from './english.ts';

export const ONBOARDING_TEXTS: Record<UiLanguage, OnboardingTexts> = { en: ENGLISH, ar: ARABIC };
