// What a celebration shows, by the kind of its moment.
import { useEffect, useRef, type ReactNode } from 'react';
import { momentKind } from '../../../../shared/grow/moments.ts';
import { ACHIEVEMENTS } from '../../../../shared/grow/play/achievements.ts';
import { questById } from '../../../../shared/grow/play/challenges.ts';
import {
  CHEST_XP,
  FREEZE_EVERY_LEVELS,
  WAGER_STAKE,
  WAGER_WIN,
  type PlayState,
} from '../../../../shared/grow/play/state.ts';
import { CheckMark } from '../../../kit/brand/brand-marks.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import {
  achievementDescription,
  achievementTitle,
  challengeText,
  milestoneLine,
  milestoneTitle,
  tierNumerals,
} from '../texts.ts';
import { burstSparks } from '../widgets/bursts.ts';
import { FreezeIcon, FreezeSlots } from '../widgets/streak.tsx';
import styles from './celebration.module.css';
import { CelebrateCheck, FreezeHero, GoalHero, LevelHero, StreakDayHero, TierHero } from './heroes.tsx';
import { JourneyPath } from './journey-path.tsx';

/** When the first sparks fly, for the kinds that get any. A goal's wait for its chest to open. */
const SPARKS_AFTER_MS: Partial<Record<string, number>> = { level: 380, wager: 380, tier: 380, goal: 640 };
const SECOND_SPARKS = { afterMs: 180, count: 22, distance: 210 };

interface Content {
  hero?: ReactNode;
  title: string;
  line?: string;
  /** A number is XP. */
  reward?: 'freeze' | number;
  path?: ReactNode;
}

/** `parts` are those of the moment's key, after its kind. */
type ContentMaker = (facts: { parts: string[]; play: PlayState; t: Translate }) => Content | undefined;

function challengeContent(id: string | undefined, line: string, t: Translate): Content {
  const challenge = questById(id ?? '');
  return { title: challengeText(challenge, t), line, reward: challenge?.freezes ? 'freeze' : challenge?.xp };
}

const CONTENTS: Partial<Record<string, ContentMaker>> = {
  streak({ play, t }) {
    const n = play.streak.current;
    return {
      hero: <StreakDayHero play={play} />,
      title: n === 1 ? t('You started a streak') : t('{n}-day streak', { n }),
      line:
        n === 1
          ? t('Use Dorvane tomorrow and it becomes two.')
          : t('Today counts. Come back tomorrow to make it {n}.', { n: n + 1 }),
      path: <JourneyPath kind="streak" reached={n} />,
    };
  },
  goal: ({ play: { goal }, t }) => ({
    hero: <GoalHero holdsFreeze={goal.chest === 'freeze'} />,
    title: t('Daily goal reached'),
    line: t('{n} XP today. The chest is yours.', { n: goal.today }),
    reward: goal.chest === 'freeze' ? 'freeze' : CHEST_XP,
  }),
  level({ parts, play, t }) {
    const level = Number(parts[0]) || play.level.level;
    const sinceFreeze = level % FREEZE_EVERY_LEVELS;
    return {
      hero: <LevelHero level={level} />,
      title: t('Level {n}', { n: level }),
      line: t('Level {m} brings a streak freeze.', { m: level - sinceFreeze + FREEZE_EVERY_LEVELS }),
      reward: sinceFreeze === 0 ? 'freeze' : undefined,
      path: <JourneyPath kind="level" reached={level} />,
    };
  },
  tier({ parts, t }) {
    const id = ACHIEVEMENTS.find((achievement) => achievement.id === parts[0])?.id;
    const tier = Number(parts[1]) || 1;
    return (
      id && {
        hero: <TierHero tier={tier} />,
        title: `${achievementTitle(id, t)} ${tierNumerals[tier]}`,
        line: achievementDescription(id, t),
      }
    );
  },
  daily: ({ parts, t }) => challengeContent(parts[1], t("Today's challenge, done."), t),
  weekly: ({ parts, t }) => challengeContent(parts[1], t("This week's challenge, done."), t),
  wager: ({ t }) => ({
    hero: <FreezeSlots held={WAGER_WIN} max={WAGER_WIN} size={44} />,
    title: t('Double or Nothing: won'),
    line: t('Seven days in a row. You staked one freeze and got two.'),
  }),
  wagerlost: ({ t }) => ({
    hero: <FreezeSlots held={0} max={WAGER_STAKE} size={44} />,
    title: t('Double or Nothing: lost'),
    line: t('A day was missed, so the staked freeze is gone. Start again whenever you like.'),
  }),
  freeze: ({ play, t }) => ({
    hero: <FreezeHero />,
    title: t('A freeze saved your streak'),
    line: t('Yesterday was covered, and today counts. {n} days and going.', { n: play.streak.current }),
  }),
};

function entering(delayMs: number, className = '') {
  return { className: `grow-celebrate-in ${className}`, style: { '--delay': `${delayMs}ms` } };
}

function contentOf(moment: string, play: PlayState, t: Translate): Content {
  const made = CONTENTS[momentKind(moment)]?.({ parts: moment.split(':').slice(1), play, t });
  return made ?? { title: milestoneTitle(moment, t), line: milestoneLine(moment, t) };
}

export function CelebrationMoment({
  moment,
  others,
  play,
  titleId,
}: {
  moment: string;
  others: string[];
  play: PlayState;
  titleId: string;
}) {
  const t = useTranslate();
  const stage = useRef<HTMLDivElement>(null);
  const sparksAfter = SPARKS_AFTER_MS[momentKind(moment)];
  const { hero, title, line, reward, path } = contentOf(moment, play, t);

  useEffect(() => {
    if (sparksAfter === undefined) return;
    const timers = [
      setTimeout(() => burstSparks(stage.current), sparksAfter),
      setTimeout(() => burstSparks(stage.current, SECOND_SPARKS), sparksAfter + SECOND_SPARKS.afterMs),
    ];
    return () => timers.forEach(clearTimeout);
  }, [sparksAfter]);

  return (
    <div className={styles.body}>
      <div ref={stage} className={styles.hero} data-big={sparksAfter === undefined ? undefined : true}>
        {hero ?? <CelebrateCheck size={120} />}
      </div>
      <h2 id={titleId} {...entering(220, styles.title)}>
        {title}
      </h2>
      {line && <p {...entering(320, styles.line)}>{line}</p>}
      {reward !== undefined && (
        <p {...entering(420, styles.reward)}>
          {reward === 'freeze' && <FreezeIcon size={16} />}
          {reward === 'freeze' ? t('A streak freeze') : t('+{n} XP', { n: reward })}
        </p>
      )}
      {path && <div {...entering(480, styles.pathRoom)}>{path}</div>}
      {others.length > 0 && (
        <ul {...entering(560, styles.others)}>
          {others.map((other) => (
            <li key={other}>
              {momentKind(other) !== 'wagerlost' && <CheckMark size={12} />}
              {contentOf(other, play, t).title}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
