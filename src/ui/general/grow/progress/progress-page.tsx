// The Progress page: the streak, the daily goal, the level, challenges, freezes and achievements.
import { Share2, Trophy } from 'lucide-react';
import { useState } from 'react';
import { FIRST_USE_XP } from '../../../../shared/grow/play/state.ts';
import { Button, LinkButton } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { DailyGoalPicker } from '../goal/goal-options.tsx';
import { ShareStreakDialog } from '../share/share-dialog.tsx';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { useGrowSnapshot, type SnapshotProps } from '../../../kit/data/use-grow-snapshot.ts';
import { AchievementsSection } from './achievements.tsx';
import { ChallengesCard } from './challenges-card.tsx';
import { FreezesCard, WagerCard } from './freeze-cards.tsx';
import { LevelCard } from './level-card.tsx';
import styles from './progress.module.css';
import { StreakHero } from './streak-hero.tsx';

function HowXpWorks({ snapshot, onChange }: SnapshotProps) {
  const t = useTranslate();
  return (
    <Card className={styles.halves}>
      <Stack>
        <h2>{t('How XP works')}</h2>
        <ul className={styles.lines}>
          <li>
            {t('A dictation: 1 XP, and 1 more for every 20 words, up to 6. Under three words earns nothing.')}
          </li>
          <li>{t('A finished agent task: 5 XP.')}</li>
          <li>
            {t(
              'A question to Ask 3 XP, and 3 more for each thing that it does for you; a meeting 10 XP; a note, a reminder, an alarm, Fix, reading aloud or a voice shortcut 2 XP; naming a song 1 XP.',
            )}
          </li>
          <li>{t('A reminder that you say or write is kept as a note too, and earns the XP of both.')}</li>
          <li>
            {t('The first time you use each of these: {n} XP. An alarm counts as a reminder.', {
              n: FIRST_USE_XP,
            })}
          </li>
          <li>{t("Your daily goal's chest, challenges and Double or Nothing pay on top.")}</li>
        </ul>
      </Stack>
      <Stack>
        <h2>{t('Your daily goal')}</h2>
        <Muted>{t('XP a day. Changing it counts from today; past days keep the goal they had.')}</Muted>
        <DailyGoalPicker goal={snapshot.view.play.goal.id} onChange={onChange} />
      </Stack>
    </Card>
  );
}

export function ProgressPage() {
  const t = useTranslate();
  const [snapshot, setSnapshot] = useGrowSnapshot();
  const [isSharing, setSharing] = useState(false);
  const isHosted = useIsHosted();
  if (!snapshot) return <div aria-busy />;

  const { play } = snapshot.view;
  const actions = (
    <>
      {isHosted && (
        <LinkButton href="#/leaderboard" icon={Trophy}>
          {t('Leaderboard')}
        </LinkButton>
      )}
      <Button variant="primary" icon={Share2} onClick={() => setSharing(true)}>
        {t('Share')}
      </Button>
    </>
  );
  return (
    <Page width="wide" className={styles.page}>
      <PageHeader
        title="Progress"
        lede="Your streak, your daily goal and everything you've done with Dorvane. Every number here is your own."
        actions={actions}
      />
      <div className={styles.cards}>
        <StreakHero snapshot={snapshot} />
        <LevelCard snapshot={snapshot} />
        <ChallengesCard {...play} />
        <FreezesCard held={play.streak.freezes} />
        <WagerCard snapshot={snapshot} onChange={setSnapshot} />
      </div>
      <AchievementsSection achievements={play.achievements} />
      <HowXpWorks snapshot={snapshot} onChange={setSnapshot} />
      {isSharing && <ShareStreakDialog snapshot={snapshot} onClose={() => setSharing(false)} />}
    </Page>
  );
}
