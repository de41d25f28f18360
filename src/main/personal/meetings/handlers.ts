// What the pages ask of meetings.
import { SaidError } from '../../../shared/basics/failures.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import {
  asCount,
  asList,
  asNumber,
  asString,
  asTrimmed,
  requireString,
} from '../../../shared/basics/records.ts';
import { type MeetView, normaliseRoster } from '../../../shared/meetings/view.ts';
import type { Wrap } from '../../../shared/meetings/wrap.ts';
import { handle } from '../../core/bridge/handle.ts';
import { logger } from '../../core/log/logger.ts';
import { inTime } from '../../core/store/atomic-file.ts';
import { privacyScoped, readOnlyInIncognito } from '../../core/store/incognito.ts';
import { saveMeetingNotes } from '../notes/notebook/meeting-notes.ts';
import { handleActions } from './actions/handlers.ts';
import { handlePeople } from './people/handlers.ts';
import { renameInMeeting } from './people/rename-in-meeting.ts';
import { speakersIn } from './people/speakers-in.ts';
import { handleRules } from './rules/handlers.ts';
import { answerQuestion } from './session/answer.ts';
import { ingestChunk } from './session/ingest.ts';
import { liveTranscript, setLiveThoughts } from './session/live-transcript.ts';
import {
  currentWrap,
  dismissWrap,
  forgetWrap,
  openWrap,
  WRAPS_READ_ONLY,
  wrapFor,
} from './session/open-wrap.ts';
import { captureBack, captureFailed, captureLost, captureStarted } from './session/recorder-reports.ts';
import { pauseMeeting, startMeeting } from './session/start.ts';
import { isRecording, meetState, meetView } from './session/state.ts';
import { DELETED_LATER } from './session/deletion.ts';
import { cancelMeeting, stopMeeting } from './session/stop.ts';
import { setMeetingLanguage } from './session/transcribe-again.ts';
import { finishWriteUps } from './session/write-up-again.ts';
import { declineMeeting } from './session/watch.ts';
import { confirmRoster, dismissWhosHere, namePerson } from './session/who-is-here.ts';
import { parseIntroduction } from './spoken/introduction.ts';
import { wordsOfClip } from './spoken/short-clip.ts';
import { deleteMeeting, listMeetings } from './store/meetings.ts';
import { deleteGlossary, deletePerson, listGlossary, listPeople } from './store/people.ts';
import { enrolVoice } from './voices/voiceprint/enrol.ts';
import { forgetVoiceprint, voiceprintStatus } from './voices/voiceprint/voiceprint.ts';
import { openLivePanel } from './windows/live-window.ts';
import { handleWrapTexts } from './wraps/handlers.ts';
import { recorderStopped } from './windows/recorder-window.ts';

/** "That's Dana, our designer" names whoever the call calls Dana, or else the first stranger in it. */
async function nameAloud(audio: Uint8Array, mimeType: string): Promise<MeetView> {
  const words = await wordsOfClip(audio, asString(mimeType), 'the introduction');
  const introduction = parseIntroduction(words);
  if (introduction) {
    const { displayName, realName, role } = introduction;
    const stranger = meetView().roster.find(({ source }) => source === 'new');
    namePerson(displayName || stranger?.name || realName, realName, role);
  } else logger('meet').info(`heard ${words.length} characters, but could not read a name out of them`);
  return meetView();
}

/** The dictation bar and the card steer the meeting. */
function handleControls(): Unsubscribe[] {
  return [
    handle('meet:view', meetView),
    handle('meet:start', () => startMeeting()),
    handle('meet:stop', () => stopMeeting('the user stopped it')),
    handle('meet:pause', (paused) => pauseMeeting(paused === true)),
    handle('meet:cancel', async () => {
      await cancelMeeting();
      return meetView();
    }),
    handle('meet:decline', (scope) => {
      if (isRecording()) return meetView();
      return declineMeeting(scope === 'always' ? 'always' : 'once');
    }),
    handle(
      'meet:finish-write-ups',
      readOnlyInIncognito(WRAPS_READ_ONLY, () => finishWriteUps()),
    ),
    handle('meet:set-language', (code) =>
      privacyScoped(setMeetingLanguage)(requireString(code, 'A language')),
    ),
    handle('meet:confirm-roster', (roster) => confirmRoster(normaliseRoster(roster))),
    handle('meet:dismiss-whos-here', dismissWhosHere),
    handle('meet:name-speech', nameAloud),
    handle('meet:name-person', (name, label, role) => {
      const [shown, real] = [asTrimmed(name), asTrimmed(label)];
      if (shown || real) namePerson(shown, real, asString(role));
      return meetView();
    }),
  ];
}

function handleRecorder(): Unsubscribe[] {
  return [
    handle('meet:chunk', (audio, mimeType, channel, offsetMs, durationMs, samples) => {
      if (!(audio instanceof Uint8Array)) throw new TypeError('A recording must be bytes.');
      const heardOn = channel === 'system' ? 'system' : 'mic';
      const voice = samples instanceof Float32Array ? samples : null;
      ingestChunk(audio, asString(mimeType), heardOn, asCount(offsetMs), asCount(durationMs), voice);
    }),
    handle('meet:capture-started', (systemAudio) => captureStarted(systemAudio === true)),
    handle('meet:capture-stopped', recorderStopped),
    handle('meet:capture-lost', (channel) => captureLost(channel === 'system' ? 'system' : 'mic')),
    handle('meet:capture-back', captureBack),
    handle('meet:capture-failed', (error) => captureFailed(asString(error, 'The recording failed.'))),
  ];
}

async function answerAloud(
  audio: Uint8Array,
  mimeType: string,
  questionId: string | null | undefined,
): Promise<Wrap | null> {
  if (!currentWrap()) return null;
  const words = await wordsOfClip(audio, asString(mimeType), 'the answer');
  // It may have changed while the words were transcribed.
  const wrap = currentWrap();
  const asked = questionId || wrap?.questions.find(({ answer }) => answer === null)?.id;
  return wrap && words && asked ? answerQuestion(wrap, asked, words) : wrap;
}

function handleWraps(): Unsubscribe[] {
  return [
    handle('meet:wrap', currentWrap),
    handle('meet:open', (meetingId) => inTime(async () => openWrap(asString(meetingId)))),
    handle('meet:dismiss-wrap', dismissWrap),
    handle('meet:meetings', listMeetings),
    handle('meet:delete', (meetingId) => {
      const isWritten = deleteMeeting(requireString(meetingId, 'A meeting'));
      forgetWrap(meetingId);
      if (!isWritten) throw new SaidError(DELETED_LATER);
      return listMeetings();
    }),
    handle(
      'meet:answer',
      readOnlyInIncognito(
        WRAPS_READ_ONLY,
        privacyScoped((questionId: string, answer: string) => {
          const wrap = currentWrap();
          return wrap && answerQuestion(wrap, asString(questionId), requireString(answer, 'An answer'));
        }),
      ),
    ),
    handle('meet:answer-speech', readOnlyInIncognito(WRAPS_READ_ONLY, privacyScoped(answerAloud))),
    handle('meet:people', listPeople),
    handle('meet:forget-person', (personId) => deletePerson(asString(personId))),
    handle('meet:glossary', listGlossary),
    handle('meet:forget-phrase', (phraseId) => deleteGlossary(asString(phraseId))),
  ];
}

function handleSpeakers(): Unsubscribe[] {
  return [
    handle('meet:speakers', (meetingId) => {
      const wrap = wrapFor(asString(meetingId));
      return wrap ? speakersIn(wrap) : [];
    }),
    handle(
      'meet:rename-speaker',
      privacyScoped((speaker: string, newName: string, meetingId?: string | null) =>
        renameInMeeting(asString(speaker), requireString(newName, 'A name'), asString(meetingId) || null),
      ),
    ),
    handle('meet:enrol-voice', (samples) =>
      privacyScoped(enrolVoice)(
        samples instanceof Float32Array
          ? samples
          : Float32Array.from(asList(samples), (value) => asNumber(value)),
      ),
    ),
    handle('meet:voiceprint', voiceprintStatus),
    handle('meet:forget-voiceprint', forgetVoiceprint),
  ];
}

function takeThoughts(text: string): boolean {
  const { live } = meetState();
  const taken = setLiveThoughts(text);
  if (live && isRecording()) saveMeetingNotes(live, text);
  return taken;
}

function handleLiveWindow(): Unsubscribe[] {
  return [
    handle('meet:live', liveTranscript),
    handle('meet:live-open', openLivePanel),
    handle('meet:live-thoughts', (text) => takeThoughts(requireString(text, 'Notes'))),
  ];
}

export function registerMeetHandlers(): Unsubscribe[] {
  return [
    ...handleControls(),
    ...handleRecorder(),
    ...handleWraps(),
    ...handleSpeakers(),
    ...handleLiveWindow(),
    ...handleActions(),
    ...handleRules(),
    ...handlePeople(),
    ...handleWrapTexts(),
  ];
}
