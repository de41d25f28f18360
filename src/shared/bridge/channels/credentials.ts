// Channels of the credential vault and the saved site logins.
import { call } from '../member.ts';

const logins = {
  list: call('agent:logins'),
  save: call('agent:login-save', 'login'),
  forget: call('agent:login-forget', 'loginId'),
  sealed: call('agent:logins-sealed'),
};

export const credentials = {
  diagnostics: call('credentials:diagnostics'),
  reset: call('credentials:reset'),
  list: call('credentials:list'),
  get: call('credentials:get', 'credentialId'),
  audit: call('credentials:audit', 'credentialId'),
  forOrigin: call('credentials:for-origin', 'origin'),
  use: call('credentials:use', 'request'),
  create: call('credentials:create', 'credential'),
  update: call('credentials:update', 'credentialId', 'patch'),
  delete: call('credentials:delete', 'credentialId'),
  canUse: call('credentials:can-use', 'credentialId', 'field', 'origin', 'action'),
  getDefault: call('credentials:get-default', 'credentialType'),
  setDefault: call('credentials:set-default', 'credentialId', 'credentialType'),
  sealed: call('credentials:sealed'),
  scan: call('credentials:scan', 'text'),
  keepDetected: call('credentials:keep-detected', 'request'),
  logins,
};
