// The reader's speed, voice and habits, behind a button.
import { SlidersHorizontal } from 'lucide-react';
import { useRef, useState } from 'react';
import { readerSpeeds } from '../../../shared/reader/reader.ts';
import { DEFAULT_VOICE, englishVoiceChoices } from '../../../shared/speech/voices.ts';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { useDismiss } from '../../kit/controls/use-dismiss.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { SettingRow } from '../../kit/settings/pane-rows.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import styles from './reader.module.css';

const SAME_SPEED = 0.01;

interface OptionsProps {
  rate: number;
  isReading: boolean;
}

function ReaderSpeedMenu({ rate, isReading }: OptionsProps) {
  const t = useTranslate();
  const access = useSettings();
  const { settings, updateSettings } = access;
  const effect = isReading
    ? t('takes effect at the next sentence')
    : t('reads the sentence at the cursor so you can hear it');

  async function chooseVoice(readVoice: string): Promise<void> {
    await Promise.all([updateSettings({ readVoice }), dorvane.read.setVoice(readVoice)]);
    if (!isReading) await dorvane.read.again();
  }

  return (
    <div role="dialog" aria-label={t('Voice, speed, scrolling and page turning')} className={styles.options}>
      <SettingsRow title="SPEED">
        <Row>
          {readerSpeeds.map((speed) => (
            <Chip
              key={speed}
              selected={Math.abs(speed - rate) < SAME_SPEED}
              onClick={() => void dorvane.read.setSpeed(speed).catch(() => undefined)}
            >
              <bdi>{speed}×</bdi>
            </Chip>
          ))}
        </Row>
      </SettingsRow>
      <SettingsRow title="VOICE" description="For what is in English.">
        <Row>
          {englishVoiceChoices.map(({ id, name, note }) => (
            <Chip
              key={id}
              selected={id === (settings.readVoice.trim() || DEFAULT_VOICE)}
              title={`${name} — ${effect}`}
              onClick={() => void chooseVoice(id).catch(() => undefined)}
            >
              <bdi>{[name, note].filter(Boolean).join(' · ')}</bdi>
            </Chip>
          ))}
        </Row>
      </SettingsRow>
      <SettingRow of="readAutoScroll" />
      <SettingRow of="readFollowPages" />
      <SettingRow of="readOnOpen" />
    </div>
  );
}

export function ReaderOptions(props: OptionsProps) {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  const block = useRef<HTMLDivElement>(null);
  useDismiss(isOpen, [block], () => setOpen(false));
  return (
    <div ref={block}>
      <IconButton
        label={isOpen ? t('Close the reading controls') : t('Voice, speed, scrolling and page turning')}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <SlidersHorizontal size={16} aria-hidden />
      </IconButton>
      {isOpen && <ReaderSpeedMenu {...props} />}
    </div>
  );
}
