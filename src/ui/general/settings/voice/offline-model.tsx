// Chooses and downloads the offline speech model.
import { Check, Download } from 'lucide-react';
import { useState } from 'react';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { ipcErrorText } from '../../../../shared/bridge/ipc-error-text.ts';
import { said } from '../../../../shared/language/said.ts';
import { wholeMegabytes } from '../../../../shared/text/file-size.ts';
import {
  findLocalModel,
  LOCAL_MODELS,
  type LocalModel,
} from '../../../../shared/transcription/local-models.ts';
import type { ByteProgress, LocalStatus } from '../../../../shared/transcription/local-status.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { ProgressBar } from '../../../kit/status/progress.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { downloadPercent } from '../../../shell/updates/update-texts.ts';
import { Note } from '../pane-parts.tsx';
import { useServiceTexts } from '../service-texts.ts';
import styles from './voice.module.css';

const POLL_MS = 1000;
/** Bridges the time between a press and the first status that reports the download. */
const STARTING_MS = 1500;
const WOULD_NOT_START = phrase('The download would not start.');

export function OfflineModelSettings({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const texts = useServiceTexts();
  const status = useBridgeData(() => dorvane.local.status(), { everyMs: POLL_MS }).data;
  const [starting, setStarting] = useState('');
  const [startError, setStartError] = useState('');
  const chosen = findLocalModel(settings.localModel).id;
  const staysHere = settings.transcription === 'local';

  async function download(id: string): Promise<void> {
    setStartError('');
    setStarting(id);
    try {
      const reply = await dorvane.local.download(id);
      if (!reply.ok) setStartError(reply.error || WOULD_NOT_START);
    } catch (error) {
      setStartError(ipcErrorText(error, WOULD_NOT_START));
    }
    setTimeout(() => setStarting((marked) => (marked === id ? '' : marked)), STARTING_MS);
  }

  // A refusal is also the status's error, and is shown once.
  const errors = [...new Set([startError, status?.error ?? ''])].filter(Boolean);
  return (
    <SettingsRow
      title="When there is no connection"
      description={staysHere ? texts.voiceStays : texts.offline}
    >
      <ul className={styles.models} aria-label={t('Offline dictation quality')}>
        {LOCAL_MODELS.map((model) => (
          <ModelCard
            key={model.id}
            model={model}
            status={status}
            chosen={model.id === chosen}
            starting={model.id === starting}
            onChoose={() => saveSettings({ localModel: model.id })}
            onDownload={() => void download(model.id)}
          />
        ))}
      </ul>
      {status?.downloading && !staysHere && <Note>{t(texts.whileDownloading)}</Note>}
      {status?.ready && !status.downloading && (
        <Note tone="success">
          {t('{name} is ready. Dictation keeps working with no connection.', {
            name: t(findLocalModel(status.model || chosen).label),
          })}
        </Note>
      )}
      {errors.map((error) => (
        <Notice key={error} tone="danger">
          <bdi>{t(plainTrouble(error))}</bdi>
        </Notice>
      ))}
    </SettingsRow>
  );
}

interface ModelCardProps {
  model: LocalModel;
  status: LocalStatus | undefined;
  chosen: boolean;
  starting: boolean;
  onChoose: () => void;
  onDownload: () => void;
}

function ModelCard({ model, status, chosen, starting, onChoose, onDownload }: ModelCardProps) {
  const t = useTranslate();
  const here = status?.downloaded.includes(model.id) === true;
  const reported = status?.downloading === model.id;
  const coming = reported || starting;
  const progress = reported ? status.progress : null;
  const fetchLabel = coming ? phrase('Downloading…') : phrase('Download');
  return (
    <li data-chosen={chosen}>
      <button type="button" role="switch" className={styles.model} aria-checked={chosen} onClick={onChoose}>
        <span className={styles.names}>
          <strong>{t(model.label)}</strong>
          <bdi>{t('{n} MB', { n: wholeMegabytes(model.approxBytes) })}</bdi>
          {chosen && <Badge tone="success">{t('Chosen')}</Badge>}
        </span>
        <span className={styles.modelNote}>{t(model.note)}</span>
      </button>
      <Button size="sm" icon={here ? Check : Download} disabled={here || coming} onClick={onDownload}>
        {t(here ? 'On this computer' : fetchLabel)}
      </Button>
      {coming && (
        <div className={styles.progress}>
          {progress ? (
            <DownloadProgress label={model.label} {...progress} />
          ) : (
            <Note>{t('Starting the download…')}</Note>
          )}
        </div>
      )}
    </li>
  );
}

function DownloadProgress({ label, loaded, total }: ByteProgress & { label: string }) {
  const t = useTranslate();
  const percent = downloadPercent(loaded, total);
  return (
    <>
      <ProgressBar label={t(label)} percent={percent} tone="mint" />
      <Row justify="space-between">
        <Note>
          {t('{n} of {total}', {
            n: said('{n} MB', { n: wholeMegabytes(loaded) }),
            total: said('{n} MB', { n: wholeMegabytes(total) }),
          })}
        </Note>
        <Note>{percent}%</Note>
      </Row>
    </>
  );
}
