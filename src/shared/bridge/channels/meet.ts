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
import type { LiveTranscript } from '../../meetings/live-transcript.ts';
import type { GlossaryEntry, Meeting, Person } from '../../meetings/records.ts';
import type { MeetChannel } from '../../meetings/segments.ts';
import type { RenameReply, WrapSpeaker } from '../../meetings/speakers.ts';
import type { MeetView, RosterPerson } from '../../meetings/view.ts';
import type { EnrolReply, VoiceprintStatus } from '../../meetings/voiceprint.ts';
import type { LanguageReply, Wrap } from '../../meetings/wrap.ts';
import { call, ifAbsent, ifNullish, signal, subscription } from '../member.ts';

export const meet = {
  view: call('meet:view').typed<[], MeetView>(),
  onView: subscription('meet:view').typed<[view: MeetView]>(),
  start: call('meet:start').typed<[]>(),
  stop: call('meet:stop').typed<[], Wrap | null>(),
  pause: call('meet:pause', 'paused').typed<[paused: boolean]>(),
  decline: call('meet:decline', ifAbsent('scope', 'once')).typed<[scope: string], MeetView>(),
  cancel: call('meet:cancel').typed<[], MeetView>(),
  setLanguage: call('meet:set-language', 'code').typed<[code: string], LanguageReply>(),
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
  startNotes: call('meet:start-notes'),
  live: call('meet:live').typed<[], LiveTranscript>(),
  openLive: call('meet:live-open').typed<[], OkResult>(),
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
  captureFailed: call('meet:capture-failed', 'error').typed<[error: string]>(),
  onCaptureStart: subscription('meet:capture-start')
    .as((offsetMs) => [asNumber(offsetMs)])
    .typed<[offsetMs: number]>(),
  onCaptureStop: signal('meet:capture-stop'),
  fusionStatus: call('meet:fusion-status'),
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
  updateTask: call('meet:update-task', 'taskId', 'patch'),
  speakers: call('meet:speakers', 'meetingId').typed<[meetingId?: string | null], WrapSpeaker[]>(),
  renameSpeaker: call('meet:rename-speaker', 'speaker', 'newName', 'meetingId').typed<
    [speaker: string, newName: string, meetingId?: string | null],
    RenameReply
  >(),
  assign: call('meet:assign', 'taskId'),
  assignAll: call('meet:assign-all'),
  schedule: call('meet:schedule', 'taskId', 'date'),
  sendRecap: call('meet:send-recap', 'recipientAddresses'),
  recapRecipients: call('meet:recap-recipients'),
  destinations: call('meet:destinations'),
  setHandle: call('meet:set-handle', 'personId', 'channel', 'handle'),
  followUp: call('meet:follow-up', 'meetingId', 'followUpId', ifNullish('repository', null)),
  dismissFollowUp: call('meet:dismiss-follow-up', 'meetingId', 'followUpId'),
  firstParty: call('meet:first-party'),
  chat: call('meet:chat', 'meetingId', 'question').typed<
    [meetingId: string, question: string],
    { ok: boolean; message: string; chat: AskTurn[] }
  >(),
  clearChat: call('meet:clear-chat', 'meetingId').typed<[meetingId: string], AskTurn[]>(),
  summarise: call('meet:summarise', 'meetingId', 'summaryTemplate'),
  readSummary: call('meet:read-summary', 'meetingId'),
  setThoughts: call('meet:set-thoughts', 'meetingId', 'text'),
  people: call('meet:people').typed<[], Person[]>(),
  forgetPerson: call('meet:forget-person', 'personId').typed<[personId: string], Person[]>(),
  peopleList: call('meet:people-list'),
  person: call('meet:person', 'personId'),
  glossary: call('meet:glossary').typed<[], GlossaryEntry[]>(),
  forgetPhrase: call('meet:forget-phrase', 'phraseId').typed<[phraseId: string], GlossaryEntry[]>(),
  rules: call('meet:rules'),
  addRule: call('meet:add-rule', 'ruleText'),
  toggleRule: call('meet:toggle-rule', 'ruleId', 'enabled'),
  deleteRule: call('meet:delete-rule', 'ruleId'),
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
    { ok: boolean; text: string }
  >(),
  askSource: call('ask:source', 'sourceReference').typed<[key: string], AskSourceView | null>(),
  openAskSource: call('ask:open-source', 'sourceReference').typed<[key: string], { ok: boolean }>(),
};
