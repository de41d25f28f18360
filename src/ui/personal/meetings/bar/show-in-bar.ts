// Lends the dictation bar to meetings.
import { meetingBar } from '../../../dictation/bar/meeting-takeover.tsx';
import { useMeetView } from '../use-meet-view.ts';
import { MeetPromptBar } from './meet-prompt-bar.tsx';

export function showMeetingInBar(): void {
  if (meetingBar.isEmpty) meetingBar.fill({ useMeetView, MeetPromptBar });
}
