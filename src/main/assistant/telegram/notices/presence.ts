// Whether the user is at the computer.
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { awayMinutes } from '../../../../shared/telegram/phone-settings.ts';
import { platform } from '../../../../platform/current.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { isAway, type Presence } from './rules.ts';

const log = logger('telegram');

/** Kept from the system's own events. */
const session = { locked: false, suspended: false };

function presenceNow(): Presence {
  const { power } = platform();
  return {
    idleSeconds: orElse(() => power.idleSeconds(), 0),
    locked: session.locked || orElse(() => power.isLocked(), false),
    suspended: session.suspended,
  };
}

export function awayNow(): boolean {
  return isAway(presenceNow(), awayMinutes(getSettings()));
}

export function followPresence(onLocked: () => void): Unsubscribe {
  const undos: Unsubscribe[] = [];
  try {
    const { power } = platform();
    undos.push(
      power.on('lock-screen', () => {
        session.locked = true;
        onLocked();
      }),
      power.on('unlock-screen', () => void (session.locked = false)),
      power.on('suspend', () => void (session.suspended = true)),
      power.on('resume', () => void (session.suspended = false)),
    );
  } catch (error) {
    log.warn('the system tells no power events, so only idle time says who is there:', error);
  }
  return () => {
    undos.forEach((undo) => undo());
    Object.assign(session, { locked: false, suspended: false });
  };
}
