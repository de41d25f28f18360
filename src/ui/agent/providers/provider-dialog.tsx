// The form for the language model, or for the speech provider. It is the same wherever one of them is missing.
import { type ReactNode, type SyntheticEvent, useState } from 'react';
import {
  fittingModels,
  likelyModel,
  mayAnswerLater,
  modelsFor,
  type ProviderDraft,
  type ProviderKind,
  type ProviderModels,
  type ProviderSettings,
  type ProviderTrial,
} from '../../../shared/account/model-settings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Select, TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useEvery } from '../../kit/data/use-timers.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Loaded, Notice } from '../../kit/status/states.tsx';
import { TrialResult } from './trial-result.tsx';

const TEXTS: Record<ProviderKind, { title: string; lede: string; example: string }> = {
  language: {
    title: phrase('Language model'),
    lede: phrase(
      "The agent thinks with it, and it can tidy your dictation. Any provider that speaks OpenAI's API will do, hosted or on this computer.",
    ),
    example: 'http://127.0.0.1:11434/v1',
  },
  speech: {
    title: phrase('Speech provider'),
    lede: phrase(
      'It writes down meetings and videos, and dictation if you like. Without one, dictation is transcribed on this computer, and meetings wait.',
    ),
    example: 'https://speech.example.com/v1',
  },
};

/** They cut off what is longer than the 4,096 tokens with which they usually begin, and do not say so. */
const FOUND_NEARBY = phrase(
  '{name} answers on this computer. Use it, or give another address. Set its context length to 32,000 or more, or the agent loses part of its instructions.',
);

/** A model server may be slow to answer, or be started while the form is open. */
const LOOK_AGAIN_MS = 3000;

export function ProviderDialog({ kind, onClose }: { kind: ProviderKind; onClose: () => void }) {
  const t = useTranslate();
  const settings = useBridgeData(() => dorvane.models.settings(), { reloadOn: dorvane.models.onChanged });
  return (
    <Modal open title={t(TEXTS[kind].title)} onClose={onClose}>
      <Loaded from={settings}>
        {(all) =>
          all && (
            <ProviderForm
              kind={kind}
              settings={all[kind]}
              other={all[kind === 'speech' ? 'language' : 'speech']}
              onClose={onClose}
            />
          )
        }
      </Loaded>
    </Modal>
  );
}

/** A key and a model belong to their provider. */
const isSameProvider = (one: string, other: string) => URL.parse(one)?.origin === URL.parse(other)?.origin;

interface FormProps {
  kind: ProviderKind;
  settings: ProviderSettings;
  /** What is set for the other kind. Many providers serve both. */
  other: ProviderSettings;
  onClose: () => void;
}

function ProviderForm({ kind, settings, other, onClose }: FormProps) {
  const t = useTranslate();
  const [typed, setTyped] = useState<Partial<ProviderDraft>>({});
  const [trial, setTrial] = useState<ProviderTrial | null>();
  const { data: nearby = [], reload: lookAgain } = useBridgeData(() => dorvane.models.nearby());
  const isNew = kind === 'language' && !settings.address;
  const found = isNew ? nearby.find(({ models }) => modelsFor(kind, models).length > 0) : undefined;
  useEvery(LOOK_AGAIN_MS, lookAgain, isNew && !found && typed.address === undefined);

  /** The address and the key as they stood when their fields were left: no provider gets half of them. */
  const [access, setAccess] = useState<Omit<ProviderDraft, 'model'>>({
    address: settings.address || other.address,
    key: null,
  });
  const { data: listed } = useBridgeData<ProviderModels>(
    () => dorvane.models.list(kind, { ...access, model: '' }),
    { key: JSON.stringify(access) },
  );
  const servesBoth =
    !settings.address &&
    !found &&
    access.address === other.address &&
    fittingModels(kind, listed?.models ?? []).length > 0;
  const offered = found?.address ?? (servesBoth ? other.address : '');
  const address = typed.address ?? (settings.address || offered);
  const entered = { address, key: typed.key ?? null };
  // Only those of the address in the form: for another one, `listed` is still to come.
  const answers = found?.address === address ? found : access.address === address ? listed : undefined;
  const models = modelsFor(kind, answers?.models ?? []);
  const isUnchanged = isSameProvider(address, settings.address);
  const model = typed.model ?? ((isUnchanged && settings.model) || likelyModel(kind, answers?.models ?? []));
  const hasKey = [settings, other].some((set) => set.hasKey && isSameProvider(address, set.address));

  /** Whoever is quick presses the button before the models are listed. The list would have chosen as well. */
  async function chosenModel(): Promise<string> {
    if (model || !address) return model;
    const fresh = await dorvane.models.list(kind, { ...entered, model });
    return likelyModel(kind, fresh.models);
  }

  const save = useAction(async () => {
    // There is nothing yet that an empty form could end.
    if (!address.trim() && !settings.address) return setTrial({ ok: false, problem: 'address' });
    setTrial(undefined);
    const result = await dorvane.models.save(kind, { ...entered, model: await chosenModel() });
    setTrial(result);
    setAccess(result?.ok ? { address: result.address, key: null } : entered);
    // Otherwise nothing was saved, and what was typed is still wanted.
    if (!result || result.ok) setTyped({});
  });
  const keep = useAction(async () => {
    const refusal = await dorvane.models.keep(kind, { ...entered, model });
    if (refusal) setTrial(refusal);
    else onClose();
  });

  function submit(event: SyntheticEvent): void {
    event.preventDefault();
    save.run();
  }

  const change = (part: Partial<ProviderDraft>) => {
    setTrial(undefined);
    setTyped({ ...typed, ...part });
  };
  const isFixed = (field: keyof ProviderDraft) => settings.fixed.includes(field);
  const waits = trial?.ok === false && mayAnswerLater(trial);

  return (
    <form onSubmit={submit}>
      <Stack gap={4}>
        <Muted>{t(TEXTS[kind].lede)}</Muted>
        {found && address === found.address && <Notice>{t(FOUND_NEARBY, { name: found.name })}</Notice>}
        {servesBoth && address === other.address && (
          <Notice>
            {t(
              'The provider that you have set already has models for this too. Use it, or give another address.',
            )}
          </Notice>
        )}
        {settings.fixed.length > 0 && (
          <Notice>{t('What the environment sets wins, and cannot be changed here.')}</Notice>
        )}
        <TextField
          label={t('Address')}
          dir="ltr"
          inputMode="url"
          spellCheck={false}
          placeholder={TEXTS[kind].example}
          value={address}
          disabled={isFixed('address')}
          onChange={(given) => change({ address: given })}
          onBlur={() => setAccess(entered)}
        />
        <TextField
          label={t('Key')}
          type="password"
          dir="ltr"
          autoComplete="off"
          placeholder={hasKey ? '••••••••' : ''}
          hint={t(hasKey ? 'A key is saved. Type another to replace it.' : 'Only if it needs one.')}
          value={typed.key ?? ''}
          disabled={isFixed('key')}
          onChange={(key) => change({ key: key || null })}
          onBlur={() => setAccess(entered)}
        />
        <ModelField
          value={model}
          listed={models}
          disabled={isFixed('model')}
          onChange={(chosen) => change({ model: chosen })}
        />
        {trial && (
          <TrialResult
            trial={trial}
            address={address}
            example={TEXTS[kind].example}
            replaces={settings.address !== ''}
          />
        )}
        {trial === null && <Notice>{t('Saved. None is used now.')}</Notice>}
        {(save.error ?? keep.error) && <Notice tone="danger">{t(save.error ?? keep.error ?? '')}</Notice>}
        {waits && !model && (
          <Muted>{t('To save it all the same, enter the name of its model and test again.')}</Muted>
        )}
        {trial?.ok ? (
          <WorkingProvider kind={kind} onClose={onClose}>
            <Button type="submit" busy={save.busy}>
              {t('Save and test')}
            </Button>
          </WorkingProvider>
        ) : (
          <Row gap={2}>
            <Button type="submit" variant="primary" busy={save.busy}>
              {t('Save and test')}
            </Button>
            {waits && model && (
              <Button busy={keep.busy} onClick={() => keep.run()}>
                {t('Save it all the same')}
              </Button>
            )}
          </Row>
        )}
      </Stack>
    </form>
  );
}

interface ModelFieldProps {
  value: string;
  /** Empty where the provider lists none, and the name has to be typed. */
  listed: readonly string[];
  disabled: boolean;
  onChange: (name: string) => void;
}

function ModelField({ value, listed, ...rest }: ModelFieldProps) {
  const t = useTranslate();
  const field = { ...rest, label: t('Model'), value };
  if (listed.length === 0) return <TextField {...field} dir="ltr" spellCheck={false} />;
  const names = listed.includes(value) ? listed : [value, ...listed];
  return (
    <Select {...field} options={names.map((name) => ({ value: name, label: name || t('Choose one') }))} />
  );
}

interface WorkingProviderProps {
  kind: ProviderKind;
  onClose: () => void;
  /** The button that tests it again. */
  children: ReactNode;
}

/** A first run without a speech provider keeps the voice on this computer, and whoever sets one up may want that. */
function WorkingProvider({ kind, onClose, children }: WorkingProviderProps) {
  const t = useTranslate();
  const { settings, saveSettings } = useSettings();
  const asksForVoice = kind === 'speech' && settings.transcription === 'local';
  function sendVoice(): void {
    saveSettings({ transcription: 'auto' });
    onClose();
  }
  return (
    <>
      {asksForVoice && (
        <Notice>
          {t(
            'This provider writes down meetings and videos. Should it write down your dictation too? So far that is done on this computer.',
          )}
        </Notice>
      )}
      <Row gap={2}>
        {children}
        {asksForVoice && (
          <Button variant="primary" onClick={sendVoice}>
            {t('Use the provider')}
          </Button>
        )}
        <Button variant={asksForVoice ? 'secondary' : 'primary'} onClick={onClose}>
          {t(asksForVoice ? 'Keep dictation here' : 'Done')}
        </Button>
      </Row>
    </>
  );
}
