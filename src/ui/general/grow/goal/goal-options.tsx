// The four daily goals as a radio group, and the picker that changes the goal at once.
import { useId } from 'react';
import { GOAL_IDS, GOALS, type GoalId } from '../../../../shared/grow/play/goals.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import { goalDescription, goalLabel } from '../texts.ts';
import type { SetSnapshot } from '../../../kit/data/use-grow-snapshot.ts';
import styles from './goal.module.css';

interface GoalOptionsProps {
  value: GoalId | null;
  onChoose: (goal: GoalId) => void;
  /** Two columns, without the descriptions. */
  compact?: boolean;
}

export function GoalOptions({ value, onChoose, compact }: GoalOptionsProps) {
  const t = useTranslate();
  const name = useId();
  return (
    <div
      role="radiogroup"
      aria-label={t('Daily goal')}
      className={classNames(styles.options, compact && styles.compact)}
    >
      {GOAL_IDS.map((goal) => (
        <label key={goal} className={styles.option}>
          <input type="radio" name={name} checked={goal === value} onChange={() => onChoose(goal)} />
          <span className={styles.texts}>
            <strong>{goalLabel(goal, t)}</strong>
            {!compact && <span>{goalDescription(goal, t)}</span>}
          </span>
          <span className={styles.xp}>{t('{n} XP a day', { n: GOALS[goal] })}</span>
        </label>
      ))}
    </div>
  );
}

export function DailyGoalPicker({ goal, onChange }: { goal: GoalId | null; onChange: SetSnapshot }) {
  const change = useAction(async (next: GoalId) => onChange(await dorvane.grow.setGoal(next)));
  return <GoalOptions compact value={goal} onChoose={(next) => !change.busy && change.run(next)} />;
}
