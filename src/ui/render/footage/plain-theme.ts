// The look of captions while the page has no stage to give them one.
import type { StageTheme } from '../sources/stage-kit.ts';

export const PLAIN_THEME: StageTheme = {
  preset: 'clean_product',
  mode: 'light',
  lang: 'en',
  digits: 'western',
  colors: {
    bg: '#f7f8fa',
    bg2: '#eef0f4',
    surface: '#ffffff',
    ink: '#16181d',
    accent: { hi: '#6f9bff', mid: '#2f6bff', low: '#1f55d8', deep: '#1740a5', flat: '#2f6bff' },
    onAccent: '#ffffff',
  },
  fonts: { headline: { family: 'sans-serif', weight: 700, caps: false } },
  radius: 22,
};
