// Settings > Delivery: how the finished text gets into the other program.
import { choice, toggle } from '../setting.ts';

export const DELIVERY_RECORDS = {
  /** When Enter follows the inserted text. */
  submitMode: choice({
    starts: 'spoken',
    options: [
      { value: 'never', label: 'Never' },
      { value: 'spoken', label: 'When I say so', also: 'when i say' },
      { value: 'always', label: 'Always' },
    ],
    label: 'Press Enter after inserting',
    detail: '“When I say so” presses Enter only if you end with “send it” or “enter”.',
    pane: 'delivery',
    row: 'shown',
    agent: {
      id: 'delivery.pressEnter',
      names: 'press(?:es)? enter|submit',
      guard: {
        loosens: (after) => after === 'always',
        allows: 'let Dorvane send what you dictate into a chat at once',
      },
    },
  }),
  /** Where the caret is now, or the window in which the dictation began. */
  pasteTarget: choice({
    starts: 'current',
    options: [
      { value: 'current', label: 'Where I am now', also: 'where i am, now' },
      { value: 'start', label: 'Where I started', also: 'started' },
    ],
    label: 'Where the text lands',
    detail:
      'Where your cursor is now, or back in the window you started in. In Dorvane itself, only into a text box with the cursor in it.',
    pane: 'delivery',
    row: 'folded',
    agent: { id: 'delivery.target', names: 'where (?:the )?text lands|where i started' },
  }),
  transcriptClipboard: toggle({
    starts: true,
    label: 'Dorvane’s own clipboard',
    pane: 'delivery',
    agent: { id: 'delivery.dorvaneClipboard', names: 'dorvanes? (?:own )?clipboard' },
  }),
};
