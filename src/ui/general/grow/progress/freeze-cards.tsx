// The streak freezes that are held, and the wager that stakes one.
import { addDays } from '../../../../shared/grow/days.ts';
import { MAX_FREEZES, WAGER_DAYS } from '../../../../shared/grow/play/state.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import type { SnapshotProps } from '../../../kit/data/use-grow-snapshot.ts';
import { FreezeSlots } from '../widgets/streak.tsx';
import styles from './progress.module.css';

const RESULT_SHOWN_DAYS = 2;

export function FreezesCard({ held }: { held: number }) {
  const t = useTranslate();
  return (
    <Card className={styles.card}>
      <h2>{t('Streak freezes')}</h2>
      <div className={styles.beside}>
        <FreezeSlots held={held} max={MAX_FREEZES} />
        <strong>
          {t(held === 0 ? 'None held right now.' : held === 1 ? '1 held.' : '{n} held.', { n: held })}
        </strong>
      </div>
      <Stack gap={2}>
        <p>
          {t("A freeze covers one day you don't use Dorvane, so the streak survives it. You can hold two.")}
        </p>
        <div>
          <Muted>{t('· Everybody begins with one.')}</Muted>
          <Muted>{t('· Reach your daily goal while holding none: the chest gives one.')}</Muted>
          <Muted>{t('· Use Dorvane on 5 days in a week.')}</Muted>
          <Muted>{t('· Every fifth level.')}</Muted>
          <Muted>{t('· Win Double or Nothing.')}</Muted>
        </div>
        <Muted>{t('A freeze with no room for it becomes 10 XP.')}</Muted>
      </Stack>
    </Card>
  );
}

function RunningWager({ done }: { done: number }) {
  const t = useTranslate();
  const figures = { n: done, total: WAGER_DAYS };
  return (
    <Stack justify="center">
      <div className={styles.segments} role="img" aria-label={t('Day {n} of {total}', figures)}>
        {Array.from({ length: WAGER_DAYS }, (_, index) => (
          <span key={index} data-done={index < done || undefined} />
        ))}
      </div>
      <strong>{t('Day {n} of {total}. Keep going.', figures)}</strong>
    </Stack>
  );
}

function WagerOffer({ snapshot, onChange }: SnapshotProps) {
  const t = useTranslate();
  const { wager, canWager, today, streak } = snapshot.view.play;
  const stake = useAction(async () => {
    const answer = await dorvane.grow.startWager();
    onChange(answer.snapshot);
    return answer;
  });
  const isRecent = wager?.settledOn && wager.settledOn >= addDays(today, -RESULT_SHOWN_DAYS);
  return (
    <Stack gap={2} align="start" justify="center">
      {isRecent && (
        <strong>{t(wager.status === 'won' ? 'You won: two freezes for one.' : 'That one was lost.')}</strong>
      )}
      <Button variant="primary" disabled={!canWager} busy={stake.busy} onClick={() => stake.run()}>
        {t('Stake a freeze')}
      </Button>
      {!canWager && (
        <Muted>
          {t(streak.freezes > 0 ? 'You can stake again tomorrow.' : 'You need a streak freeze to stake.')}
        </Muted>
      )}
      {stake.error && (
        <Notice tone="danger">{t("That didn't start. Check your connection and try again.")}</Notice>
      )}
    </Stack>
  );
}

export function WagerCard(props: SnapshotProps) {
  const t = useTranslate();
  const { wager } = props.snapshot.view.play;
  return (
    <Card className={styles.halves}>
      <Stack gap={2}>
        <h2>{t('Double or Nothing')}</h2>
        <Muted>
          {t(
            "Stake one streak freeze. Use Dorvane 7 days in a row and you get two back. Miss a day and the staked one is gone. A day covered by a freeze doesn't count.",
          )}
        </Muted>
      </Stack>
      {wager?.status === 'running' ? <RunningWager done={wager.done} /> : <WagerOffer {...props} />}
    </Card>
  );
}
