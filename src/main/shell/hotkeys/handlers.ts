// Bridge handlers of the hotkeys: recording a new shortcut, and diagnosis.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { handle } from '../../core/bridge/handle.ts';
import { facts, logger } from '../../core/log/logger.ts';
import { captureHotkey } from './dispatch/capture.ts';
import { gateDiscardedPresses } from './dispatch/press-log.ts';
import { hookStatus } from './hook/global-hook.ts';
import { keyTrace } from './hook/key-trace.ts';
import { liveness } from './hook/liveness.ts';
import { imeLanguages } from './ime-layouts.ts';
import { desktopSwitches } from './slots.ts';

export function registerHotkeyHandlers(): void {
  handle('shortcuts:capture', captureHotkey);
  handle('platform:ime-languages', imeLanguages);
  handle('agent:key-trace', () => ({ events: keyTrace.entries().length, text: keyTrace.format() }));
  handle('diagnostics:input', () => {
    const { lastHookEventAt } = liveness;
    const report = {
      gateOpenPresses: gateDiscardedPresses(),
      ...hookStatus(),
      secondsSinceLastHookEvent: lastHookEventAt
        ? Math.round((Date.now() - lastHookEventAt) / SECOND_MS)
        : null,
      desktopSwitches: desktopSwitches.current?.() ?? 0,
    };
    logger('diagnostics').info(facts(report));
    return report;
  });
}
