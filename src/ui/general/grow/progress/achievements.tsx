// The ten achievements, each with its tier and the way to the next.
import {
  Bot,
  CalendarDays,
  Compass,
  Flag,
  Flame,
  Hourglass,
  Mic,
  Star,
  Target,
  Type,
  type LucideIcon,
} from 'lucide-react';
import type { AchievementId, AchievementState } from '../../../../shared/grow/play/achievements.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Grid } from '../../../kit/layout/stack.tsx';
import { achievementDescription, achievementTitle, achievementValueText, tierNumerals } from '../texts.ts';
import { GrowBar, TierPips } from '../widgets/meters.tsx';
import styles from './progress.module.css';

const STAGGER_MS = 40;

const achievementIcons: Record<AchievementId, LucideIcon> = {
  dictations: Mic,
  words: Type,
  saved: Hourglass,
  agent: Bot,
  streak: Flame,
  days: CalendarDays,
  goals: Target,
  challenges: Flag,
  explorer: Compass,
  level: Star,
};

function AchievementTile({ state, delay }: { state: AchievementState; delay: number }) {
  const t = useTranslate();
  const { id, tier, value, target } = state;
  const Icon = achievementIcons[id];
  // A duration such as "3h 20m" must stay in one piece inside Arabic text.
  const figure = (amount: number) => `\u2068${achievementValueText(id, amount, t)}\u2069`;
  return (
    <Card className={`${styles.achievement} grow-celebrate-in`} style={{ '--delay': `${delay}ms` }}>
      <div className={styles.achievementHead}>
        <span className={styles.achievementIcon} data-reached={tier > 0 || undefined}>
          <Icon size={19} aria-hidden />
        </span>
        <div className={styles.grows}>
          <h3>{achievementTitle(id, t)}</h3>
          <Muted>{achievementDescription(id, t)}</Muted>
        </div>
        {tier > 0 && <b className={styles.numeral}>{tierNumerals[tier]}</b>}
      </div>
      <div className={styles.apart}>
        <TierPips tier={tier} />
        <span className={styles.figures}>
          {target === null
            ? t('All five tiers')
            : t('{value} of {target}', { value: figure(value), target: figure(target) })}
        </span>
      </div>
      <GrowBar progress={target === null ? 1 : value / target} done={target === null} delay={delay} />
    </Card>
  );
}

export function AchievementsSection({ achievements }: { achievements: readonly AchievementState[] }) {
  const t = useTranslate();
  return (
    <Section title={t('Achievements')} description={t('Five tiers each, from your own counts.')}>
      <Grid gap={4} min={280}>
        {achievements.map((state, index) => (
          <AchievementTile key={state.id} state={state} delay={index * STAGGER_MS} />
        ))}
      </Grid>
    </Section>
  );
}
