// Meetings: noticing a call, recording both sides, and keeping what was said.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { providersSaved } from '../../core/account/local-api/providers-now.ts';
import { wrapForExport } from '../../core/account/slots.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { getSettings } from '../../core/store/settings.ts';
import { onDateConfirmed } from '../../core/store/sure-date.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { spokenBranches } from '../../dictation/slots.ts';
import { meetingInMenus } from '../../shell/menus/menu-slots.ts';
import { meetingEntries, meetingNotesHost } from '../notes/slots.ts';
import { followCalendarMeetings } from './calendar/link.ts';
import { registerMeetHandlers } from './handlers.ts';
import { forgetMeetingNotes, notesFromMeetings } from './notebook/meeting-entries.ts';
import { notesHost, startMovingNotes, stopMovingNotes } from './notebook/notes-host.ts';
import { relayMeetView } from './session/relay.ts';
import { startMeeting } from './session/start.ts';
import { listUnlisted } from './session/so-far.ts';
import { forgetMeetState, isRecording } from './session/state.ts';
import { cancelMeeting, stopMeeting } from './session/stop.ts';
import { dropUnsaved } from './session/unsaved.ts';
import { followWatchSettings, stopMeetWatcher } from './session/watch.ts';
import { askNewProvider, stopWriteUps } from './session/write-up-again.ts';
import { wrapBuilder } from './slots.ts';
import { meetingBranch } from './spoken/meeting-branch.ts';
import { stopSpeakersWorker } from './speakers/speakers-worker.ts';
import { onMeetingsChanged } from './store/meet-index.ts';
import { pruneMeetings } from './store/meetings.ts';
import { loadWrap } from './store/wrap-file.ts';
import { shutdownDiarizer } from './voices/host/diariser.ts';
import { buildWrap } from './wraps/build-wrap.ts';

export { finishWriteUps } from './session/write-up-again.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerMeetings(): Unsubscribe {
  const undos = [
    ...registerMeetHandlers(),
    relayMeetView(),
    activities.fill('meeting', isRecording),
    spokenBranches.fill('meeting', meetingBranch),
    meetingInMenus.fill({
      isRecording,
      start: () => startMeeting(),
      stop: (reason) => void stopMeeting(reason),
      discard: () => void cancelMeeting(),
    }),
    settingsEffects.fill('calendarMeetings', ({ meet }) =>
      followCalendarMeetings(meet.calendarMeetings === true),
    ),
    settingsEffects.fill('meetingWatcher', followWatchSettings),
    wrapBuilder.fill(buildWrap),
    onDateConfirmed(pruneOldMeetings),
    providersSaved.on(() => void askNewProvider()),
    meetingEntries.fill(notesFromMeetings),
    onMeetingsChanged(() => toMainWindow('notes:changed')),
    meetingNotesHost.fill(notesHost),
    wrapForExport.fill(loadWrap),
  ];
  return combinedUndo(undos);
}

/** A date that is in doubt deletes nothing; `registerMeetings` has it done once the date is confirmed. */
function pruneOldMeetings(): void {
  pruneMeetings(getSettings().meet.retentionDays ?? 0);
}

export function startMeetings(): void {
  const settings = getSettings();
  listUnlisted();
  pruneOldMeetings();
  followWatchSettings(settings);
  followCalendarMeetings(settings.meet.calendarMeetings === true);
  startMovingNotes();
}

/** Of a meeting that is still being recorded, or is being written up, the transcript is stored for the next start. */
export function stopMeetings(): void {
  stopMeetWatcher();
  stopMovingNotes();
  followCalendarMeetings(false);
  if (isRecording()) void stopMeeting('the app is quitting', { discard: true, forLater: true });
  stopWriteUps();
  dropUnsaved();
  shutdownDiarizer();
  stopSpeakersWorker();
  forgetMeetState();
  forgetMeetingNotes();
}
