// Voice commands: spoken actions, the user's own shortcuts and routines, and the selection fix.
import { defaultsLine } from '../../../shared/commands/default-apps.ts';
import { promptSources } from '../../agent/loop/links.ts';
import { handle } from '../../core/bridge/handle.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { passesGate } from '../../dictation/session/gate.ts';
import { spokenBranches } from '../../dictation/slots.ts';
import { fixKeys } from '../../shell/hotkeys/slots.ts';
import { finishCommandMode } from './branches/command-mode.ts';
import { voiceActionBranch } from './branches/voice-action.ts';
import { createFixChipWindow, isFixChipVisible } from './fix/chip-window.ts';
import { dismissUnlessOnChip, fixFromHotkey, offerFix, runFix } from './fix/selection-fix.ts';
import { registerShortcutHandlers } from './shortcuts/handlers.ts';
import { readLists } from './shortcuts/store.ts';

function registerSelectionFix(): void {
  const logFailure = (error: unknown) => logger('fix').error('failed:', error);
  fixKeys.fill({
    fixSelection() {
      if (passesGate()) void fixFromHotkey().catch(logFailure);
    },
    offerFix: (at) => void offerFix(at).catch(logFailure),
    dismissFixChip: dismissUnlessOnChip,
  });
  activities.fill('fixChip', isFixChipVisible);
  handle('fix:run', () => runFix());
}

export function registerCommands(): void {
  spokenBranches.fill('commandMode', finishCommandMode);
  spokenBranches.fill('voiceAction', voiceActionBranch);
  promptSources.defaultsLine.fill(defaultsLine);
  registerShortcutHandlers();
  registerSelectionFix();
}

export function startCommands(): void {
  try {
    readLists();
  } catch (error) {
    logger('shortcuts').error('could not convert the old shortcuts:', error);
  }
  createFixChipWindow();
}
