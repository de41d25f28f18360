// Channels of the settings and of the platform, which every page reads.
import { call, subscription } from '../member.ts';

export const incognito = {
  get: call('incognito:get').typed<[], boolean>(),
  set: call('incognito:set', 'on').typed<[on: boolean], boolean>(),
  onState: subscription('incognito:state').typed<[on: boolean]>(),
};
