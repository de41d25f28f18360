// Bridge handlers of the form for the language model and the speech provider. It writes `server.env`.
import {
  PROVIDER_KINDS,
  type ProviderKind,
  type ProviderState,
} from '../../../../shared/account/model-settings.ts';
import { asRecord, asTrimmed, isOneOf, requireString } from '../../../../shared/basics/records.ts';
import { handle } from '../../bridge/handle.ts';
import { broadcastAll } from '../../bridge/push.ts';
import { usesLocalApi } from '../../net/addresses.ts';
import { dataPath } from '../../store/data-folder.ts';
import { serverEnvironment } from '../local-api/process.ts';
import {
  firstAnswer,
  nearbyModelServers,
  type ProviderAccess,
  providerModels,
  providerTrouble,
} from '../local-api/provider-trial.ts';
import { providersNow, providersSaved } from '../local-api/providers-now.ts';
import { readVariables } from '../local-api/providers.ts';
import { saveVariables } from '../local-api/save-variables.ts';

const PREFIX: Record<ProviderKind, string> = { language: 'DORVANE_LLM', speech: 'DORVANE_ASR' };
const FIELDS = [
  ['address', 'URL'],
  ['model', 'MODEL'],
  ['key', 'KEY'],
] as const;

interface InForce extends ProviderAccess {
  /** What the environment sets. */
  fixed: (keyof ProviderAccess)[];
}

function inForce(kind: ProviderKind): InForce {
  const environment = serverEnvironment();
  const read = readVariables(dataPath(), environment);
  const value = (suffix: string) => read(`${PREFIX[kind]}_${suffix}`);
  return {
    address: value('URL'),
    model: value('MODEL'),
    key: value('KEY'),
    fixed: FIELDS.flatMap(([field, suffix]) => (environment[`${PREFIX[kind]}_${suffix}`] ? field : [])),
  };
}

function settingsOf(kind: ProviderKind) {
  const { key, ...shown } = inForce(kind);
  return { ...shown, hasKey: key !== '' };
}

async function stateOf(kind: ProviderKind): Promise<ProviderState | null> {
  const access = inForce(kind);
  const { address } = access;
  if (!usesLocalApi() || !address) return null;
  const model = access.model || (kind === 'language' && providersNow()?.modelByRole.agent) || '';
  return { address, trouble: await providerTrouble(kind, { ...access, model }) };
}

function requireKind(value: unknown): ProviderKind {
  if (isOneOf(value, PROVIDER_KINDS)) return value;
  throw new Error('This is neither the language model nor the speech provider.');
}

const originOf = (address: string) => URL.parse(address)?.origin;

/** What would be in force with this draft. */
function drafted(kind: ProviderKind, value: unknown): ProviderAccess {
  const draft = asRecord(value);
  const now = inForce(kind);
  const address = now.fixed.includes('address')
    ? now.address
    : requireString(draft.address, 'The address').trim();
  const model = now.fixed.includes('model') ? now.model : asTrimmed(draft.model);
  if (typeof draft.key === 'string' && !now.fixed.includes('key'))
    return { address, model, key: draft.key.trim() };
  // A key belongs to its provider, and is never sent to another address. One provider may serve both kinds.
  const shared = PROVIDER_KINDS.filter((other) => other !== kind)
    .map(inForce)
    .filter(({ fixed }) => !fixed.includes('key'));
  const holder = [now, ...shared].find((each) => each.key && originOf(each.address) === originOf(address));
  return { address, model, key: holder?.key ?? '' };
}

function save(kind: ProviderKind, values: ProviderAccess): void {
  const { fixed } = inForce(kind);
  const free = FIELDS.filter(([field]) => !fixed.includes(field));
  const changes = free.map(([field, suffix]) => [`${PREFIX[kind]}_${suffix}`, values[field]]);
  saveVariables(dataPath(), Object.fromEntries(changes));
  broadcastAll('models:changed');
  providersSaved.emit();
}

export function registerModelSettings(): void {
  handle('models:settings', () =>
    usesLocalApi() ? { language: settingsOf('language'), speech: settingsOf('speech') } : null,
  );
  handle('models:nearby', nearbyModelServers);
  handle('models:list', (kind, draft) => providerModels(drafted(requireKind(kind), draft)));
  handle('models:save', async (given, draft) => {
    const kind = requireKind(given);
    const asked = drafted(kind, draft);
    if (!asked.address) {
      save(kind, asked);
      return null;
    }
    const trial = await firstAnswer(kind, asked);
    if (trial.ok) save(kind, { ...asked, address: trial.address });
    return trial;
  });
  handle('models:keep', (given, draft) => {
    const kind = requireKind(given);
    const asked = drafted(kind, draft);
    // A provider that is away cannot say whether it would do without a name.
    if (!asked.model) return { ok: false, problem: 'no model' };
    save(kind, asked);
    return null;
  });
  handle('models:states', async () => {
    const [language, speech] = await Promise.all([stateOf('language'), stateOf('speech')]);
    return { language, speech };
  });
}
