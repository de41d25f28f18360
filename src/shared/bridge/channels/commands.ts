// Channels of voice commands, spoken routines, the wake word and the fix chip.
import type { FixState } from '../../commands/fix-state.ts';
import type {
  AgentRoutine,
  RoutineDraft,
  SaveReply,
  TestReply,
  VoiceCommandDraft,
  VoiceShortcut,
} from '../../commands/voice-shortcuts.ts';
import type { VoiceMigration } from '../../data/app-data.ts';
import type { WakeStatus } from '../../wake/wake.ts';
import { call, ifNullish, send, subscription } from '../member.ts';

type SavedRoutines = SaveReply<{ routines: AgentRoutine[] }>;
type SavedCommands = SaveReply<{ shortcuts: VoiceShortcut[] }>;
type TestArguments = [id: string, options: { tail?: string }];

const routines = {
  list: call('routines:list').typed<[], AgentRoutine[]>(),
  add: call('routines:add', 'routine').typed<[draft: RoutineDraft], SavedRoutines>(),
  edit: call('routines:edit', 'routineId', 'routine').typed<
    [id: string, draft: RoutineDraft],
    SavedRoutines
  >(),
  delete: call('routines:delete', 'routineId').typed<[id: string], AgentRoutine[]>(),
  test: call('routines:test', 'routineId', ifNullish('options', {})).typed<TestArguments, TestReply>(),
};

export const voiceShortcuts = {
  list: call('shortcuts:list').typed<[], VoiceShortcut[]>(),
  add: call('shortcuts:add', 'voiceCommand').typed<[draft: VoiceCommandDraft], SavedCommands>(),
  edit: call('shortcuts:edit', 'commandId', 'voiceCommand').typed<
    [id: string, draft: VoiceCommandDraft],
    SavedCommands
  >(),
  delete: call('shortcuts:delete', 'commandId').typed<[id: string], VoiceShortcut[]>(),
  test: call('shortcuts:test', 'commandId', ifNullish('options', {})).typed<TestArguments, TestReply>(),
  migration: call('shortcuts:migration').typed<[], VoiceMigration | null>(),
  dismissMigration: call('shortcuts:migration-dismiss').typed<[], null>(),
  routines,
};

export const wake = {
  hop: send('wake:hop', 'samples').typed<[samples: Float32Array]>(),
  audible: send('wake:audible', 'ms').typed<[ms: number]>(),
  status: call('wake:status').typed<[], WakeStatus>(),
};

export const fix = {
  run: call('fix:run').typed<[], void>(),
  onState: subscription('fix:state').typed<[state: FixState]>(),
};
