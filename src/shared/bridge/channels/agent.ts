// Channels of the agent: runs, listening, speech, and what it keeps.
import type { LearnedView } from '../../agent/skills/learned-view.ts';
import type { CodingToolView } from '../../agent/coding-tool.ts';
import type { KeptRequest, ListenRequest, PlaybackCommand } from '../../agent/listening.ts';
import type { PastedFile } from '../../agent/pasted-file.ts';
import type { ResumableRun, VoiceNote } from '../../agent/run-record.ts';
import type { ListedRoutine, RoutineChange } from '../../agent/routines/routine.ts';
import type { RunRow } from '../../agent/run-row.ts';
import type { AgentDesk } from '../../agent/run.ts';
import type { ApprovalLevel } from '../../agent/safety/approval-levels.ts';
import type { AgentScopes } from '../../agent/safety/scopes.ts';
import type { SavedEntry } from '../../agent/time-saved/saved.ts';
import type { AnswerRoute, JobWatchEvent, JobWatchView } from '../../agent/tasks/coding-watch.ts';
import type { OkResult } from '../../basics/errors.ts';
import { type Sayable } from '../../language/said.ts';
import type { Settings } from '../../settings/settings.ts';
import type { SpareVoice, VoiceStatus } from '../../speech/voice-status.ts';
import type { McpServerStatus } from '../../mcp/view.ts';
import type { LifeView, MemoryFactView } from '../../memory/fact-view.ts';
import type { DemoRefusal } from '../../onboarding/demo-jobs.ts';
import { call, ifAbsent, pathForFile, subscription } from '../member.ts';
import { credentials } from './credentials.ts';
import { taskState } from './jobs.ts';

const codingJobs = {
  list: call('codewatch:list').typed<[], JobWatchView[]>(),
  answer: call('codewatch:answer', 'jobId', 'answer').typed<
    [jobId: string, answer: string],
    { ok: boolean; how: AnswerRoute }
  >(),
  onEvent: subscription('codewatch:event').typed<[event: JobWatchEvent]>(),
};

const tasks = {
  list: call('agent:tasks').typed<[], ListedRoutine[]>(),
  save: call('agent:task-save', 'task').typed<[task: RoutineChange], ListedRoutine[]>(),
  delete: call('agent:task-delete', 'taskId').typed<[taskId: string], ListedRoutine[]>(),
  run: call('agent:task-run', 'taskId').typed<[taskId: string], void>(),
  onChange: subscription('agent:tasks-changed').typed<[]>(),
};

const agentMemory = {
  list: call('agent:memory').typed<[], MemoryFactView[]>(),
  add: call('agent:memory-add', 'text').typed<[text: string], MemoryFactView[]>(),
  correct: call('agent:memory-correct', 'factId', 'text').typed<
    [id: string, text: string],
    MemoryFactView[]
  >(),
  forget: call('agent:memory-forget', 'factId').typed<[id: string], MemoryFactView[]>(),
  restore: call('agent:memory-restore', 'factId').typed<[id: string], MemoryFactView[]>(),
  lives: call('agent:memory-lives').typed<[], LifeView[]>(),
  move: call('agent:memory-move', 'section', 'lifeContext').typed<
    [section: string, life: string],
    MemoryFactView[]
  >(),
};

const learned = {
  list: call('agent:learned').typed<[], LearnedView>(),
  forget: call('agent:learned-forget', 'learnedItemId').typed<[id: string], LearnedView>(),
};

const mcp = {
  status: call('agent:mcp-status').typed<[], McpServerStatus[]>(),
  reload: call('agent:mcp-reload').typed<[], McpServerStatus[]>(),
};

export const agent = {
  desk: call('agent:desk').typed<[], AgentDesk>(),
  /** The limits of a named agent cross only with a task for one. */
  start: call('agent:start', 'task', 'approval', 'agentLimits')
    .from((_page, task: string, approval?: ApprovalLevel | null, agentLimits?: AgentScopes) => [
      task,
      approval ?? null,
      ...(agentLimits ? [agentLimits] : []),
    ])
    .typed<[task: string, approval?: ApprovalLevel | null, agentLimits?: AgentScopes]>(),
  pathForFile,
  savePasted: call('agent:save-pasted', 'name', 'mimeType', 'bytes').typed<
    [name: string, mimeType: string, bytes: Uint8Array | ArrayBuffer],
    PastedFile
  >(),
  withFiles: call('agent:start-with-files', 'task', 'filePaths').typed<
    [task: string, paths: readonly string[]],
    string
  >(),
  startDemo: call('agent:start-demo', 'demoId').typed<[demoId: string], DemoRefusal | null>(),
  speech: call('agent:speech', 'audio', 'mimeType', 'replyTo', 'durationMs', 'speechHeard', 'speechMs').typed<
    [
      audio: Uint8Array,
      mimeType: string,
      replyTo: string | null,
      durationMs: number,
      heardSpeech: boolean,
      /** From the first word to the end. */
      speechMs?: number,
    ]
  >(),
  /** Spoken requests that could not be transcribed yet, newest first. */
  keptSpeech: call('agent:kept-speech').typed<[], KeptRequest[]>(),
  trySpeechAgain: call('agent:try-speech-again', 'id').typed<[id: string], void>(),
  dismissSpeech: call('agent:dismiss-speech', 'id').typed<[id: string], void>(),
  confirm: call('agent:confirm', 'confirmationId', 'approved', 'choice').typed<
    [confirmationId: string, approved: boolean, editedText?: string],
    void
  >(),
  answer: call('agent:answer', 'runId', 'answer').typed<[runId: string, answer: string], void>(),
  message: call('agent:message', 'runId', 'text').typed<[runId: string, text: string], boolean>(),
  listen: call('agent:listen-for', 'runId').typed<[runId?: string | null]>(),
  keyTrace: call('agent:key-trace').typed<[], { events: number; text: string }>(),
  resumable: call('agent:resumable').typed<[], ResumableRun[]>(),
  resume: call('agent:resume', 'runId').typed<[runId: string], boolean>(),
  onResumable: subscription('agent:resumable').typed<[runs: ResumableRun[]]>(),
  onFollowUp: subscription('agent:follow-up').typed<[runId: string]>(),
  /** `trouble` is shown on the card. */
  heardNothing: call('agent:heard-nothing', 'trouble').typed<[trouble?: string]>(),
  partial: call('agent:partial', 'audio', 'mimeType').typed<[audio: Uint8Array, mimeType: string]>(),
  cancel: call('agent:cancel', 'runId').typed<[runId?: string | null], void>(),
  codingTools: call('agent:coding-tools', 'fresh').typed<[fresh?: boolean], CodingToolView[]>(),
  showTerminal: call('agent:terminal-show', 'jobId').typed<[jobId: string], boolean>(),
  stopTerminal: call('agent:terminal-stop', 'jobId').typed<[jobId: string], boolean>(),
  dismiss: call('agent:dismiss', 'runId').typed<[runId?: string | null], void>(),
  warmVoice: call('agent:warm-voice').typed<[], OkResult<Sayable>>(),
  voiceStatus: call('agent:voice-status').typed<[], VoiceStatus>(),
  spareVoices: call('agent:spare-voices').typed<[], SpareVoice[]>(),
  /** Answers those that are left. */
  removeVoice: call('agent:remove-voice', 'language').typed<[language: string], SpareVoice[]>(),
  previewVoice: call('agent:preview-voice', 'voiceId').typed<[voiceId: string], OkResult<Sayable>>(),
  onVoiceProgress: subscription('agent:voice-progress').typed<[text: Sayable]>(),
  runs: call('agent:runs').typed<[], RunRow[]>(),
  made: call('agent:made', 'runId').typed<[runId: string], string[]>(),
  voiceNote: call('agent:voice-note', 'runId').typed<[runId: string], VoiceNote | null>(),
  openMade: call('agent:open-made', 'runId', 'file', ifAbsent('reveal', false)).typed<
    [runId: string, name: string, reveal: boolean],
    boolean
  >(),
  saved: call('agent:saved').typed<[], SavedEntry[]>(),
  onDesk: subscription('agent:desk').typed<[desk: AgentDesk]>(),
  onHearing: subscription('agent:hearing').typed<[line: Sayable]>(),
  onKeptSpeech: subscription('agent:kept-speech-changed').typed<[requests: KeptRequest[]]>(),
  onListen: subscription('agent:listen').typed<[request: ListenRequest]>(),
  onStopListening: subscription('agent:stop-listening')
    .as((dropped) => [dropped === true])
    .typed<[discard?: boolean]>(),
  onAudio: subscription('agent:audio').typed<[wavBase64: string]>(),
  onPlayback: subscription('agent:playback').typed<[command: PlaybackCommand]>(),
  hush: call('agent:hush').typed<[]>(),
  setSpeechRate: call('agent:speech-rate', 'rate').typed<[rate: number], number>(),
  setSpeechDetail: call('agent:speech-detail', 'detail').typed<
    [detail: Settings['agentVoiceDetail']],
    Settings['agentVoiceDetail']
  >(),
  codingJobs,
  tasks,
  memory: agentMemory,
  learned,
  credentials,
  mcp,
  taskState,
};
