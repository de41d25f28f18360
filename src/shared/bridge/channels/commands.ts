// Channels of voice commands, spoken routines, the wake word and the fix chip.
import { call, ifNullish, send, subscription } from '../member.ts';

const routines = {
  list: call('routines:list'),
  add: call('routines:add', 'routine'),
  edit: call('routines:edit', 'routineId', 'routine'),
  delete: call('routines:delete', 'routineId'),
  test: call('routines:test', 'routineId', ifNullish('options', {})),
};

export const voiceShortcuts = {
  list: call('shortcuts:list'),
  add: call('shortcuts:add', 'voiceCommand'),
  edit: call('shortcuts:edit', 'commandId', 'voiceCommand'),
  delete: call('shortcuts:delete', 'commandId'),
  test: call('shortcuts:test', 'commandId', ifNullish('options', {})),
  migration: call('shortcuts:migration'),
  dismissMigration: call('shortcuts:migration-dismiss'),
  routines,
};

export const wake = {
  hop: send('wake:hop', 'samples'),
  audible: send('wake:audible', 'ms'),
  status: call('wake:status'),
};

export const fix = {
  run: call('fix:run'),
  onState: subscription('fix:state'),
};
