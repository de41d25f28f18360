// What Dorvane does, a short paragraph for each subject that people ask about. Each must stay true of the program.
import { SECURITY_LEVELS, securityLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { listInWords } from '../../../../shared/text/strings.ts';
import { LOCAL_MODELS } from '../../../../shared/transcription/local-models.ts';
import { DICTATION_LANGUAGES, MAX_ENABLED_LANGUAGES } from '../../../../shared/language/languages.ts';
import { stopKeys } from '../../../../shared/hotkeys/brake.ts';
import type { HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { keyName } from '../catalogue/keys.ts';
import { joined } from '../catalogue/names.ts';

interface HelpTopic {
  topic: string;
  /** Whether a question is about it. */
  words(question: string): boolean;
  text(settings: Settings): string;
}

const LEVEL_LABELS = new Map(SECURITY_LEVELS.map(({ id, label }) => [id, label]));

/** Names a shortcut by the key that it has now. */
type KeyOf = (field: HotkeyField) => string;

function about(
  topic: string,
  names: string,
  text: string | ((key: KeyOf, settings: Settings) => string),
): HelpTopic {
  const pattern = lazy(() => wholeWords(names));
  return {
    topic,
    words: (question) => pattern().test(question),
    text: (settings) =>
      typeof text === 'string' ? text : text((field) => keyName(settings[field]), settings),
  };
}

export const HELP: readonly HelpTopic[] = [
  about(
    'Dictionary',
    String.raw`dictionary|vocabulary|(?:mis)?spell\w*|mishear\w*|misheard|wrong|instead of|names?`,
    'The Dictionary page holds the names and words that Dorvane should always spell your way. Add one there, or tell the agent. Where another word comes out in its place, say both: "It is Zahra, not Zara".',
  ),
  about(
    'Dictation',
    String.raw`dictat\w*|${joined('push', 'to', 'talk')}|hold(?:ing)? ctrl`,
    (key, { hotkeyMode, ctrlHoldToTalk }) =>
      [
        hotkeyMode === 'hold'
          ? 'Put the cursor where the words should go, hold the push-to-talk key, speak, and let go.'
          : 'Put the cursor where the words should go, press the push-to-talk key, speak, and press it again.',
        `The key is ${key('hotkey')}.`,
        `Holding Ctrl on its own can do the same: ${ctrlHoldToTalk.enabled ? 'it is on' : 'it is off'}.`,
      ].join(' '),
  ),
  about(
    'Dictation languages',
    'languages?|arabic|english',
    (key) =>
      `Dorvane writes ${listInWords(DICTATION_LANGUAGES.map(({ label }) => label))}, and listens for up to ${MAX_ENABLED_LANGUAGES} of them at once. Choose them in Settings → Voice & languages. The key that picks the language of the next dictation: ${key('languageHotkey')}.`,
  ),
  about(
    'Dictating offline',
    'offline|without (?:the )?internet',
    `Without a connection, dictation goes on with a model on this computer, once that is downloaded. Settings → Voice & languages offers ${listInWords(LOCAL_MODELS.map(({ label }) => label))}.`,
  ),
  about(
    'The agent',
    `agent|agent (?:mode|key)|${joined('caps', 'lock')}`,
    (key, { agentKeyMode, abortHotkey, agentOffWithoutHelper }) =>
      [
        agentKeyMode === 'hold'
          ? 'Hold an agent key, say what you want done, and let go.'
          : 'Press an agent key, say what you want done, and press it again.',
        `Hold to talk: ${key('agentHotkeyAlt')}. Agent: ${key('agentHotkey')}.`,
        ...(agentOffWithoutHelper ? ['It takes spoken tasks once your browser is connected.'] : []),
        'In Agent mode it does the work, and in Ask mode it only reads and answers.',
        `The key that stops it: ${keyName(stopKeys(abortHotkey))}.`,
      ].join(' '),
  ),
  about(
    'When the agent asks you first',
    'ask(?:s|ing)? (?:me|you|first|before)|approv\\w*|permissions?|confirm\\w*|security',
    (_key, settings) =>
      [
        `Settings → Agent has the choice, which is now "${LEVEL_LABELS.get(securityLevel(settings))}".`,
        ...SECURITY_LEVELS.map(({ label, detail }) => `"${label}": ${detail}`),
      ].join(' '),
  ),
  about(
    'Asking a follow-up',
    `${joined('follow', 'up')}(?: (?:key|shortcut))?`,
    (key) =>
      `When the agent has answered, press the follow-up key and say the next thing; it still knows what you were talking about. The key is ${key('followUpHotkey')}.`,
  ),
  about(
    'Hey Dorvane',
    `hey dorvane|${joined('wake', 'word')}`,
    (_key, { wakeWord, agentOffWithoutHelper }) => {
      const on = agentOffWithoutHelper ? 'on, and listens once your browser is connected' : 'on';
      return `Say "Hey Dorvane" and then what you want, without touching a key. It is ${wakeWord ? on : 'off'}; Settings → Keyboard shortcuts has the switch.`;
    },
  ),
  about(
    'Fixing a selection',
    'fix (?:the |a |my )?selection|fix (?:the |my )?text',
    (key) =>
      `Select text in any program and press the fix key: Dorvane corrects it in place. The key is ${key('fixHotkey')}.`,
  ),
  about(
    'Dorvane clipboard',
    'clipboard',
    (key) =>
      `Dorvane's own clipboard holds what you have dictated, newest first; pick one to put it back. The key that opens it: ${key('clipboardHotkey')}.`,
  ),
  about(
    'Snippets',
    'snippets?|text shortcuts?',
    'A snippet is a short phrase that types a saved text when you say it while dictating. Make one on the Snippets page, or tell the agent the phrase and the text.',
  ),
  about(
    'Voice shortcuts',
    'voice (?:shortcuts?|commands?)|agent routines?',
    'The Voice shortcuts page has two kinds. A voice command runs fixed steps at once, such as opening a program or a web page. An agent routine hands the agent a saved job. Both start when you say their phrase.',
  ),
  about(
    'Style presets',
    'styles?|style presets?|tone',
    'The Style presets page says how your writing should come out, such as formal or casual. Where Dorvane can tell which program you write in, you choose it for each kind, such as mail and chat. Fast and Deep clean-up write in it; Instant leaves your words as you said them.',
  ),
  about(
    'Meetings and meeting notes',
    'meetings?|meeting notes?|calls?',
    (key) =>
      `The Meetings page records a call and keeps its transcript, summary and tasks. To add a note of your own, press the meeting notes key and say it. The key is ${key('meetingNoteHotkey')}.`,
  ),
  about(
    'People',
    'people|contacts',
    'Meetings → People lists the people from your meetings, with what was said and agreed with each.',
  ),
  about(
    'Notes and reminders',
    'notes?|reminders?|alarms?',
    (key) =>
      `Press the quick note key and say a note. Say "remind me" or "wake me" with a time, and that is set too. Everything is on the Notes page. The key is ${key('noteHotkey')}.`,
  ),
  about(
    'Read aloud',
    `${joined('read', 'aloud')}|reader|books?`,
    (key) =>
      `Dorvane reads books, PDFs and web pages to you on the Read aloud page, and a selection wherever you are. The key that reads, and pauses: ${key('readHotkey')}.`,
  ),
  about(
    'Ask',
    'ask (?:page|tab|dorvane|my)',
    'The Ask page answers a question from your own meetings, notes, dictations and connected apps, and shows where it read each thing.',
  ),
  about(
    'Jobs',
    '(?:background )?jobs?|waits?|waiting|meanwhile',
    'The Jobs page follows the longer work that the agent does for you while you do something else. While one waits, the computer is yours: work on, dictate, or give the agent another task. It goes on by itself, and tells you when it is done or has a question.',
  ),
  about(
    'Scheduled tasks',
    'scheduled?|routines?|automations?',
    'The Scheduled page holds the tasks that run by themselves at the times you set. Tell the agent what to do and when, or add one there.',
  ),
  about(
    'Integrations',
    'integrations?|connect(?:ions?|ed)?|accounts?',
    'The Integrations page connects the accounts and apps that the agent may use for you, and the browser helper through which it works in your tabs.',
  ),
  about(
    'Home',
    'home(?: page)?',
    "The Home page takes a task for the agent, typed or spoken, and shows today's work.",
  ),
  about(
    "What's new",
    "changelog|what'?s new|release notes",
    'Settings → Help → What changed lists every version with what is new in it.',
  ),
  about(
    'Settings',
    'settings?|preferences|shortcuts?|hotkeys?',
    'Every preference is on the Settings page, and every key under Keyboard shortcuts there. You can also tell the agent what to change, and "undo" puts it back.',
  ),
];
