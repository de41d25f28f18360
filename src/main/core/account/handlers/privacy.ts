// Bridge handlers of the privacy page.
import type { DatasetResult } from '../../../../shared/account/account.ts';
import { sendCategories, type SendCategory } from '../../../../shared/account/send-categories.ts';
import { handle } from '../../bridge/handle.ts';
import { broadcastAll } from '../../bridge/push.ts';
import { usesLocalApi } from '../../net/addresses.ts';
import { getSettings } from '../../store/settings.ts';
import { collectingNow } from '../api-call.ts';
import { account, hasAgreed } from '../credentials.ts';
import { speechReachable } from '../local-api/process.ts';
import { providersNow } from '../local-api/providers-now.ts';
import { setConsent } from '../operations.ts';
import { connectedServices, openToAssistants, waitingUploads } from '../slots.ts';

function privacySends(): SendCategory[] {
  const settings = getSettings();
  const services = connectedServices.current?.connectedNames() ?? [];
  return sendCategories({
    signedIn: account() !== null,
    agreed: hasAgreed(),
    datasetOptIn: collectingNow().audio,
    transcription: settings.transcription,
    online: speechReachable(),
    connectedServices: services.filter((name) => name !== 'telegram').length,
    telegramLinked: services.includes('telegram'),
    assistants: openToAssistants.current?.() ?? false,
    awayAnswers: settings.awayAnswers && !usesLocalApi(),
    songLookups: settings.songWebLookup !== false,
    improvement: settings.shareImprovementData !== false,
    language: providersNow()?.language !== null,
    hosted: !usesLocalApi(),
  });
}

async function setDataset(wanted: boolean): Promise<DatasetResult> {
  const result = await setConsent({ dataset: wanted });
  if (!result.ok) return { ...result, on: false };
  if (!wanted) await waitingUploads.current.discardDataset();
  broadcastAll('account:changed', result.account);
  return { ok: true, on: result.account?.datasetConsent === true };
}

export function registerPrivacyIpc(): void {
  handle('privacy:sends', privacySends);
  handle('privacy:dataset', (on) => setDataset(on === true));
}
