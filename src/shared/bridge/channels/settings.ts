// Channels of the settings and of the platform, which every page reads.
import type { Settings, SettingsPatch } from '../../settings/settings.ts';
import type { CapabilityReportEntry, DataLocations, MachineFacts } from '../../machine/facts.ts';
import { call, subscription } from '../member.ts';

export type MicrophoneAccess = 'granted' | 'denied' | 'restricted' | 'not-determined' | 'unknown';
/** One that runs from its source folder is not installed, and never starts by itself. */
export type LaunchAtLoginStatus = 'on' | 'off' | 'blocked' | 'failed' | 'not installed' | 'unknown';

export interface PlatformReport {
  os: string;
  /** True for a Microsoft Store package. */
  store: boolean;
  capabilities: CapabilityReportEntry[];
  machine: MachineFacts;
  data: DataLocations;
  /** The origin of the product's web pages. */
  site: string;
  /** Where users can write to whoever runs the service; empty when there is no such address. */
  contactEmail: string;
}

export const settings = {
  get: call('settings:get').typed<[], Settings>(),
  set: call('settings:set', 'patch').typed<[patch: SettingsPatch], Settings>(),
  noteLanguageCorrection: call('settings:language-correction', 'code').typed<[code: string]>(),
  onChanged: subscription('settings:changed').typed<[settings: Settings]>(),
};

/** The way back from what a page has just deleted. */
export const deletions = {
  canUndo: call('deletions:can-undo', 'id').typed<[id: string], boolean>(),
  undo: call('deletions:undo', 'id').typed<[id: string]>(),
};

export const platform = {
  capabilities: call('platform:capabilities').typed<[], PlatformReport>(),
  openData: call('platform:open-data').typed<[], boolean>(),
  micAccess: call('platform:mic-access').typed<[], MicrophoneAccess>(),
  openMicSettings: call('platform:open-mic-settings').typed<[], boolean>(),
  launchAtLogin: call('platform:launch-at-login').typed<[], LaunchAtLoginStatus>(),
  imeLanguages: call('platform:ime-languages').typed<[], string[]>(),
};

export const realtime = {
  get: call('realtime:get').typed<[], boolean>(),
  set: call('realtime:set', 'on').typed<[on: boolean], boolean>(),
  onState: subscription('realtime:state').typed<[on: boolean]>(),
};

export const incognito = {
  get: call('incognito:get').typed<[], boolean>(),
  set: call('incognito:set', 'on').typed<[on: boolean], boolean>(),
  onState: subscription('incognito:state').typed<[on: boolean]>(),
};
