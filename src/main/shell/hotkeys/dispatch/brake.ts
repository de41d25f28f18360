// Stopping a run of the agent from the keyboard.
import { platform } from '../../../../platform/current.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { BRAKE_CONFIRM_MS, brakePrompt, brakeStep } from '../../../../shared/hotkeys/brake.ts';
import { hasModifier } from '../../../../shared/hotkeys/chord.ts';
import { sinceAgentActedMs } from '../../../core/input/echo-gate.ts';
import { isActive } from '../../../core/lifecycle/activity.ts';
import { logger } from '../../../core/log/logger.ts';
import { currentBindings } from '../bindings.ts';
import { modString, type KeyEvent } from '../events.ts';
import { nameToKeycode } from '../key-codes.ts';
import { agentKeys, agentRunKeys } from '../slots.ts';
import { hotkeyMatches } from './matching.ts';

const log = logger('agent');

const IGNORED_LOG_GAP_MS = 30_000;
/** Between two steps on the screen, the model thinks. */
const AT_THE_SCREEN_MS = 30_000;

let brakeArmedAt = 0;
let disarmTimer: Timer | undefined;
let ignoredLoggedAt = 0;

export function disarmBrake(): void {
  clearTimeout(disarmTimer);
  if (brakeArmedAt > 0) agentKeys.current?.showHearing('');
  brakeArmedAt = 0;
}

function armBrake(label: string): void {
  brakeArmedAt = Date.now();
  log.info(`${label} armed the brake — a second press within ${BRAKE_CONFIRM_MS}ms stops the run`);
  agentKeys.current?.showHearing(brakePrompt(label));
  clearTimeout(disarmTimer);
  disarmTimer = setTimeout(disarmBrake, BRAKE_CONFIRM_MS);
}

function stopRun(why: string): void {
  log.info(why);
  disarmBrake();
  agentKeys.current?.clearListening();
  agentRunKeys.current?.cancelRun();
}

function logIgnored(label: string): void {
  if (Date.now() - ignoredLoggedAt < IGNORED_LOG_GAP_MS) return;
  ignoredLoggedAt = Date.now();
  log.info(`${label} ignored — another app has focus (Shift+Escape stops from anywhere)`);
}

/** True when the key was the brake's, and is nobody else's. */
export function brakeKeydown(event: KeyEvent): boolean {
  if (!isActive('agentRun')) return false;
  if (event.keycode === nameToKeycode('escape') && modString(event) === '--s-') {
    stopRun('Shift+Escape — stopping the run');
    return true;
  }

  const binding = currentBindings().abortHotkey;
  if (!binding || !hotkeyMatches(event, binding)) return false;
  const bare = !hasModifier(binding);
  // In another program a bare key means whatever it means there, unless the agent is at work on the screen.
  const isForUs = platform()
    .windows.all()
    .some((window) => window.isFocused());
  if (bare && !isForUs && sinceAgentActedMs() > AT_THE_SCREEN_MS) {
    logIgnored(binding.label);
    return false;
  }
  const { action } = brakeStep({ bare, armedAt: brakeArmedAt, now: Date.now() });
  if (action === 'arm') armBrake(binding.label);
  else stopRun(`stopped from the keyboard (${binding.label})`);
  return true;
}
