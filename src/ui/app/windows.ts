// The small windows, by their whole route. Every other route is the main window.
import type { WindowViews } from '../shell/views.ts';

export const WINDOW_VIEWS: WindowViews = {
  alarm: async () => (await import('../personal/notes/alarm/alarm-window.tsx')).AlarmWindow,
  feedback: async () => (await import('../general/feedback/card/feedback-window.tsx')).FeedbackWindow,
  fix: async () => (await import('../dictation/fix-chip/fix-chip-window.tsx')).FixChipWindow,
  overlay: async () => (await import('../agent/overlay/overlay-window.tsx')).OverlayWindow,
  pill: async () => {
    (await import('../personal/meetings/bar/show-in-bar.ts')).showMeetingInBar();
    return (await import('../dictation/bar/pill-window.tsx')).PillWindow;
  },
  notch: async () => {
    (await import('../personal/meetings/roster/show-in-card.ts')).showMeetingInCard();
    (await import('../agent/coding/show-in-card.ts')).showTerminalsInCard();
    (await import('../studio/video/show-in-card.ts')).showVideoInCard();
    return (await import('../agent/card/agent-card-window.tsx')).AgentCardWindow;
  },
  recorder: async () =>
    (await import('../personal/meetings/recorder/meet-recorder-window.tsx')).MeetRecorderWindow,
  'meet-live': async () =>
    (await import('../personal/meetings/live/live-transcript-window.tsx')).LiveTranscriptWindow,
  learn: async () => (await import('../agent/skills/learn/learn-window.tsx')).LearnReviewWindow,
  sessions: async () => (await import('../agent/sessions/sessions-window.tsx')).SessionsWindow,
  history: async () => (await import('../agent/sessions/past-sessions-button.tsx')).PastSessionsButton,
  wake: async () => (await import('../dictation/wake/wake-listener-window.tsx')).WakeListenerWindow,
  'song-listen': async () => (await import('../studio/song/song-listen-window.tsx')).SongListenWindow,
  'song-circle': async () => (await import('../studio/song/song-circle-window.tsx')).SongCircleWindow,
  clipboard: async () => (await import('../dictation/clipboard/clipboard-window.tsx')).ClipboardWindow,
  watch: async () => (await import('../agent/watch/watch-window.tsx')).WatchWindow,
  'language-panel': async () =>
    (await import('../dictation/language-picker/language-picker-window.tsx')).LanguagePickerWindow,
};
