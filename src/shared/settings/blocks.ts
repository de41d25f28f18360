// The nested blocks of the settings record.
import type { ToolSwitch } from '../mcp/tool-switches.ts';
import type { AppContext, StyleTone } from '../data/transcript.ts';

export interface CtrlHoldSettings {
  enabled: boolean;
  holdMs: number;
}

export interface LongPressSettings {
  enabled: boolean;
  key: string;
  holdMs: number;
  /** Removes the letters that holding the key typed. */
  eraseTypedLetters: boolean;
}

export type ActiveStylePreset = Record<AppContext, StyleTone>;

/** Where the user left a floating window. Both 0 means never placed. */
export interface ScreenPoint {
  x: number;
  y: number;
}

export type ScreenEdge = 'left' | 'right' | 'top' | 'bottom';

export interface BarPosition extends ScreenPoint {
  edge: ScreenEdge;
}

export interface MeetSettings {
  autoDetect: 'ask' | 'on' | 'off';
  calendarMeetings: boolean;
  /** Acts only once `joinConsentAt` is set. */
  joinAuto: boolean;
  joinConsentAt?: string;
  linkCalendar: boolean;
  /** Meeting platforms for which notes are never offered. */
  neverFor: string[];
  /** "auto" or a dictation language code. */
  language: string;
  selfName: string;
  selfRole: string;
  headsUp: boolean;
  headsUpText: string;
  pauseOtherAudio: boolean;
  keepAudio: boolean;
  /** 0 keeps meetings for ever. */
  retentionDays: number;
  defaultDestination: string;
  cleanup: 'deep' | 'instant';
  wrapLanguage: 'original' | 'english' | 'both';
}

export interface NotificationSettings {
  suggestions: boolean;
  announcements: boolean;
  milestones: boolean;
}

export interface OnboardingProgress {
  done: boolean;
  /** When or how it was finished. */
  at?: string;
  /** Where an unfinished onboarding stands. */
  slide?: string;
}

export interface TourOutcome {
  done?: boolean;
  dismissed?: boolean;
  at?: string;
}

export interface RealWorldSettings {
  callAccount: string;
  marketplaces: string[];
  capPerTaskUsd: number;
  capPerMonthUsd: number;
}

export interface McpServerConfig {
  id: string;
  name: string;
  /** Empty for a remote server. */
  command: string;
  args: string[];
  enabled: boolean;
  url?: string;
  auth?: string;
  authHeader?: string;
  clientId?: string;
  directoryId?: string;
  /** Switches by the server's own tool name. A tool is on unless `enabled` is false. */
  tools?: Record<string, ToolSwitch>;
}
