// The window of a ringing alarm. It covers the display until the alarm is stopped or snoozed; the main process closes it.
import { useEffect, useEffectEvent, useState } from 'react';
import type { RingingAlarm } from '../../../../shared/notes/reminder.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { BrandMarkTwoTone } from '../../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useLiveSettings } from '../../../kit/data/use-settings.ts';
import { useSpeechModel } from '../../../kit/data/what-works.tsx';
import { useEvery } from '../../../kit/data/use-timers.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { keyComboLabel } from '../../../kit/keys/key-names.ts';
import { LanguageProvider, useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { minutesHoursText } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import styles from './alarm.module.css';
import { useAlarmTone } from './alarm-tone.ts';

const ALARM_SNOOZE_MINUTES = 5;
const CLOCK_MS = 5000;

function LateNotice({ lateMs, dueAt }: RingingAlarm) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  if (lateMs <= 0) return null;
  const times = { time: minutesHoursText(lateMs, t), at: timeOfDay(new Date(dueAt), code) };
  return <p className={styles.late}>{t('Missed by {time} — set for {at}.', times)}</p>;
}

interface AlarmViewProps {
  alarm: RingingAlarm | null;
  /** It brings the keyboard here. Empty when there is none. */
  agentKey: string;
  /** Push-to-talk has a key, and something to write down what is said. */
  canSay: boolean;
  onEnd: (minutes: number) => void;
}

function AlarmView({ alarm, agentKey, canSay, onEnd }: AlarmViewProps) {
  const t = useTranslate();
  const { code, dir } = useUiLanguage();
  const [now, setNow] = useState(() => new Date());
  useEvery(CLOCK_MS, () => setNow(new Date()));
  return (
    <main className={styles.window} data-surface="dark" dir={dir} lang={code}>
      <BrandMarkTwoTone size={56} />
      <time className={styles.clock}>{timeOfDay(now, code)}</time>
      <Words as="h1" className={styles.label} text={alarm?.text.trim() || t('Alarm')} />
      {alarm && <LateNotice {...alarm} />}
      <div className={styles.buttons}>
        <Button variant="primary" size="lg" autoFocus onClick={() => onEnd(0)}>
          {t('Stop')}
        </Button>
        <Button size="lg" onClick={() => onEnd(ALARM_SNOOZE_MINUTES)}>
          {t('Snooze {minutes} min', { minutes: ALARM_SNOOZE_MINUTES })}
        </Button>
      </div>
      <p className={styles.hint}>
        {agentKey && t('Hold {keys} to bring the keyboard here, and Esc snoozes.', { keys: agentKey })}{' '}
        {canSay && t('Or press your push-to-talk key and say “stop” or “snooze”.')}
      </p>
    </main>
  );
}

export function AlarmWindow() {
  const { data: alarm = null } = useBridgeData(() => dorvane.alarm.current(), {
    follow: dorvane.alarm.onRing,
  });
  const { settings } = useLiveSettings();
  const { lacks } = useSpeechModel(settings?.transcription);
  const [ducked, setDucked] = useState(false);
  const tone = useAlarmTone(ducked);

  const hearDucking = useEffectEvent(() => dorvane.alarm.onDuck(setDucked));
  useEffect(() => hearDucking(), []);

  function end(minutes: number): void {
    tone.stop();
    void dorvane.alarm.stop(minutes);
  }
  useWindowEvent('keydown', (event) => {
    if (event instanceof KeyboardEvent && event.key === 'Escape') end(ALARM_SNOOZE_MINUTES);
  });

  return (
    <LanguageProvider language={settings?.uiLanguage} applyToDocument={false}>
      <AlarmView
        alarm={alarm}
        agentKey={keyComboLabel(settings?.agentHotkeyAlt || settings?.agentHotkey)}
        canSay={settings?.hotkey !== '' && lacks === null}
        onEnd={end}
      />
    </LanguageProvider>
  );
}
