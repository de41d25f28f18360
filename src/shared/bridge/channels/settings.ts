// Channels of the settings and of the platform, which every page reads.
import { call, subscription } from '../member.ts';

export const settings = {
  get: call('settings:get'),
  set: call('settings:set', 'patch'),
  noteLanguageCorrection: call('settings:language-correction', 'code'),
  onChanged: subscription('settings:changed'),
};

export const platform = {
  capabilities: call('platform:capabilities'),
  openData: call('platform:open-data'),
  micAccess: call('platform:mic-access'),
  openMicSettings: call('platform:open-mic-settings'),
  launchAtLogin: call('platform:launch-at-login'),
  imeLanguages: call('platform:ime-languages'),
};

export const realtime = {
  get: call('realtime:get'),
  set: call('realtime:set', 'on'),
  onState: subscription('realtime:state'),
};

export const incognito = {
  get: call('incognito:get').typed<[], boolean>(),
  set: call('incognito:set', 'on').typed<[on: boolean], boolean>(),
  onState: subscription('incognito:state').typed<[on: boolean]>(),
};
