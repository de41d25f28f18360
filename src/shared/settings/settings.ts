// The one record of the user's preferences, as "settings.json" holds it.
// A stored block replaces the default block whole, so blocks that may be stored in part are typed `Partial`
// and their readers bring the fallback.
import type { JobFinish } from '../agent/tasks/coding-watch.ts';
import type { WorkRole } from '../agent/roles.ts';
import type { HotkeyValues } from '../hotkeys/fields.ts';
import type { LanguageSetting } from '../language/languages.ts';
import type { LanguagePin } from '../language/pin.ts';
import type { SongPlayer } from '../song/players.ts';
import type {
  ActiveStylePreset,
  BarPosition,
  CtrlHoldSettings,
  LongPressSettings,
  McpServerConfig,
  MeetSettings,
  NotificationSettings,
  OnboardingProgress,
  RealWorldSettings,
  ScreenPoint,
  TourOutcome,
} from './blocks.ts';
import type { RecordedSettings } from './records.ts';
import type { SidebarChoice } from './sidebar.ts';

export const SETTINGS_VERSION = 23;

/** What `defaultsOn` holds once the one-time defaults-on pass has been applied. */
export const DEFAULTS_ON_FLAG = '0.9';

/** Ctrl held for less than this is part of an ordinary shortcut, not a wish to dictate. */
export const CTRL_HOLD_FLOOR_MS = 700;

/** How long a piece of a dictation is that is sent ahead. */
export const CHUNK_SECONDS = 5;

export type CorrectionMode = RecordedSettings['correctionMode'];
export type UiLanguage = 'en' | 'ar';
export type BarTheme = RecordedSettings['barTheme'];
export type SkinTone = 'default' | 'light' | 'medium-light' | 'medium' | 'medium-dark' | 'dark';

interface ShortcutSettings extends HotkeyValues {
  hotkeyMode: 'toggle' | 'hold';
  ctrlHoldToTalk: Partial<CtrlHoldSettings>;
  longPressKey: Partial<LongPressSettings>;
  agentLongPressKey: Partial<LongPressSettings>;
}

interface DictationSettings {
  autoInsertAtCursor: boolean;
  deliveryMode: 'paste' | 'type';
  clipboardRestore: boolean;
  /** Finished pieces are sent ahead while the user pauses. */
  chunkedDictation: boolean;
  chunkSeconds: number;
  autoStopSilenceMs: number;
  activeStylePreset: Partial<ActiveStylePreset>;
  /** The format mode by application name. */
  formatDefaults: Record<string, string>;
  typingWpm: number;
  emojiSkinTone: SkinTone;
  transcription: 'auto' | 'cloud' | 'local';
  whisperModel: string;
  localModel: string;
  language: LanguageSetting;
  languagePin: LanguagePin | null;
}

interface DictionarySettings {
  personalDictionary: boolean;
  /** Acts on sound-alikes; only with `personalDictionary` on. */
  dictionaryGuessing: boolean;
  learnFromEdits: boolean;
  learnFromDictation: boolean;
  biasRecognizer: boolean;
  /** Hits before an inferred rule may fire. Read through `learningThresholdOf`. */
  learningThreshold: number;
}

interface AgentSettings {
  /** "ask" only reads and answers. */
  agentMode: 'agent' | 'ask';
  agentAskFirst: boolean;
  agentSecurity: 'balanced' | 'strict';
  agentReportFile: boolean;
  memoryBudgetTokens: number;
  /** "none", "auto" or a coding agent's id. */
  agentCodingTool: string;
  codingJobFinish: JobFinish;
  /** Empty lets the program choose. */
  agentBrowser: string;
  mcpServers: McpServerConfig[];
  role: WorkRole;
  agentVoiceName: string;
  telegramAgent: boolean;
  awayAnswers: boolean;
  allowWorkspaceAgents: boolean;
  phoneNotify: 'always' | 'away' | 'never';
  phoneAwayMinutes: number;
}

interface AppearanceSettings {
  barPosition: BarPosition;
  agentPosition: ScreenPoint;
}

interface MediaSettings {
  songPlayer: SongPlayer;
  songPlayWhere: 'app' | 'browser';
  songLibraryFolder: string;
  readVoice: string;
  readSpeed: number;
  readLibraryFolder: string;
  /** Reminders missed by at most this long are still delivered. */
  catchUpWindowMinutes: number;
  meet: Partial<MeetSettings>;
}

interface StartUpSettings {
  onboarding: OnboardingProgress;
  settingsVersion: number;
  defaultsOn: string;
}

/** Kept in the file for older releases. No feature reads them. */
interface DormantSettings {
  showPartialText: boolean;
  readBackEnabled: boolean;
  autoAddToDictionary: boolean;
  showInDock: boolean;
  notifications: Partial<NotificationSettings>;
  segmentSilenceMs: number;
  segmentMaxSeconds: number;
  segmentOverlapMs: number;
  localAsrMaxSeconds: number;
  smartSwapMs: number;
  privacyMode: string;
  localDataStorage: string;
  useOwnKeys: boolean;
  groqApiKey: string;
  deepseekApiKey: string;
}

/** Keys that a fresh record lacks. Each comment gives what a missing key means. */
interface OptionalSettings {
  /** English. */
  uiLanguage?: UiLanguage;
  /** On. */
  shareImprovementData?: boolean;
  /** No override. */
  updateFeed?: string;
  /** "ask". */
  agentScreenPermission?: 'always' | 'ask';
  /** Off. Set when the user skips the browser helper during onboarding. */
  agentOffWithoutHelper?: boolean;
  /** Half a dollar for an attended run. */
  agentRunBudget?: number;
  /** One dollar for an unattended run. */
  agentScheduledBudget?: number;
  /** No calling, no hiring, the default caps. */
  realWorld?: Partial<RealWorldSettings>;
  /** "gmail". */
  defaultMailApp?: 'gmail' | 'outlook';
  /** "google". */
  defaultCalendarApp?: 'google' | 'outlook';
  /** None. */
  defaultChatApp?: '' | 'slack' | 'teams' | 'whatsapp';
  /** Follows `agentVoice`. */
  telegramVoice?: boolean;
  /** "text". */
  telegramVoiceMode?: 'text' | 'voice' | 'both';
  /** The main pages. */
  sidebar?: SidebarChoice;
  /** Not shown yet. */
  tour?: TourOutcome;
}

export interface Settings
  extends
    RecordedSettings,
    ShortcutSettings,
    DictationSettings,
    DictionarySettings,
    AgentSettings,
    AppearanceSettings,
    MediaSettings,
    StartUpSettings,
    DormantSettings,
    OptionalSettings {}

/** The blocks that a change is merged into key by key. Every other key is replaced whole. */
export const MERGED_BLOCKS = [
  'language',
  'notifications',
  'longPressKey',
  'ctrlHoldToTalk',
  'activeStylePreset',
  'formatDefaults',
  'barPosition',
  'agentPosition',
  'meet',
] as const;

export type SettingsPatch = {
  [Key in keyof Settings]?: Key extends (typeof MERGED_BLOCKS)[number]
    ? Partial<Settings[Key]>
    : Settings[Key];
};

export function uiLanguageOf(settings: Pick<Settings, 'uiLanguage'>): UiLanguage {
  return settings.uiLanguage === 'ar' ? 'ar' : 'en';
}

export function learningThresholdOf(settings: Pick<Settings, 'learningThreshold'>): number {
  return Math.max(1, settings.learningThreshold || 2);
}
