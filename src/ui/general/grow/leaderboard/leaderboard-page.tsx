// The boards of everyone who uses a hosted service, and the user's place on them.
import { CalendarDays, EyeOff, Flame, RefreshCw, Share2, Trophy, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import {
  BOARD_TABS,
  readBoard,
  type Board,
  type BoardAnswer,
  type BoardTab,
} from '../../../../shared/grow/board.ts';
import { localDayAt } from '../../../../shared/grow/counts.ts';
import { MascotWithLine } from '../../../kit/brand/mascot.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { Tabs } from '../../../kit/controls/choices.tsx';
import { Checkbox } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../../kit/status/states.tsx';
import { ShareStreakDialog } from '../share/share-dialog.tsx';
import { useGrowSnapshot } from '../../../kit/data/use-grow-snapshot.ts';
import { LeaderboardRow } from './leaderboard-row.tsx';
import styles from './leaderboard.module.css';

const leaderboardTabs: Record<BoardTab, { label: string; icon: LucideIcon }> = {
  streak: { label: phrase('Streaks'), icon: Flame },
  week: { label: phrase('This week'), icon: CalendarDays },
  level: { label: phrase('All time'), icon: Trophy },
};

const FAILURE_LINES = {
  signed_out: phrase('Sign in to see the leaderboard and your place on it.'),
  offline: phrase("You're offline. The leaderboard comes back when you're connected."),
  unavailable: phrase('The leaderboard is not available right now. Try again in a minute.'),
  hostedOnly: phrase(
    'The leaderboard needs a hosted Dorvane service. This copy runs on your computer alone.',
  ),
};

const OFFLINE: BoardAnswer = { ok: false, reason: 'offline' };

const todayInUtc = () => localDayAt(Date.now(), 0);

function BoardView({
  board,
  tab,
  today,
  onHide,
}: {
  board: Board;
  tab: BoardTab;
  today: string;
  onHide: (hidden: boolean) => void;
}) {
  const t = useTranslate();
  const { rows, me, total } = board;
  return (
    <Stack>
      {rows.length > 0 ? (
        <ol className={styles.rows}>
          {rows.map((row, index) => (
            <LeaderboardRow key={index} row={row} tab={tab} today={today} />
          ))}
        </ol>
      ) : (
        <EmptyState
          icon={Trophy}
          title={t(
            tab === 'week'
              ? 'No XP on the board yet this week. Be the first.'
              : 'Nobody is on the board yet. Be the first.',
          )}
        />
      )}
      {me && !rows.some((row) => row.me) && (
        <ul className={styles.rows}>
          <LeaderboardRow row={me} tab={tab} today={today} hidden={me.hidden} />
        </ul>
      )}
      <Row justify="space-between">
        <Muted>{t(total === 1 ? '1 person on this board' : '{n} people on this board', { n: total })}</Muted>
        <Checkbox checked={me?.hidden ?? false} onChange={onHide}>
          <span className={styles.hide}>
            <EyeOff size={15} aria-hidden />
            {t('Hide me from the leaderboard')}
          </span>
        </Checkbox>
      </Row>
    </Stack>
  );
}

export function LeaderboardPage() {
  const t = useTranslate();
  const [snapshot] = useGrowSnapshot();
  const [asked, setAsked] = useState<{ tab: BoardTab; turn: number }>({ tab: 'streak', turn: 0 });
  const [isSharing, setSharing] = useState(false);
  // The answer keeps what it was asked for: the old board stays, as it was, until the new one arrives.
  const { data: shown } = useBridgeData(
    async () => ({ ...asked, answer: await dorvane.grow.board(asked.tab).catch(() => OFFLINE) }),
    { key: asked.turn },
  );
  const isLoading = shown?.turn !== asked.turn;
  const load = (tab?: BoardTab) => setAsked((last) => ({ tab: tab ?? last.tab, turn: last.turn + 1 }));

  async function hide(hidden: boolean) {
    if (await dorvane.grow.hideFromBoard(hidden).catch(() => false)) load();
  }

  const tabs = BOARD_TABS.map((value) => ({
    value,
    label: t(leaderboardTabs[value].label),
    icon: leaderboardTabs[value].icon,
  }));
  return (
    <Page>
      <PageHeader
        title="Leaderboard"
        lede="Streaks and XP of everyone using Dorvane. First names only; you can hide yourself any time."
        actions={
          snapshot && (
            <Button icon={Share2} onClick={() => setSharing(true)}>
              {t('Share your streak')}
            </Button>
          )
        }
      />
      {snapshot && (
        <Card variant="dark">
          <MascotWithLine snapshot={snapshot} surface="dark" size={84} />
        </Card>
      )}
      <div className={styles.board}>
        <IconButton
          label={t('Refresh')}
          className={styles.refresh}
          disabled={isLoading}
          onClick={() => load()}
        >
          <RefreshCw size={15} aria-hidden />
        </IconButton>
        <Tabs label={t('Leaderboard')} value={asked.tab} options={tabs} onChange={load}>
          {!shown ? (
            <LoadingState />
          ) : shown.answer.ok ? (
            <BoardView
              board={readBoard(shown.answer.board)}
              tab={shown.tab}
              today={snapshot?.view.play.today ?? todayInUtc()}
              onHide={(hidden) => void hide(hidden)}
            />
          ) : (
            <Notice tone={shown.answer.hostedOnly ? 'neutral' : 'danger'}>
              {t(FAILURE_LINES[shown.answer.hostedOnly ? 'hostedOnly' : shown.answer.reason])}
            </Notice>
          )}
        </Tabs>
      </div>
      {isSharing && snapshot && <ShareStreakDialog snapshot={snapshot} onClose={() => setSharing(false)} />}
    </Page>
  );
}
