// What a pause and a resume came to, in words for the log.
import { asNumber, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { readTexts } from '../../core/win32/replies.ts';

/** A session's id is its name, "~" and a suffix. */
function sessionName(id: string): string {
  const tilde = id.lastIndexOf('~');
  return tilde > 0 ? id.slice(0, tilde) : id;
}

export function describePause(reply: UnknownRecord | null): string {
  if (!reply) return 'nothing was paused — the Windows helper did not answer in time';
  const paused = readTexts(reply.paused).map(sessionName);
  if (paused.length > 0) return `paused ${paused.join(', ')} while the microphone is open`;
  if (reply.mediaApi === false) {
    const why = asString(reply.why);
    return `nothing was paused — this machine's media session API is unavailable${why && `: ${why}`}`;
  }
  const saw = asNumber(reply.saw);
  if (saw === 0) return 'nothing was paused — Windows reported no media session at all';
  const refused = asNumber(reply.refused);
  const refusals = refused > 0 ? `, and ${refused} refused to pause` : '';
  return `nothing was paused — Windows reported ${saw} media session(s), none of them playing${refusals}`;
}

export function describeResume(pausedIds: string[], reply: UnknownRecord | null): string {
  const resumed = readTexts(reply?.resumed);
  const others = pausedIds.map(sessionName).filter((name) => !resumed.includes(name));
  const leftAlone =
    others.length > 0
      ? ` · left alone ${others.join(', ')} (no longer paused, or now holds something else)`
      : '';
  return `resumed ${resumed.join(', ') || 'nothing'}${leftAlone}`;
}
