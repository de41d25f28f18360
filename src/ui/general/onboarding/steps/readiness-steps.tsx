// The steps that get the computer ready: the agent's key and wake word, and the offline download.
import { Download } from 'lucide-react';
import { useState } from 'react';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { wholeMegabytes } from '../../../../shared/text/file-size.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../../kit/controls/choices.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { pushKeyLabel } from '../../../kit/keys/key-names.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { downloadPercent } from '../../../shell/updates/update-texts.ts';
import { Note } from '../../settings/pane-parts.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import { agentKeyOf, BoxedRow, StepHeading, Tick, WithKeys, type StepProps } from './step-parts.tsx';
import { useMoveOn } from './use-move-on.ts';
import { useOfflineParts } from './use-offline-parts.ts';

const WAKE_POLL_MS = 500;

export function KeysStep({ texts: { hotkeys: texts }, settings, saveSettings, ...signals }: StepProps) {
  const linux = usePlatformCapabilities().os === 'linux';
  const capsOn = Boolean(settings.agentHotkeyAlt);
  const { isHeld } = agentKeyOf(settings);
  // Another key may have been set in its place.
  const key = settings.agentHotkeyAlt || 'capslock';
  const title = fillPlaceholders(texts.capsTitle, { key: pushKeyLabel(key) });
  // Pressed twice, the key leaves them as they were.
  const capitals = !linux ? texts.capitals : isHeld && texts.capitalsLinux;
  return (
    <>
      <StepHeading
        title={texts.title}
        lede={
          <WithKeys
            text={settings.agentHotkey ? texts.pushToTalk : texts.pushToTalkAlone}
            chords={{ key: settings.hotkey, agent: settings.agentHotkey }}
          />
        }
      />
      <Stack>
        <BoxedRow
          title={title}
          end={
            <ToggleSwitch
              label={title}
              on={capsOn}
              onChange={() => saveSettings({ agentHotkeyAlt: capsOn ? '' : 'capslock' })}
            />
          }
        >
          {isHeld ? texts.capsLede : texts.capsLedePressed}
          {key === 'capslock' && capitals && ` ${capitals}`}
        </BoxedRow>
        {settings.wakeWord ? (
          <WakeTest texts={texts} linux={linux} signals={signals} />
        ) : (
          <BoxedRow
            title={texts.wakeTitle}
            end={<Button onClick={() => saveSettings({ wakeWord: true })}>{texts.turnOn}</Button>}
          >
            {texts.wakeOff}
          </BoxedRow>
        )}
      </Stack>
    </>
  );
}

function WakeTest({
  texts,
  linux,
  signals,
}: {
  texts: OnboardingTexts['hotkeys'];
  linux: boolean;
  signals: Pick<StepProps, 'onReady' | 'onDone'>;
}) {
  const status = useBridgeData(() => dorvane.wake.status(), { everyMs: WAKE_POLL_MS }).data;
  // What was heard before this step does not count.
  const [baseline, setBaseline] = useState<number>();
  if (status && baseline === undefined) setBaseline(status.answered);
  const heard = status !== undefined && status.answered > (baseline ?? Infinity);
  useMoveOn('hotkeys', heard, signals);

  function line(): string {
    if (heard) return texts.heard;
    if (!status) return texts.wakeLede;
    if (status.hears) return `${texts.wakeLede} ${texts.listening}`;
    if (!status.installed) return texts.noModels;
    return linux ? texts.micClosedLinux : texts.micClosed;
  }

  return (
    <BoxedRow title={texts.wakeTitle} end={heard && <Tick />}>
      {line()}
    </BoxedRow>
  );
}

export function BackgroundStep({ texts: { background: texts }, settings, onReady, onComplete }: StepProps) {
  const t = useTranslate();
  const parts = useOfflineParts(settings);
  const { isKnown, model, voice, hasModel, hasVoice, isReady, isArriving, why } = parts;
  const progress = parts.progress?.total
    ? ` · ${downloadPercent(parts.progress.loaded, parts.progress.total)}%`
    : '';
  useSignalAfter(isReady || isArriving, 0, onReady);

  function start(): void {
    dorvane.local.download(model.id).catch(() => undefined);
    dorvane.agent.warmVoice().catch(() => undefined);
    // It joins both downloads, tries again later, and tells every page how they stand.
    dorvane.local.startProvisioning().catch(() => undefined);
    onComplete();
  }

  return (
    <>
      <StepHeading
        title={isReady ? texts.readyTitle : texts.title}
        lede={isReady ? texts.ready : isArriving ? texts.arriving : texts.line}
      />
      <BoxedRow title={t(model.label) + progress} end={hasModel && <Tick />}>
        {texts.recogniser} · <bdi>{t('{n} MB', { n: wholeMegabytes(model.approxBytes) })}</bdi>
      </BoxedRow>
      {voice && (
        <BoxedRow title={texts.voice} end={hasVoice && <Tick />}>
          {t(voice.message)}
        </BoxedRow>
      )}
      {isKnown && !isReady && !isArriving && (
        <Row>
          <Button variant="primary" size="lg" icon={Download} onClick={start}>
            {texts.button}
          </Button>
          {why && <Note role="status">{t(why)}</Note>}
        </Row>
      )}
    </>
  );
}
