// Settings > Text: how much a dictation is cleaned up, and how it is formatted.
import { choice, toggle } from '../setting.ts';

export const TEXT_RECORDS = {
  correctionMode: choice({
    starts: 'instant',
    options: [
      { value: 'instant', label: 'Instant', also: 'instantly, fastest, no cleanup, raw, immediate' },
      { value: 'fast', label: 'Fast', also: 'quick, light, normal' },
      { value: 'deep', label: 'Deep', also: 'careful, best, thorough, slow, slower' },
    ],
    label: 'Dictation cleanup',
    detail:
      'Instant: no clean-up to wait for. Fast: a quick tidy-up. Deep: a careful edit that takes a little longer.',
    pane: 'text',
    row: 'shown',
    agent: {
      id: 'dictation.cleanup',
      names: String.raw`clean[\s-]?up|(?<!offline )dictation (?:mode|speed|quality)`,
    },
  }),
  /** Rewrites speech into written form during clean-up. */
  polishDictation: toggle({
    starts: false,
    label: 'Polish what I say',
    detail:
      "Rewrites each dictation as if you'd typed it carefully. Never adds a fact. Off by default — or say “polish this”.",
    pane: 'text',
    row: 'shown',
    agent: { id: 'dictation.polish', names: 'polish' },
  }),
  quillet: toggle({
    starts: true,
    label: 'Quillet',
    detail:
      "Start with “code” in a code file and say what you want: clean code goes in at your cursor. In an AI chat, file names you say become the project's real files.",
    pane: 'text',
    row: 'shown',
  }),
  smartFormatting: toggle({
    starts: true,
    label: 'Smart formatting',
    detail: 'Types filenames, paths, commands and casing requests exactly.',
    pane: 'text',
    row: 'folded',
    agent: { id: 'dictation.smartFormatting', names: 'smart formatting' },
  }),
  /** Spoken keys, such as Enter and new line. */
  voiceCommandsEnabled: toggle({
    starts: true,
    label: 'Spoken keys',
    detail: 'Say “enter”, “tab”, “new line” or “full stop” to press them.',
    pane: 'text',
    row: 'folded',
    agent: { id: 'dictation.spokenKeys', names: 'spoken keys' },
  }),
  /** Spoken commands that act on the computer. */
  voiceActionsEnabled: toggle({
    starts: true,
    label: 'Voice commands',
    detail: 'Say “open WhatsApp” or “send it” and it happens, instead of being typed.',
    pane: 'text',
    row: 'folded',
    agent: { id: 'dictation.voiceCommands', names: 'voice commands' },
  }),
  contextAwareness: toggle({
    starts: true,
    label: 'Context awareness',
    detail: "Uses the app and field you're in to pick spelling, tone and format.",
    pane: 'text',
    row: 'folded',
    needs: 'focus-context',
  }),
  fixOnRightClick: toggle({
    starts: true,
    label: 'Fix on right-click',
    detail: 'Right-click selected text anywhere to get a Fix button.',
    pane: 'text',
    row: 'folded',
    needs: 'right-click-fix',
    agent: { id: 'dictation.fixOnRightClick', names: String.raw`right[\s-]click` },
  }),
};
