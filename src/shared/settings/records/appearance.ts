// Settings > Appearance: the dictation bar, the agent card, and starting at login.
import { BAR_SCALE_MAX, BAR_SCALE_MIN, BAR_SCALE_STEP } from '../bar-scale.ts';
import { amount, choice, toggle } from '../setting.ts';

const SCALE = { starts: 1, min: BAR_SCALE_MIN, max: BAR_SCALE_MAX, step: BAR_SCALE_STEP, unit: '×' } as const;
const SIZES = 'bigger|smaller|larger';

export const APPEARANCE_RECORDS = {
  showBarAlways: toggle({
    starts: true,
    label: 'Show the bar at all times',
    detail: 'Keeps the quiet line on screen between dictations.',
    pane: 'appearance',
    row: 'shown',
    tells: 'barAtRest',
    agent: { id: 'bar.showAlways', names: '(?:show|hide) the bar|bar (?:always|at all times)' },
  }),
  showAgentAlways: toggle({
    starts: false,
    label: 'Show the agent card at all times',
    detail: 'Shows the agent card between runs. Off, it leaves the screen a little after each run.',
    pane: 'appearance',
    row: 'shown',
    tells: 'agentCardAtRest',
    agent: { id: 'agent.showAlways', names: 'agent card(?! size)' },
  }),
  barTheme: choice({
    starts: 'graphite',
    options: [
      {
        value: 'graphite',
        label: 'Graphite',
        detail: "The brand's own. Reads as a deliberate object over anything.",
      },
      {
        value: 'midnight',
        label: 'Midnight',
        detail: 'Cooler and bluer. Disappears into a dark editor rather than sitting on it.',
      },
      {
        value: 'ink',
        label: 'Ink',
        detail: 'Near black. The quietest of the six — for people who want it to vanish.',
      },
      {
        value: 'paper',
        label: 'Paper',
        detail: 'Light. The only one that works over a white document without a dark block on it.',
      },
      {
        value: 'pine',
        label: 'Pine',
        detail: 'Deep green. Warmer than graphite, and it keeps the check in the family.',
      },
      {
        value: 'plum',
        label: 'Plum',
        detail: 'Loud on purpose. Hard to lose on a busy screen or a second monitor.',
      },
    ],
    label: 'Bar colour',
    detail:
      'What the bar is made of. Every theme keeps the same four jobs in the same four places — the wave is always the colour that means Dorvane can hear you, and the check is always the colour that means it is finished — so changing this changes how loud the bar is, never what it is telling you.',
    pane: 'appearance',
    tells: 'barAppearance',
    agent: { id: 'bar.theme', names: 'theme|colou?rs?|palette' },
  }),
  barScale: amount({
    ...SCALE,
    label: 'Bar size',
    detail:
      'Drag for a bigger or smaller bar. It changes on screen as you drag, so aim it against your own display rather than against this number.',
    pane: 'appearance',
    tells: 'barAppearance',
    agent: { id: 'bar.size', names: `bar (?:size|${SIZES})|(?:${SIZES}) bar` },
  }),
  agentScale: amount({
    ...SCALE,
    label: 'Agent card size',
    pane: 'appearance',
    tells: 'agentCardAppearance',
    agent: { id: 'agent.size', names: `card (?:size|${SIZES})|(?:${SIZES}) (?:agent )?card` },
  }),
  pillPlacement: choice({
    starts: 'fixed',
    options: [
      { value: 'fixed', label: 'Stay put', also: 'stay, stays put, still' },
      { value: 'follow-caret', label: 'Follow the cursor', also: 'caret, text cursor, cursor' },
      { value: 'follow-cursor', label: 'Follow the mouse', also: 'mouse, pointer' },
    ],
    label: 'Where the bar sits',
    pane: 'appearance',
    tells: 'barAtRest',
    agent: { id: 'bar.position', names: 'bar (?:position|follows?|stays?)|where the bar|pill' },
  }),
  launchAtLogin: toggle({
    starts: true,
    label: 'Launch Dorvane at login',
    pane: 'appearance',
  }),
};
