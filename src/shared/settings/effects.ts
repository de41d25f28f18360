// The running parts that keep a copy of a setting of their own, in the order in which they hear of a change.

export const SETTINGS_EFFECTS = [
  'improvementSignals',
  'hotkeys',
  'languageScripts',
  'termLibraries',
  'agentBrowser',
  // Shows the bar at rest, or makes it inactive unless it is recording.
  'barAtRest',
  'telegram',
  // Puts the card at rest, or hides it unless the desk holds a run.
  'agentCardAtRest',
  'barAppearance',
  'agentCardAppearance',
  // Silences the agent in mid-sentence when its voice is turned off.
  'agentVoice',
  'speechRate',
  'speechVolume',
  'readerVoice',
  'offlineRecogniser',
  'wakeWord',
  'wakeSensitivity',
  'notificationWatch',
  'calendarMeetings',
  'meetingWatcher',
] as const;

export type SettingsEffect = (typeof SETTINGS_EFFECTS)[number];
