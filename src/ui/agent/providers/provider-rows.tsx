// Which models are in use, and the way to change them.
import { useState } from 'react';
import { PROVIDER_KINDS, type ProviderKind } from '../../../shared/account/model-settings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { SettingsRow, SettingsSectionTitle } from '../../kit/settings/settings-rows.tsx';
import { ProviderDialog } from './provider-dialog.tsx';
import { TROUBLES } from './troubles.ts';

const ROWS: Record<ProviderKind, { title: string; without: string }> = {
  language: {
    title: phrase('Language model'),
    without: phrase('None. The agent cannot work without one.'),
  },
  speech: {
    title: phrase('Speech provider'),
    without: phrase('None. Dictation is transcribed on this computer.'),
  },
};

const NOTHING_HEARS = phrase('None. Dictation is waiting for its speech model.');

/** What is in use of one kind, and its form. */
export function ProviderRow({ kind }: { kind: ProviderKind }) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  const { data: settings } = useBridgeData(() => dorvane.models.settings(), {
    reloadOn: dorvane.models.onChanged,
    onFocus: true,
  });
  const { speech, recordings, language } = useWhatWorks();
  // Also while it gets no dictation.
  const { trouble } = { speech: recordings, language }[kind];
  const { transcription } = useSettings().settings;
  if (!settings) return null;
  const { address, model } = settings[kind];
  const { title } = ROWS[kind];
  const dictatesHere = kind === 'speech' && transcription === 'local';
  const without = kind === 'speech' && speech.lacks ? NOTHING_HEARS : ROWS[kind].without;
  const toDo = t(address ? 'Change' : 'Set it up');
  const inUse = [model, URL.parse(address)?.host ?? address].filter(Boolean).join(' · ');
  return (
    <>
      <SettingsRow
        title={title}
        description={
          address ? (
            <>
              <bdi dir="ltr">{inUse}</bdi>
              {trouble && ` · ${t(TROUBLES[kind][trouble.kind])}`}
              {dictatesHere &&
                ` · ${t('Only for meetings and videos: dictation is transcribed on this computer')}`}
            </>
          ) : (
            without
          )
        }
        control={
          <Button size="sm" aria-label={`${t(title)}: ${toDo}`} onClick={() => setOpen(true)}>
            {toDo}
          </Button>
        }
      />
      {open && <ProviderDialog kind={kind} onClose={() => setOpen(false)} />}
    </>
  );
}

export function ProviderRows() {
  return (
    <>
      <SettingsSectionTitle title="MODELS" />
      {PROVIDER_KINDS.map((kind) => (
        <ProviderRow key={kind} kind={kind} />
      ))}
    </>
  );
}
