// What the person has chosen for coding jobs.
import { getSettings } from '../../../core/store/settings.ts';

/** The "Show me the terminal" switch. */
export function showTerminalSetting(): boolean {
  return getSettings().agentShowTerminal === true;
}

/** "none", "auto" or a coding agent's id. */
export function preferredCodingAgent(): string {
  return getSettings().agentCodingTool || 'none';
}
