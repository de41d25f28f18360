// Nothing calls it yet: how the looks are called, and which colour suits a topic. A test holds the prompt
// "video-styles" to the colours.
import type { PresetId } from '../storyboard.ts';

/** @public Nothing calls it yet */
export const PRESET_LABELS: Readonly<Record<PresetId, { en: string; ar: string }>> = {
  glossy_grid: { en: 'Studio', ar: 'استوديو' },
  midnight: { en: 'Midnight', ar: 'منتصف الليل' },
  clean_product: { en: 'Clean', ar: 'نقي' },
  bold_pop: { en: 'Bold', ar: 'جريء' },
  terminal_finance: { en: 'Markets', ar: 'أسواق' },
  warm_story: { en: 'Story', ar: 'حكاية' },
};

/** @public Nothing calls it yet */
export const TOPIC_HUES = {
  finance: '#2f6bff',
  business: '#2f6bff',
  tech: '#5b5cff',
  ai: '#5b5cff',
  health: '#10a39a',
  food: '#f0702e',
  eco: '#1f9d55',
  energy: '#1f9d55',
  luxury: '#7a3e9d',
  education: '#3b5bdb',
  sports: '#e8343d',
  real_estate: '#b07d2b',
} as const;
