// Bridge handlers of the account: the operations, and what must happen around them in the main process.
import os from 'node:os';
import { platform } from '../../../../platform/current.ts';
import type { ConsentChoice, ConsentResult, ExportResult } from '../../../../shared/account/account.ts';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import { errorMessage, type OkResult } from '../../../../shared/basics/errors.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { handle } from '../../bridge/handle.ts';
import { broadcastAll } from '../../bridge/push.ts';
import { logger } from '../../log/logger.ts';
import { readData } from '../../store/data/data-file.ts';
import { getSettings } from '../../store/settings.ts';
import { finishLateWrites } from '../../store/until-written.ts';
import { avatarDataUrl } from '../avatar.ts';
import { account, credentials, hasAgreed } from '../credentials.ts';
import { exportData } from '../export/export-data.ts';
import { writeLocalExport } from '../export/local-export.ts';
import { localSetUp } from '../local-api/process.ts';
import {
  deleteAccount,
  deleteRecordings,
  refreshAccount,
  setConsent,
  workspaceChange,
  workspaceState,
} from '../operations.ts';
import { beginSignIn, signInProviders } from '../sign-in/flow.ts';
import { cancelSignIn } from '../sign-in/pending.ts';
import { signOut } from '../sign-in/sign-out.ts';
import { finishSignInWith, stopWatchingSignIn, watchSignIn } from '../sign-in/watch.ts';
import {
  accountEvents,
  askChatsForExport,
  connectedServices,
  memoryForExport,
  skillsForExport,
  waitingUploads,
  workForExport,
  wrapForExport,
} from '../slots.ts';

const log = logger('account');

const MAX_EMAIL_LENGTH = 254;

export function emitLaunched(): void {
  const payload = { appVersion: platform().app.version, osVersion: os.release() };
  accountEvents.current?.({ type: 'app.launched', payload });
}

async function signIn(provider: unknown): Promise<OkResult> {
  let code;
  try {
    code = await beginSignIn(provider === 'apple' ? 'apple' : 'google');
  } catch (error) {
    log.warn('could not open the browser:', errorMessage(error));
    return { ok: false, message: 'Dorvane could not open your browser. Try again.' };
  }
  if (code === null) watchSignIn();
  else await finishSignInWith(code);
  return { ok: true };
}

/** Nothing queued for one user may be sent under the next one's name. */
async function forgetUser(): Promise<void> {
  await waitingUploads.current.discardQueue();
  connectedServices.current?.forgetIntegrations();
  broadcastAll('account:changed', null);
}

async function signOutOfDorvane(): Promise<OkResult> {
  stopWatchingSignIn();
  signOut();
  log.info('signed out');
  await forgetUser();
  return { ok: true };
}

async function changeConsent(choice: ConsentChoice): Promise<ConsentResult> {
  const result = await setConsent(choice);
  if (!result.ok) return result;
  if (choice.audio === false) await waitingUploads.current.discardQueuedAudio();
  broadcastAll('account:changed', result.account);
  // A new user's launch could not be counted at start-up, before they had agreed.
  if (choice.policy !== undefined) emitLaunched();
  return result;
}

function readChoice(value: unknown): ConsentChoice {
  const { policy, audio, dataset } = asRecord(value);
  const flag = (given: unknown) => (typeof given === 'boolean' ? given : undefined);
  return { policy: flag(policy), audio: flag(audio), dataset: flag(dataset) };
}

/** Writes the export and shows it in its folder. */
export async function exportMyData(): Promise<ExportResult> {
  const { app, shell } = platform();
  // Files are copied as they are on disk.
  finishLateWrites();
  const result = await exportData(async (staging) =>
    writeLocalExport(app.paths.userData, staging, {
      data: readData(),
      settings: getSettings(),
      memory: await memoryForExport.current?.(),
      askChats: await askChatsForExport.current?.(),
      work: await workForExport.current?.(),
      skills: await skillsForExport.current?.(),
      readWrap: wrapForExport.current,
    }),
  );
  if (!result.ok) return result;
  // The export stands whether or not the desktop can show it.
  shell
    .showInFolder(result.file)
    .catch(() => shell.openPath(result.folder))
    .catch((error: unknown) => log.warn('could not show the export:', errorMessage(error)));
  return result;
}

export function registerAccountHandlers(): void {
  const cachedRefresh = cachedCall(refreshAccount, MINUTE_MS, {
    keep: (refreshed) => refreshed !== null,
    scope: () => credentials()?.token ?? '',
  });

  handle('account:get', account);
  handle('account:avatar', () => avatarDataUrl(account()?.picture));
  handle('account:gate', hasAgreed);
  handle('account:providers', signInProviders);
  handle('account:local-set-up', localSetUp);
  handle('account:workspace', workspaceState);
  handle('account:workspace-change', (action, email) =>
    workspaceChange(action === 'remove' ? 'remove' : 'invite', asString(email).slice(0, MAX_EMAIL_LENGTH)),
  );
  handle('account:signin', signIn);
  handle('account:signin-cancel', () => {
    stopWatchingSignIn();
    cancelSignIn();
    return { ok: true };
  });
  handle('account:signout', signOutOfDorvane);
  handle('account:refresh', async () => {
    await cachedRefresh.get();
    // Not the cached record itself: that would take back, on every page, a consent changed since.
    broadcastAll('account:changed', account());
    return account();
  });
  handle('account:consent', (choice) => changeConsent(readChoice(choice)));
  handle('account:delete-recordings', async () => {
    await waitingUploads.current.discardQueuedAudio();
    return deleteRecordings();
  });
  handle('account:export', exportMyData);
  handle('account:delete', async () => {
    const result = await deleteAccount();
    if (result.ok) await forgetUser();
    return result;
  });
}
