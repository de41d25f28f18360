// Puts the stage's style sheet into a document, and a theme onto a stage.
import type { VideoFormat } from '../../../shared/video/formats.ts';
import { stageThemeVars } from '../theme/stage-vars.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import '../theme/fonts.css';
import '../theme/presets.css';
import baseCss from './base.css?inline';

const STYLE_ID = 'vs-base-css';
const THEME_CLASS = /^(?:(?:chip|preset|mode|o)-|plain$)/;

let served: Document | undefined;

export function injectStageCss(doc = document): void {
  if (served === doc && doc.getElementById(STYLE_ID)) return;
  served = doc;
  if (doc.getElementById(STYLE_ID)) return;
  const style = doc.createElement('style');
  style.id = STYLE_ID;
  style.textContent = baseCss;
  doc.head.append(style);
}

/** One unit of length on a stage: a pixel where the shorter side has 1080. */
export function unitScale({ width, height }: Pick<VideoFormat, 'width' | 'height'>): number {
  return Math.min(width, height) / 1080;
}

export function applyStageTheme(root: HTMLElement, theme: StageTheme, format: VideoFormat): void {
  for (const [name, value] of Object.entries(stageThemeVars(theme))) root.style.setProperty(name, value);
  root.style.setProperty('--u', String(unitScale(format)));
  const others = [...root.classList].filter((name) => !THEME_CLASS.test(name));
  root.className = [
    ...others,
    `chip-${theme.chip}`,
    `preset-${theme.preset}`,
    `mode-${theme.mode}`,
    `o-${format.orientation}`,
    ...(theme.isPlain ? ['plain'] : []),
  ].join(' ');
  root.lang = theme.lang;
  root.dir = theme.dir;
}
