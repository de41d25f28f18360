// Caps Lock wired to the agent's microphone, and capitals put back off after it.
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { capsLockOn, pressKeys } from '../../../core/win32/keys.ts';
import { currentBindings } from '../bindings.ts';
import { createCapsKey } from '../detectors/caps-key.ts';
import type { KeyEvent } from '../events.ts';
import { nameToKeycode } from '../key-codes.ts';
import { agentIsOff, agentListens, closeAgentMicrophone, openAgentMicrophone } from './agent-microphone.ts';
import { agentKeys } from '../slots.ts';
import { hotkeyKeyMatches } from './matching.ts';

const log = logger('hotkey');

const CAPS_UNDO_ATTEMPTS = 6;
const CAPS_UNDO_GAP_MS = 90;

export const capsKey = createCapsKey({
  isListening: agentListens,
  onHoldStart() {
    if (agentIsOff()) agentKeys.current?.tellNoBrowser();
    else openAgentMicrophone('Caps Lock held');
  },
  onHoldEnd: () => closeAgentMicrophone('Caps Lock released'),
  onTap: () => closeAgentMicrophone('Caps Lock tapped'),
  onStuck(ms) {
    log.warn(`Caps Lock was down for ${Math.round(ms / SECOND_MS)}s — treating it as a missed key-up`);
    closeAgentMicrophone('Caps Lock stuck down');
  },
  undoToggle() {
    if (capabilityOn('caps-lock-undo')) void undoCapsLock();
  },
  onIgnored: (reason) => log.info(`Caps Lock ignored — ${reason}`),
});

/** The event is Caps Lock's, and Caps Lock is the agent's second key. */
export function isAgentCapsLock(event: KeyEvent): boolean {
  return (
    hotkeyKeyMatches(event, currentBindings().agentHotkeyAlt) && event.keycode === nameToKeycode('capslock')
  );
}

async function sendCorrection(): Promise<void> {
  // The echoes may come before the helper's answer or after it.
  capsKey.expectInjected();
  await whileInjecting({ keys: 1, chord: 'capslock' }, () => pressKeys('capslock'));
  capsKey.expectInjected();
}

/** Reads the state before each press, since a blind toggle is as likely to turn capitals on. */
async function undoCapsLock(): Promise<void> {
  capsKey.beginCorrection();
  try {
    for (let attempt = 0; attempt < CAPS_UNDO_ATTEMPTS; attempt++) {
      const on = await capsLockOn();
      if (on === false) return;
      await sendCorrection();
      if (on === null) return;
      await sleep(CAPS_UNDO_GAP_MS);
    }
    log.warn('Caps Lock is still on after every attempt to put it back');
  } catch (error) {
    log.error('could not undo the Caps Lock toggle:', error);
  } finally {
    capsKey.endCorrection();
  }
}
