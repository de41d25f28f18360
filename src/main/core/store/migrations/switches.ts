// The switches that the defaults-on pass visits, in order.
import type { HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';

type NestedBlock = 'ctrlHoldToTalk' | 'longPressKey' | 'agentLongPressKey' | 'notifications' | 'meet';

export type Switch = (
  | { kind: 'switch' | 'inverse'; key: keyof Settings }
  | { kind: 'binding'; key: HotkeyField }
  | { kind: 'nested'; block: NestedBlock; key: string }
) & {
  /** The id under which the agent's change journal records it. */
  journalId?: string;
  /** It was off by default in earlier releases, so finding it off says nothing about the user. */
  shippedOff?: true;
};

export const SWITCHES: readonly Switch[] = [
  { kind: 'binding', key: 'agentHotkeyAlt', journalId: 'keys.agentAlt' },
  { kind: 'binding', key: 'agentHotkey', journalId: 'keys.agent' },
  { kind: 'binding', key: 'commandHotkey', journalId: 'keys.command' },
  { kind: 'binding', key: 'screenHotkey', journalId: 'keys.screen' },
  { kind: 'binding', key: 'fixHotkey', journalId: 'keys.fix' },
  { kind: 'binding', key: 'followUpHotkey', journalId: 'keys.followUp' },
  { kind: 'binding', key: 'clipboardHotkey', journalId: 'keys.clipboard' },
  { kind: 'binding', key: 'noteHotkey', journalId: 'keys.note' },
  { kind: 'binding', key: 'meetingNoteHotkey', journalId: 'keys.meetingNote' },
  { kind: 'binding', key: 'songHotkey', journalId: 'keys.song' },
  { kind: 'binding', key: 'readHotkey', journalId: 'keys.read' },
  { kind: 'binding', key: 'languageHotkey', journalId: 'keys.language' },
  { kind: 'binding', key: 'abortHotkey' },
  { kind: 'binding', key: 'quilletHotkey', shippedOff: true },
  { kind: 'nested', block: 'ctrlHoldToTalk', key: 'enabled', journalId: 'keys.ctrlHold' },
  { kind: 'nested', block: 'longPressKey', key: 'enabled', journalId: 'keys.holdLetter', shippedOff: true },
  {
    kind: 'nested',
    block: 'agentLongPressKey',
    key: 'enabled',
    journalId: 'keys.agentHoldLetter',
    shippedOff: true,
  },
  { kind: 'switch', key: 'wakeWord', journalId: 'wake.word' },
  { kind: 'switch', key: 'launchAtLogin', journalId: 'startup.login' },
  { kind: 'switch', key: 'backgroundWorker', journalId: 'startup.background', shippedOff: true },
  { kind: 'switch', key: 'showBarAlways', journalId: 'bar.showAlways' },
  { kind: 'switch', key: 'showInDock' },
  { kind: 'switch', key: 'dictationSounds', journalId: 'sounds.on' },
  { kind: 'switch', key: 'muteMusicWhileDictating', journalId: 'sounds.quietMachine' },
  { kind: 'switch', key: 'reminderSound', journalId: 'reminders.sound' },
  { kind: 'nested', block: 'notifications', key: 'suggestions' },
  { kind: 'nested', block: 'notifications', key: 'announcements' },
  { kind: 'nested', block: 'notifications', key: 'milestones' },
  { kind: 'switch', key: 'agentNotify', journalId: 'agent.notifications' },
  { kind: 'switch', key: 'autoInsertAtCursor' },
  { kind: 'switch', key: 'chunkedDictation' },
  { kind: 'switch', key: 'showPartialText' },
  { kind: 'switch', key: 'smartFormatting', journalId: 'dictation.smartFormatting' },
  { kind: 'switch', key: 'voiceCommandsEnabled', journalId: 'dictation.spokenKeys' },
  { kind: 'switch', key: 'voiceActionsEnabled', journalId: 'dictation.voiceCommands' },
  { kind: 'switch', key: 'voiceActionsModelFallback' },
  { kind: 'switch', key: 'fixOnRightClick', journalId: 'dictation.fixOnRightClick' },
  { kind: 'switch', key: 'contextAwareness' },
  { kind: 'switch', key: 'quillet' },
  { kind: 'switch', key: 'readBackEnabled' },
  { kind: 'switch', key: 'personalDictionary' },
  { kind: 'switch', key: 'learnFromEdits' },
  { kind: 'switch', key: 'biasRecognizer' },
  { kind: 'switch', key: 'autoAddToDictionary' },
  { kind: 'inverse', key: 'clipboardRestore', journalId: 'delivery.keepOnClipboard' },
  { kind: 'switch', key: 'transcriptClipboard', journalId: 'delivery.dorvaneClipboard' },
  { kind: 'switch', key: 'agentVoice', journalId: 'agent.voice' },
  { kind: 'switch', key: 'readOnOpen', shippedOff: true },
  { kind: 'switch', key: 'readAutoScroll' },
  { kind: 'switch', key: 'readFollowPages' },
  { kind: 'switch', key: 'songWebLookup' },
  { kind: 'switch', key: 'songAutoPlay' },
  { kind: 'nested', block: 'meet', key: 'pauseOtherAudio' },
  { kind: 'nested', block: 'meet', key: 'linkCalendar' },
];
