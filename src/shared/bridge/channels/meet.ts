// Channels of meetings and of Ask.
import type { AskActionRequest, AskActionResult, AskSendReply } from '../../ask/actions.ts';
import type {
  AskChat,
  AskChatSummary,
  AskReply,
  AskSourceView,
  AskStatus,
  AskTurn,
} from '../../ask/records.ts';
import type { OkResult } from '../../basics/errors.ts';
import { asNumber } from '../../basics/records.ts';
import type { Sayable } from '../../language/said.ts';
import type { LiveTranscript } from '../../meetings/live-transcript.ts';
import type { ConnectedChannels } from '../../meetings/follow-ups.ts';
import type { PeopleEntry, PersonDossier } from '../../meetings/people.ts';
import type { GlossaryEntry, Meeting, MeetingRule, Person, TaskDestination } from '../../meetings/records.ts';
import type { MeetChannel } from '../../meetings/segments.ts';
import type { RenameReply, WrapSpeaker } from '../../meetings/speakers.ts';
import type { MeetFusionStatus, MeetView, RosterPerson } from '../../meetings/view.ts';
import type { EnrolReply, VoiceprintStatus } from '../../meetings/voiceprint.ts';
import type {
  ActionReply,
  AssignAllReply,
  RecapRecipients,
  Wrap,
  WrapReply,
  WrapTask,
} from '../../meetings/wrap.ts';
import { call, ifAbsent, ifNullish, signal, subscription } from '../member.ts';

export const meet = {
  view: call('meet:view').typed<[], MeetView>(),
  onView: subscription('meet:view').typed<[view: MeetView]>(),
  start: call('meet:start').typed<[]>(),
  stop: call('meet:stop').typed<[], Wrap | null>(),
  pause: call('meet:pause', 'paused').typed<[paused: boolean]>(),
  decline: call('meet:decline', ifAbsent('scope', 'once')).typed<[scope: string], MeetView>(),
  cancel: call('meet:cancel').typed<[], MeetView>(),
  finishWriteUps: call('meet:finish-write-ups').typed<[]>(),
  setLanguage: call('meet:set-language', 'code').typed<[code: string], WrapReply>(),
  confirmRoster: call('meet:confirm-roster', 'roster').typed<[roster: RosterPerson[]], MeetView>(),
  dismissWhosHere: call('meet:dismiss-whos-here').typed<[], MeetView>(),
  namePerson: call('meet:name-person', 'name', 'label', 'role').typed<
    [name: string, label: string, role: string],
    MeetView
  >(),
  nameSpeech: call('meet:name-speech', 'audio', 'mimeType').typed<
    [audio: Uint8Array, mimeType: string],
    MeetView
  >(),
  startNotes: call('meet:start-notes').typed<[], OkResult<Sayable>>(),
  live: call('meet:live').typed<[], LiveTranscript>(),
  openLive: call('meet:live-open').typed<[], OkResult<Sayable>>(),
  liveThoughts: call('meet:live-thoughts', 'text').typed<[text: string], boolean>(),
  onLive: subscription('meet:live').typed<[transcript: LiveTranscript]>(),
  chunk: call(
    'meet:chunk',
    'audio',
    'mimeType',
    'channel',
    'offsetMs',
    'durationMs',
    ifNullish('voiceFeatures', null),
  ).typed<
    [
      audio: Uint8Array,
      mimeType: string,
      channel: MeetChannel,
      offsetMs: number,
      durationMs: number,
      samples: Float32Array | null,
    ]
  >(),
  captureStarted: call('meet:capture-started', 'systemAudio').typed<[systemAudio: boolean]>(),
  captureStopped: call('meet:capture-stopped').typed<[]>(),
  /** One of the two is gone, and the other goes on. */
  captureLost: call('meet:capture-lost', 'channel').typed<[channel: MeetChannel]>(),
  /** Another microphone took the place of one that was lost. */
  captureBack: call('meet:capture-back').typed<[]>(),
  captureFailed: call('meet:capture-failed', 'error').typed<[error: string]>(),
  onCaptureStart: subscription('meet:capture-start')
    .as((offsetMs, only): [offsetMs: number, only?: 'microphone'] =>
      only === 'microphone' ? [asNumber(offsetMs), only] : [asNumber(offsetMs)],
    )
    .typed<[offsetMs: number, only?: 'microphone']>(),
  onCaptureStop: signal('meet:capture-stop'),
  fusionStatus: call('meet:fusion-status').typed<[], MeetFusionStatus>(),
  wrap: call('meet:wrap').typed<[], Wrap | null>(),
  open: call('meet:open', 'meetingId').typed<[meetingId: string], Wrap | null>(),
  dismissWrap: call('meet:dismiss-wrap').typed<[]>(),
  meetings: call('meet:meetings').typed<[], Meeting[]>(),
  deleteMeeting: call('meet:delete', 'meetingId').typed<[meetingId: string], Meeting[]>(),
  answer: call('meet:answer', 'questionId', 'answer').typed<
    [questionId: string, answer: string],
    Wrap | null
  >(),
  answerSpeech: call('meet:answer-speech', 'audio', 'mimeType', 'questionId').typed<
    [audio: Uint8Array, mimeType: string, questionId?: string | null],
    Wrap | null
  >(),
  updateTask: call('meet:update-task', 'taskId', 'patch').typed<
    [taskId: string, patch: Partial<WrapTask>],
    Wrap | null
  >(),
  speakers: call('meet:speakers', 'meetingId').typed<[meetingId?: string | null], WrapSpeaker[]>(),
  renameSpeaker: call('meet:rename-speaker', 'speaker', 'newName', 'meetingId').typed<
    [speaker: string, newName: string, meetingId?: string | null],
    RenameReply
  >(),
  assign: call('meet:assign', 'taskId').typed<[taskId: string], ActionReply>(),
  /** Without a meeting, of the open one; so also below. */
  assignAll: call('meet:assign-all', 'meetingId').typed<[meetingId?: string], AssignAllReply>(),
  schedule: call('meet:schedule', 'taskId', 'date').typed<
    [taskId: string, date?: string | null],
    ActionReply
  >(),
  sendRecap: call('meet:send-recap', 'recipientAddresses', 'meetingId').typed<
    [recipientAddresses: string[], meetingId?: string],
    ActionReply
  >(),
  recapRecipients: call('meet:recap-recipients', 'meetingId').typed<[meetingId?: string], RecapRecipients>(),
  destinations: call('meet:destinations').typed<[], TaskDestination[]>(),
  setHandle: call('meet:set-handle', 'personId', 'channel', 'handle').typed<
    [personId: string, channel: string, handle: string],
    Person[]
  >(),
  followUp: call('meet:follow-up', 'meetingId', 'followUpId', ifNullish('repository', null)).typed<
    [meetingId: string, followUpId: string, repository: string | null],
    WrapReply
  >(),
  dismissFollowUp: call('meet:dismiss-follow-up', 'meetingId', 'followUpId').typed<
    [meetingId: string, followUpId: string],
    Wrap | null
  >(),
  firstParty: call('meet:first-party').typed<[], ConnectedChannels>(),
  chat: call('meet:chat', 'meetingId', 'question').typed<
    [meetingId: string, question: string],
    { ok: boolean; message: Sayable; chat: AskTurn[] }
  >(),
  clearChat: call('meet:clear-chat', 'meetingId').typed<[meetingId: string], AskTurn[]>(),
  summarise: call('meet:summarise', 'meetingId', 'summaryTemplate').typed<
    [meetingId: string, summaryTemplate: string],
    WrapReply
  >(),
  readSummary: call('meet:read-summary', 'meetingId').typed<[meetingId: string], OkResult<Sayable>>(),
  setThoughts: call('meet:set-thoughts', 'meetingId', 'text').typed<
    [meetingId: string, text: string],
    Wrap | null
  >(),
  people: call('meet:people').typed<[], Person[]>(),
  forgetPerson: call('meet:forget-person', 'personId').typed<[personId: string], Person[]>(),
  peopleList: call('meet:people-list').typed<[], PeopleEntry[]>(),
  person: call('meet:person', 'key').typed<[key: string], PersonDossier | null>(),
  glossary: call('meet:glossary').typed<[], GlossaryEntry[]>(),
  forgetPhrase: call('meet:forget-phrase', 'phraseId').typed<[phraseId: string], GlossaryEntry[]>(),
  rules: call('meet:rules').typed<[], MeetingRule[]>(),
  addRule: call('meet:add-rule', 'ruleText').typed<[ruleText: string], MeetingRule[]>(),
  toggleRule: call('meet:toggle-rule', 'ruleId', 'enabled').typed<
    [ruleId: string, enabled: boolean],
    MeetingRule[]
  >(),
  deleteRule: call('meet:delete-rule', 'ruleId').typed<[ruleId: string], MeetingRule[]>(),
  enrolVoice: call('meet:enrol-voice', 'samples').typed<[samples: Float32Array | number[]], EnrolReply>(),
  voiceprint: call('meet:voiceprint').typed<[], VoiceprintStatus>(),
  forgetVoiceprint: call('meet:forget-voiceprint').typed<[], VoiceprintStatus>(),
  ask: call('meet:ask', 'question', 'earlierTurns', 'requestId').typed<
    [question: string, earlierTurns: AskTurn[], requestId: string],
    AskReply
  >(),
  onAskProgress: subscription('meet:ask-progress').typed<[requestId: string, draft: string]>(),
  askChats: call('ask:chats', ifNullish('filter', '')).typed<[filter: string], AskChatSummary[]>(),
  askChat: call('ask:chat', 'chatId').typed<[chatId: string], AskChat | null>(),
  deleteAskChat: call('ask:delete-chat', 'chatId').typed<[chatId: string], AskChatSummary[]>(),
  askInChat: call('ask:send', 'chatId', 'question', 'requestId', ifAbsent('study', false)).typed<
    [chatId: string | null, question: string, requestId: string, study: boolean],
    AskSendReply
  >(),
  askAct: call('ask:act', 'request').typed<[request: AskActionRequest], AskActionResult>(),
  cancelAsk: call('ask:cancel', 'requestId').typed<[requestId: string], boolean>(),
  onAskStatus: subscription('ask:status').typed<[requestId: string, status: AskStatus]>(),
  onAskChatUpdated: subscription('ask:chat-updated').typed<[chatId: string]>(),
  dictateQuestion: call('ask:dictate', 'audio', 'mimeType').typed<
    [audio: Uint8Array, mimeType: string],
    { ok: boolean; text: string; reason?: Sayable }
  >(),
  askSource: call('ask:source', 'sourceReference').typed<[key: string], AskSourceView | null>(),
  openAskSource: call('ask:open-source', 'sourceReference').typed<[key: string], { ok: boolean }>(),
};
