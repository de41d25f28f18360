// Home: the first thing the user sees each day.
import { greetingLine } from '../../../shared/language/interface-text.ts';
import { firstName } from '../../../shared/language/person-name.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useGrowSnapshot } from '../../kit/data/use-grow-snapshot.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { IncognitoToggle } from '../../kit/incognito/incognito.tsx';
import { ShortcutKeys } from '../../kit/keys/key-caps.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { TemplateText } from '../../kit/language/template-text.tsx';
import { Page } from '../../kit/layout/page.tsx';
import { LanguageModelNotice, SpeechNotice } from '../../agent/providers/provider-notices.tsx';
import { RecordMyJobToggle } from '../../agent/skills/learn/record-my-job-toggle.tsx';
import { BrowserNotice } from '../integrations/helper/browser-notice.tsx';
import type { PageProps } from '../../shell/page-props.ts';
import { DayCard } from './cards/day-card.tsx';
import { HomeGrowth } from './cards/growth-cards.tsx';
import { LiveVoiceCard } from './cards/live-voice-card.tsx';
import { SavingsTiles, ScheduledList } from './cards/week-cards.tsx';
import { DayList } from './day/day-list.tsx';
import { timeOfDayWord } from './figures.ts';
import styles from './home.module.css';
import { HomeTaskBox } from './task-box.tsx';
import { useFitGap } from './use-fit-gap.ts';
import { useHomeLists, type HomeLists } from './use-home-lists.ts';

function Greeting({ now, hotkey, isHeld }: { now: number; hotkey: string; isHeld: boolean }) {
  const t = useTranslate();
  const { dir } = useUiLanguage();
  const { noKeys } = useWhatWorks();
  const { data: name } = useBridgeData(async () => firstName((await dorvane.lexicon.profile()).fullName));
  return (
    <header className={styles.header}>
      <h1>{greetingLine(t(timeOfDayWord(now)), name, dir)}</h1>
      <p>
        {noKeys ? (
          <span>
            {t(noKeys)} {t('To dictate, choose “Type” below and press the microphone.')}
          </span>
        ) : (
          <>
            <span>
              {hotkey ? (
                <TemplateText
                  text={t(isHeld ? 'Hold {keys} anywhere to talk' : 'Press {keys} anywhere to talk')}
                  slots={{ keys: <ShortcutKeys combo={hotkey} /> }}
                />
              ) : (
                t('No shortcut is set for dictation.')
              )}
            </span>
            <a href="#/settings/keys">{t('Change shortcuts')}</a>
          </>
        )}
      </p>
    </header>
  );
}

function Aside({ lists, typingWpm }: { lists: HomeLists; typingWpm: number }) {
  const [snapshot, setSnapshot] = useGrowSnapshot();
  return (
    <>
      {snapshot && <HomeGrowth snapshot={snapshot} onChange={setSnapshot} />}
      <ScheduledList routines={lists.routines} />
      <SavingsTiles lists={lists} typingWpm={typingWpm} week={snapshot?.view.play.week} />
    </>
  );
}

export function HomePage({ settings }: Pick<PageProps, 'settings'>) {
  const lists = useHomeLists();
  const [aside, asideStyle] = useFitGap();
  const { noKeys } = useWhatWorks();
  const isOff = settings.agentOffWithoutHelper === true;
  return (
    <Page width="wide" className={styles.page}>
      <Greeting now={lists.now} hotkey={settings.hotkey} isHeld={settings.hotkeyMode === 'hold'} />
      <SpeechNotice />
      <LanguageModelNotice ofAgent={!isOff} />
      {!isOff && noKeys && <BrowserNotice />}
      <DayCard />
      <LiveVoiceCard>
        <RecordMyJobToggle />
        <IncognitoToggle />
      </LiveVoiceCard>
      <HomeTaskBox hotkey={settings.hotkey} />
      <div className={styles.columns}>
        <DayList lists={lists} />
        <div ref={aside} className={styles.aside} style={asideStyle}>
          <Aside lists={lists} typingWpm={settings.typingWpm} />
        </div>
      </div>
    </Page>
  );
}
