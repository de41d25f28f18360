// The small windows, by their whole route. Every other route is the main window.
import { isOneOf } from '../../shared/basics/records.ts';
import type { ViewLoader } from '../kit/layout/deferred.tsx';

/** `language`: wrapped in `SmallWindowLanguage`. `transparent`: only its own shapes show on the desktop. */
const WINDOW_TRAITS = {
  overlay: { language: false, transparent: true },
  alarm: { language: false, transparent: false },
  learn: { language: true, transparent: true },
  'meet-live': { language: true, transparent: false },
  pill: { language: true, transparent: true },
  notch: { language: true, transparent: true },
  sessions: { language: true, transparent: true },
  clipboard: { language: true, transparent: true },
  'language-panel': { language: false, transparent: true },
  feedback: { language: false, transparent: true },
  history: { language: false, transparent: true },
  fix: { language: false, transparent: true },
  recorder: { language: false, transparent: false },
  wake: { language: false, transparent: false },
  'song-listen': { language: false, transparent: false },
  'song-circle': { language: false, transparent: true },
  watch: { language: true, transparent: false },
};

type WindowRoute = keyof typeof WINDOW_TRAITS;

/** One row for each window that is built. */
export const WINDOW_VIEWS: Partial<Record<WindowRoute, ViewLoader>> = {
  feedback: async () => (await import('../general/feedback/card/feedback-window.tsx')).FeedbackWindow,
  fix: async () => (await import('../dictation/fix-chip/fix-chip-window.tsx')).FixChipWindow,
  overlay: async () => (await import('../agent/overlay/overlay-window.tsx')).OverlayWindow,
  pill: async () => (await import('../dictation/bar/pill-window.tsx')).PillWindow,
  notch: async () => (await import('../agent/card/agent-card-window.tsx')).AgentCardWindow,
  sessions: async () => (await import('../agent/sessions/sessions-window.tsx')).SessionsWindow,
  history: async () => (await import('../agent/sessions/past-sessions-button.tsx')).PastSessionsButton,
  wake: async () => (await import('../dictation/wake/wake-listener-window.tsx')).WakeListenerWindow,
  'song-listen': async () => (await import('../studio/song/song-listen-window.tsx')).SongListenWindow,
  'song-circle': async () => (await import('../studio/song/song-circle-window.tsx')).SongCircleWindow,
  clipboard: async () => (await import('../dictation/clipboard/clipboard-window.tsx')).ClipboardWindow,
  'language-panel': async () =>
    (await import('../dictation/language-picker/language-picker-window.tsx')).LanguagePickerWindow,
};

function isWindowRoute(route: string): route is WindowRoute {
  return isOneOf(route, Object.keys(WINDOW_TRAITS));
}

export function smallWindowFor(route: string) {
  if (!isWindowRoute(route)) return undefined;
  const loader = WINDOW_VIEWS[route];
  return loader && { ...WINDOW_TRAITS[route], loader };
}
