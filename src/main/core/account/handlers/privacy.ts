// Bridge handlers of the privacy page.
import type { DatasetResult } from '../../../../shared/account/account.ts';
import { sendCategories, type SendCategory } from '../../../../shared/account/send-categories.ts';
import { within } from '../../../../shared/basics/time.ts';
import { isLoopbackHost } from '../../../../shared/mcp/loopback.ts';
import { listensForWakeWord } from '../../../../shared/wake/wake.ts';
import { handle } from '../../bridge/handle.ts';
import { broadcastAll } from '../../bridge/push.ts';
import { usesLocalApi } from '../../net/addresses.ts';
import { getSettings } from '../../store/settings.ts';
import { collectingNow } from '../api-call.ts';
import { account, hasAgreed } from '../credentials.ts';
import { providersNow } from '../local-api/providers-now.ts';
import { setConsent } from '../operations.ts';
import { connectedServices, hasCodingAgent, openToAssistants, waitingUploads } from '../slots.ts';

/** Each installed one is asked for its version, and the page waits no longer for that. */
const LOOKING_MS = 1500;
const NOT_COUNTED = ['telegram', 'obsidian'];

/** A hosted service brings its own providers. */
function whereIs(provider: 'speech' | 'language'): 'elsewhere' | 'here' | 'none' {
  if (!usesLocalApi()) return 'elsewhere';
  const url = URL.parse(providersNow()?.[provider]?.url ?? '');
  if (!url) return 'none';
  return isLoopbackHost(url.hostname) ? 'here' : 'elsewhere';
}

async function privacySends(): Promise<SendCategory[]> {
  const settings = getSettings();
  const services = connectedServices.current?.connectedNames() ?? [];
  return sendCategories({
    signedIn: account() !== null,
    agreed: hasAgreed(),
    datasetOptIn: collectingNow().audio,
    transcription: settings.transcription,
    speech: whereIs('speech'),
    language: whereIs('language'),
    wakeWord: listensForWakeWord(settings),
    connectedServices: services.filter((name) => !NOT_COUNTED.includes(name)).length,
    toolServers: settings.mcpServers.some(({ enabled }) => enabled),
    telegramLinked: services.includes('telegram'),
    codingAgent: await within(LOOKING_MS, hasCodingAgent.current?.() ?? Promise.resolve(false), true),
    assistants: openToAssistants.current?.() ?? false,
    awayAnswers: settings.awayAnswers && !usesLocalApi(),
    songLookups: settings.songWebLookup !== false,
    improvement: settings.shareImprovementData !== false,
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
