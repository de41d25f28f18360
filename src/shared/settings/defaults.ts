// What a new installation starts with.
import { DEFAULT_JOB_FINISH } from '../agent/tasks/coding-watch.ts';
import { DEFAULT_CHORDS } from '../hotkeys/fields.ts';
import { platformDefaultChanges } from '../hotkeys/platform-keys.ts';
import type { MeetSettings } from './blocks.ts';
import { SETTING_RECORDS } from './records.ts';
import { startsOf } from './setting.ts';
import {
  CHUNK_SECONDS,
  CTRL_HOLD_FLOOR_MS,
  DEFAULTS_ON_FLAG,
  SETTINGS_VERSION,
  type Settings,
} from './settings.ts';

/** The most accurate offline model, and the first of the catalogue. */
export const DEFAULT_LOCAL_MODEL = 'onnx-community/whisper-large-v3-turbo';

export const DEFAULT_WHISPER_MODEL = 'whisper-large-v3-turbo';

export const DEFAULT_MEET: Readonly<MeetSettings> = {
  autoDetect: 'ask',
  calendarMeetings: false,
  joinAuto: false,
  linkCalendar: true,
  neverFor: [],
  language: 'auto',
  selfName: '',
  selfRole: '',
  headsUp: false,
  headsUpText: '{name} is taking notes with Dorvane.',
  pauseOtherAudio: true,
  keepAudio: false,
  retentionDays: 42,
  defaultDestination: 'none',
  cleanup: 'deep',
  wrapLanguage: 'original',
};

const DEFAULTS: Settings = {
  ...startsOf(SETTING_RECORDS),
  ...DEFAULT_CHORDS,
  hotkeyMode: 'toggle',
  ctrlHoldToTalk: { enabled: true, holdMs: CTRL_HOLD_FLOOR_MS },
  longPressKey: { enabled: true, key: 'c', holdMs: 600, eraseTypedLetters: true },
  agentLongPressKey: { enabled: true, key: 'x', holdMs: 600, eraseTypedLetters: true },

  autoInsertAtCursor: true,
  deliveryMode: 'paste',
  clipboardRestore: false,
  chunkedDictation: true,
  chunkSeconds: CHUNK_SECONDS,
  autoStopSilenceMs: 800,
  activeStylePreset: { personal: 'casual', work: 'casual', email: 'formal', other: 'casual' },
  formatDefaults: { Slack: 'prose', Discord: 'prose', Notion: 'bullets', Docs: 'prose', 'VS Code': 'code' },
  typingWpm: 40,
  emojiSkinTone: 'default',
  transcription: 'auto',
  whisperModel: DEFAULT_WHISPER_MODEL,
  localModel: DEFAULT_LOCAL_MODEL,

  language: {
    mode: 'auto',
    languages: ['en'],
    primary: 'en',
    secondary: 'en',
    autoDetectCodeSwitch: false,
    translateMode: false,
    target: 'en',
  },
  languagePin: null,

  personalDictionary: true,
  dictionaryGuessing: false,
  learnFromEdits: true,
  learnFromDictation: false,
  biasRecognizer: true,
  learningThreshold: 2,

  agentMode: 'agent',
  agentAskFirst: true,
  agentSecurity: 'balanced',
  agentReportFile: false,
  memoryBudgetTokens: 3000,
  agentCodingTool: 'none',
  codingJobFinish: DEFAULT_JOB_FINISH,
  agentBrowser: '',
  mcpServers: [],
  role: 'none',

  agentVoiceName: 'af_heart',

  telegramAgent: true,
  awayAnswers: false,
  allowWorkspaceAgents: false,
  phoneNotify: 'away',
  phoneAwayMinutes: 5,

  meet: DEFAULT_MEET,

  barPosition: { x: 0, y: 0, edge: 'bottom' },
  agentPosition: { x: 0, y: 0 },

  songPlayer: 'spotify',
  songPlayWhere: 'app',
  songLibraryFolder: '',
  readVoice: 'af_heart',
  readSpeed: 1,
  readLibraryFolder: '',
  catchUpWindowMinutes: 120,

  onboarding: { done: false },
  settingsVersion: SETTINGS_VERSION,
  defaultsOn: DEFAULTS_ON_FLAG,

  showPartialText: true,
  readBackEnabled: true,
  autoAddToDictionary: true,
  showInDock: true,
  notifications: { suggestions: true, announcements: true, milestones: true },
  segmentSilenceMs: 350,
  segmentMaxSeconds: 12,
  segmentOverlapMs: 200,
  localAsrMaxSeconds: 0,
  smartSwapMs: 1500,
  privacyMode: 'share_data',
  localDataStorage: 'local',
  useOwnKeys: false,
  groqApiKey: '',
  deepseekApiKey: '',
};

/** A new default record for an operating system ("win32", "linux" …), the caller's to change. */
export function defaultSettingsFor(os = 'win32'): Settings {
  return { ...structuredClone(DEFAULTS), ...platformDefaultChanges(os) };
}
