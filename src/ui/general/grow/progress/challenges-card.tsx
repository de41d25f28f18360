// Today's challenge and the three of this week.
import { Flag } from 'lucide-react';
import { isInReach } from '../../../../shared/grow/play/challenges.ts';
import type { ChallengeView, PlayState } from '../../../../shared/grow/play/state.ts';
import { CheckMark } from '../../../kit/brand/brand-marks.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import { leadsSomewhere } from '../../../shell/views.ts';
import { challengeText, featureRoute, grouped } from '../texts.ts';
import { GrowBar } from '../widgets/meters.tsx';
import { FreezeIcon } from '../widgets/streak.tsx';
import styles from './progress.module.css';

const STAGGER_MS = 90;

interface ChallengeRowProps {
  challenge: ChallengeView;
  delay: number;
  tooLate?: boolean;
}

function ChallengeRow({ challenge, delay, tooLate = false }: ChallengeRowProps) {
  const t = useTranslate();
  const { value, target, done, freezes, xp } = challenge;
  const route = featureRoute(challenge);
  return (
    <div className={styles.challenge} data-done={done || undefined}>
      <span className={styles.mark}>{done ? <CheckMark size={15} /> : <Flag size={15} aria-hidden />}</span>
      <strong>{challengeText(challenge, t)}</strong>
      <Badge tone={done ? 'success' : 'neutral'}>
        {freezes > 0 && <FreezeIcon size={12} />}
        {freezes > 0 ? t('1 freeze') : t('+{n} XP', { n: xp })}
      </Badge>
      <GrowBar progress={target > 0 ? value / target : 0} done={done} delay={delay} />
      <span dir="ltr" className={styles.figures}>{`${grouped(value)} / ${grouped(target)}`}</span>
      {tooLate && <Muted>{t('Too few days are left for it this week.')}</Muted>}
      {!done && route && leadsSomewhere(route) && <a href={`#/${route}`}>{t('Show me how')}</a>}
    </div>
  );
}

export function ChallengesCard({
  challenges,
  week,
  today,
}: Pick<PlayState, 'challenges' | 'week' | 'today'>) {
  const t = useTranslate();
  const { daily, weekly } = challenges;
  return (
    <Card className={`${styles.card} ${styles.tall}`}>
      <h2>{t('Challenges')}</h2>
      {daily ? (
        <>
          <Eyebrow>{t('Today')}</Eyebrow>
          <ChallengeRow challenge={daily} delay={0} />
          <Eyebrow>{t('This week')}</Eyebrow>
          {weekly.map((challenge, index) => (
            <ChallengeRow
              key={challenge.id}
              challenge={challenge}
              delay={(index + 1) * STAGGER_MS}
              tooLate={!isInReach(challenge, week, today)}
            />
          ))}
        </>
      ) : (
        <Muted>{t('Pick a daily goal to start getting a challenge every day and three every week.')}</Muted>
      )}
    </Card>
  );
}
