// Settings > Keyboard shortcuts: what is neither a shortcut nor a held letter.
import { choice, toggle } from '../setting.ts';

export const KEY_RECORDS = {
  agentKeyMode: choice({
    starts: 'hold',
    options: [
      { value: 'hold', label: 'Hold to talk', also: 'push to talk' },
      { value: 'toggle', label: 'Press to start', also: 'press, tap' },
    ],
    label: 'What the agent key does',
    detail: 'Hold to talk sends when you let go. Press to start listens until you press again.',
    pane: 'keys',
    agent: {
      id: 'keys.agentKeyMode',
      names: 'agent key (?:mode|behaviou?r)|hold to talk|press to start',
    },
  }),
  /** Chords of modifiers alone: Ctrl+Shift, Ctrl twice. */
  modifierShortcuts: toggle({
    starts: false,
    label: 'Modifier shortcuts',
    detail: 'Ctrl+Shift or Ctrl+Ctrl to start and stop. Ctrl+Shift+Shift keeps listening through pauses.',
    pane: 'keys',
    row: 'shown',
    agent: { id: 'keys.modifierShortcuts', names: String.raw`modifier shortcuts|ctrl\+?ctrl` },
  }),
  wakeWord: toggle({
    starts: true,
    label: '“Hey Dorvane”',
    detail:
      'Say it to start the agent hands-free. This computer listens for it, and what sounds like it is then turned into text as a dictation is, to make sure.',
    pane: 'keys',
    tells: 'wakeWord',
    agent: { id: 'wake.word', names: '(?<!easily )(?:hey|ok|okay) dorvane|wake(?: )?word' },
  }),
  wakeSensitivity: choice({
    starts: 'normal',
    options: [
      { value: 'strict', label: 'Strict' },
      { value: 'normal', label: 'Normal' },
      { value: 'eager', label: 'Eager', also: 'easier, sensitive, more sensitive' },
    ],
    label: 'How easily it wakes',
    detail: 'Eager if it misses you over music. Strict if it wakes when nobody said it.',
    pane: 'keys',
    tells: 'wakeSensitivity',
    agent: {
      id: 'wake.sensitivity',
      names: 'wake (?:word )?sensitivity|how easily (?:it|hey dorvane) wakes',
    },
  }),
};
