// The agent's use of the desktop. See docs/abilities/computer-use.md.
import { releaseSteps } from '../../agent/loop/slots.ts';
import { desktopLink } from '../../agent/runs/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { appIndex, pointerLink } from '../../agent/tools/surfaces/desktop-links.ts';
import type { Tool } from '../../agent/tools/tool.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { sameMark } from '../../core/process/kill-tree.ts';
import { getSettings } from '../../core/store/settings.ts';
import { desktopSwitches as switchesForDiagnostics } from '../../shell/hotkeys/slots.ts';
import { relatives } from '../../core/win32/processes.ts';
import { cachedApps, refreshApps, warmApps } from './apps/app-index.ts';
import { cursorAvailable } from './pointer/cursor.ts';
import { releaseAll } from './pointer/held-input.ts';
import { stopRecording } from './recording/recorder.ts';
import { mediaStatus } from './system/media-session.ts';
import {
  desktopSwitches,
  leaveAgentDesktop,
  openAgentDesktop,
  setDesktopPolicy,
} from './system/virtual-desktop.ts';
import { windowsToolSpecs } from './tools/app-tools.ts';
import { clipboardTools } from './tools/clipboard-tools.ts';
import { keyboardTools } from './tools/keyboard-tools.ts';
import { pointerTools } from './tools/pointer-tools.ts';
import { recordTool } from './tools/record-tool.ts';
import { screenTools } from './tools/screen-tools.ts';

export function desktopTools(): Tool[] {
  const apps = FLAGS.winTools ? windowsToolSpecs : [];
  return [...pointerTools, ...keyboardTools, ...screenTools, ...clipboardTools, recordTool, ...apps];
}

export function registerDesktop(): void {
  // Before the tools, so that none of them can hold a key that nothing would let go of.
  releaseSteps.fill('heldInput', releaseAll);
  registerTools(desktopTools());
  pointerLink.fill({ cursorAvailable });
  sameMark.fill(relatives);
  appIndex.fill({ cachedApps, refreshApps });
  desktopLink.fill({ openAgentDesktop, leaveAgentDesktop, mediaStatus });
  setDesktopPolicy(() => getSettings().agentDesktop === 'own');
  switchesForDiagnostics.fill(desktopSwitches);
}

/** So that the first request is told which programs there are. */
export function startDesktop(): Promise<void> {
  return warmApps();
}

export async function stopDesktop(): Promise<void> {
  await Promise.all([releaseAll(), stopRecording('Dorvane was closing')]);
}
