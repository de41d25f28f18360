// One summary of all current runs: whether any needs the person, and what they do with the screen.
import type { AgentRun, AgentScreenUse } from '../run.ts';

export const INDICATOR_TEXTS = {
  none: '',
  'needs-you': 'Needs your answer',
  'using-screen': 'Using the screen',
  'waiting-screen': 'Waiting for a pause in your typing',
  'waiting-away': 'Waiting until you step away',
  background: 'Working in the background',
};

const SCREEN_USE_TEXTS: Record<AgentScreenUse, string> = {
  'asking-screen': 'Asking to use the screen',
  'waiting-pause': INDICATOR_TEXTS['waiting-screen'],
  'waiting-away': INDICATOR_TEXTS['waiting-away'],
  screen: INDICATOR_TEXTS['using-screen'],
  background: 'In the background',
};

export interface IndicatorState {
  /** How many work there. */
  background: number;
  label: keyof typeof INDICATOR_TEXTS;
}

export function indicatorState(runs: readonly Pick<AgentRun, 'phase' | 'screenUse'>[]): IndicatorState {
  const current = runs.filter(({ phase }) => phase !== 'done' && phase !== 'error' && phase !== 'idle');
  const count = (use: AgentScreenUse) =>
    current.filter(({ screenUse = 'background' }) => screenUse === use).length;
  const isAsking = current.some(({ phase }) => phase === 'confirm' || phase === 'ask');
  const labels: [IndicatorState['label'], boolean][] = [
    ['none', current.length === 0],
    ['needs-you', isAsking],
    ['using-screen', count('screen') > 0],
    ['waiting-screen', count('waiting-pause') > 0],
    ['waiting-away', count('waiting-away') > 0],
  ];
  return {
    background: count('background'),
    label: labels.find(([, applies]) => applies)?.[0] ?? 'background',
  };
}

export function indicatorText({ label }: Pick<IndicatorState, 'label'>): string {
  return INDICATOR_TEXTS[label];
}

export function screenUseText(screenUse: AgentScreenUse = 'background'): string {
  return SCREEN_USE_TEXTS[screenUse];
}
