// What the program's start and quit need of video projects.
import { backgroundAvailability } from '../../abilities/background/browser/availability.ts';
import { closePage, openPage, readPage } from '../../abilities/background/browser/pages.ts';
import { backgroundMode } from '../../abilities/background/browser/running.ts';
import { triageSlots } from '../../agent/reasoning/triage/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { stopVideoRender } from '../video-render/export/active.ts';
import { registerVideoIpc } from './handlers.ts';
import { removePrivateFolders } from './projects/private-folders.ts';
import { wholeRequest } from './routing/video-request.ts';
import { lookUpBrowser } from './slots.ts';
import { videoToolSpecs } from './tools.ts';

export function registerVideoProjects(): void {
  registerVideoIpc();
  registerTools(videoToolSpecs);
  triageSlots.wholeRequest.fill(wholeRequest);
  lookUpBrowser.fill({
    backgroundAvailability: async () => ({
      ok: backgroundMode() !== 'user' && (await backgroundAvailability()).ok,
    }),
    openPage,
    readPage,
    closePage,
  });
}

/** A program that was killed in incognito has left the sound of its videos behind. */
export const startVideoProjects = removePrivateFolders;

export async function stopVideoProjects(): Promise<void> {
  await stopVideoRender();
  removePrivateFolders();
}
