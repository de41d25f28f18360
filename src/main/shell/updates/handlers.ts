// Bridge handlers of updates and of the release notes.
import { platform } from '../../../platform/current.ts';
import { said } from '../../../shared/language/said.ts';
import type { UpdateOutcome, UpdatePage } from '../../../shared/updates/update-state.ts';
import { handle } from '../../core/bridge/handle.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { isStorePackage } from '../../core/machine/store-package.ts';
import { serverStatus } from '../../core/routes/server-status.ts';
import { updateFeedFolder } from './feed.ts';
import { installUpdate, updateNow } from './install/on-request.ts';
import { readChangelog, runningVersionNotes } from './release-notes/read.ts';
import { stageUpdate } from './staging.ts';
import { dismissJustUpdated, findUpdate, updateState } from './state.ts';
import { checkForUpdateNow, lastUpdateCheck } from './watch.ts';

const NOTHING_NEWER: UpdateOutcome = { ok: false, message: said('Nothing newer is available.') };

async function download(): Promise<UpdateOutcome> {
  const offer = findUpdate();
  if (!offer) return NOTHING_NEWER;
  return capabilityOn('silent-update') ? { ok: await stageUpdate(offer) } : installUpdate(offer);
}

function updatePage(): UpdatePage {
  return {
    running: platform().app.version,
    feed: updateFeedFolder(),
    store: isStorePackage(),
    available: findUpdate(),
    serverBehind: serverStatus().status,
    lastCheckedAt: lastUpdateCheck(),
    notes: runningVersionNotes(),
  };
}

export function registerUpdateHandlers(): void {
  handle('update:check', () => {
    void checkForUpdateNow();
    return findUpdate();
  });
  handle('update:state', updateState);
  handle('update:install', () => {
    const offer = findUpdate();
    return offer ? installUpdate(offer) : NOTHING_NEWER;
  });
  handle('update:download', download);
  handle('update:now', updateNow);
  handle('update:seen', dismissJustUpdated);
  handle('update:page', updatePage);
  handle('changelog:releases', readChangelog);
  handle('changelog:current', () => platform().app.version);
}
