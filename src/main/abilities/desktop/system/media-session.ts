// Reads and steers whatever is playing: through the Windows media session, or blindly with the media keys.
import { asString, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { encodeHelperArg } from '../../../core/win32/commands.ts';
import { query } from '../../../core/win32/helper.ts';
import { pressKeys } from '../../../core/win32/keys.ts';

export const MEDIA_ACTIONS = [
  'play',
  'pause',
  'toggle',
  'next',
  'previous',
  'stop',
  'volumeup',
  'volumedown',
  'mute',
  'unmute',
] as const;
export type MediaAction = (typeof MEDIA_ACTIONS)[number];

const KEY_FOR: Record<MediaAction, string | null> = {
  play: 'mediaplaypause',
  pause: 'mediaplaypause',
  toggle: 'mediaplaypause',
  next: 'medianext',
  previous: 'mediaprev',
  stop: 'mediastop',
  volumeup: 'volumeup',
  volumedown: 'volumedown',
  mute: 'volumemute',
  // The mute key toggles, and nothing here knows which way.
  unmute: null,
};

const VOLUME_STEPS = 5;
const STATUS_TIMEOUT_MS = 5000;

export interface MediaSession {
  app: string;
  title: string;
  artist: string;
  /** "playing", "paused" and so on. */
  status: string;
}

export interface MediaControlResult {
  ok: boolean;
  /** The media session carried it out and reported back. */
  verified: boolean;
  action: MediaAction;
  via: 'session' | 'mediakey' | 'none';
  before?: MediaSession | null;
  after?: MediaSession | null;
  volume?: number | null;
  muted?: boolean | null;
  error?: string;
}

const isVolumeAction = (action: MediaAction) => action === 'volumeup' || action === 'volumedown';

function readSession(value: unknown): MediaSession | null {
  if (!isRecord(value)) return null;
  const { app, title, artist, status } = value;
  return { app: asString(app), title: asString(title), artist: asString(artist), status: asString(status) };
}

export async function mediaStatus(): Promise<MediaSession | null> {
  const reply = await query('media', encodeHelperArg('status'), STATUS_TIMEOUT_MS);
  return reply?.supported ? (readSession(reply.after) ?? readSession(reply.before)) : null;
}

async function pressMediaKey(action: MediaAction): Promise<MediaControlResult> {
  const key = KEY_FOR[action];
  if (!key) {
    const error = 'this needs the Windows media session API, which this build of the helper does not provide';
    return { ok: false, verified: false, action, via: 'none', error };
  }
  const ok = await pressKeys(key, isVolumeAction(action) ? VOLUME_STEPS : 1);
  return {
    ok,
    verified: false,
    action,
    via: 'mediakey',
    error: ok ? undefined : `could not send the ${key} key`,
  };
}

export async function mediaControl(action: MediaAction): Promise<MediaControlResult> {
  const reply = await query(
    'media',
    encodeHelperArg(isVolumeAction(action) ? `${action}:${VOLUME_STEPS}` : action),
  );
  if (!reply?.supported) return pressMediaKey(action);
  const ok = reply.ok === true;
  return {
    ok,
    verified: true,
    action,
    via: 'session',
    before: readSession(reply.before),
    after: readSession(reply.after),
    volume: isFiniteNumber(reply.volume) ? reply.volume : null,
    muted: typeof reply.muted === 'boolean' ? reply.muted : null,
    error: ok ? undefined : asString(reply.error) || 'nothing is playing',
  };
}

/** " — <title> by <artist>", as far as they are known. */
export function describeTrack(session: MediaSession | null | undefined): string {
  if (!session?.title) return '';
  return ` — ${session.title}${session.artist ? ` by ${session.artist}` : ''}`;
}

export function describeMedia({
  ok,
  verified,
  action,
  before,
  after,
  volume,
  error,
}: MediaControlResult): string {
  if (!ok) return error ?? 'the media control did nothing';
  if (!verified) {
    return `sent the ${action} media key. Windows routed it to whatever is playing, but this could not be verified — check before reporting it as done.`;
  }
  if (isVolumeAction(action)) return `volume is now ${volume ?? '?'}%`;
  if (action === 'mute') return 'muted';
  if (action === 'unmute') return `unmuted, volume ${volume ?? '?'}%`;
  return `${after?.app || before?.app || 'the media session'} is now ${after?.status || 'unknown'}${describeTrack(after)}`;
}
