// The floating list of the agent's finished runs.
import { Check, Trash2 } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import {
  filterSessions,
  groupByDay,
  summariseRuns,
  threadRows,
  totalsOf,
} from '../../../shared/agent/views/sessions.ts';
import { combinedUndo } from '../../../shared/basics/emitter.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { type Action, useAction } from '../../kit/data/use-action.ts';
import { useEvery } from '../../kit/data/use-timers.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { deleteWithUndo } from '../../kit/controls/deletions.tsx';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { FloatingPanel } from '../../kit/layout/floating-panel.tsx';
import { PanelSearch } from '../../kit/layout/panel-search.tsx';
import { savedText } from './saved-text.ts';
import { logFailure, SessionRow } from './session-row.tsx';
import styles from './sessions.module.css';

const SESSIONS_SEARCH_MIN = 5;
const CURSOR_MOVES: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

const close = () => void dorvane.sessions.close();

function useRunLog() {
  const [runs, setRuns] = useState<RunRow[]>();
  const [now, setNow] = useState(Date.now);
  const [openings, setOpenings] = useState(0);

  useEvery(MINUTE_MS, () => setNow(Date.now()));
  useEffect(() => {
    const load = () => void dorvane.sessions.list().then(setRuns, logFailure('could not read the run log'));
    load();
    const subscriptions = [
      dorvane.sessions.onChanged(load),
      dorvane.sessions.onOpened(() => {
        load();
        setNow(Date.now());
        setOpenings((count) => count + 1);
      }),
    ];
    return combinedUndo(subscriptions);
  }, []);

  return { runs, setRuns, now, openings };
}

function SessionStat({ value, caption, good }: { value: string | number; caption: string; good?: boolean }) {
  return (
    <p>
      <b data-shade={good && 'good'}>
        <bdi>{value}</bdi>
      </b>
      {caption}
    </p>
  );
}

function ClearHistory({ count, clear }: { count: number; clear: Action<[]> }) {
  const t = useTranslate();
  const [confirming, setConfirming] = useState(false);
  function confirm(): void {
    setConfirming(false);
    clear.run();
  }
  return (
    <div className={styles.footer}>
      {clear.error && <span role="alert">{t(clear.error)}</span>}
      {confirming ? (
        <>
          <bdi>{t('Delete all {n}?', { n: count })}</bdi>
          <Button size="sm" variant="danger" icon={Check} onClick={confirm}>
            {t('Yes')}
          </Button>
          <Button size="sm" variant="ghost" onClick={() => setConfirming(false)}>
            {t('Cancel')}
          </Button>
        </>
      ) : (
        <Button size="sm" variant="ghost" icon={Trash2} onClick={() => setConfirming(true)}>
          {t('Clear history')}
        </Button>
      )}
    </div>
  );
}

export function SessionsWindow() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { runs, setRuns, now, openings } = useRunLog();
  const [query, setQuery] = useState('');
  const [openId, setOpenId] = useState<string>();
  const rows = useMemo(() => summariseRuns(runs ?? []), [runs]);
  const sessions = useMemo(() => threadRows(rows), [rows]);
  const shown = useMemo(() => filterSessions(sessions, query), [sessions, query]);
  // Of the tasks: one session can hold several.
  const totals = totalsOf(rows);
  const nothing = useEmptyText(
    phrase(
      'Nothing here. Runs appear here the moment they finish — what you asked for, how it went, and how long it took.',
    ),
  );

  // The cursor belongs to one list: another query, or another number of sessions, has none.
  const listKey = `${sessions.length} ${query}`;
  const [cursor, setCursor] = useState({ listKey, index: -1 });
  if (cursor.listKey !== listKey) setCursor({ listKey, index: -1 });
  const atCursor = shown[cursor.index];

  const toggle = (id: string) => setOpenId(id === openId ? undefined : id);

  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent)) return;
    const move = CURSOR_MOVES[event.key];
    if (event.key === 'Escape' && query) setQuery('');
    else if (event.key === 'Escape') close();
    else if (event.key === 'Enter' && atCursor) toggle(atCursor.id);
    else if (move && shown.length > 0)
      setCursor({ listKey, index: clamp(cursor.index + move, 0, shown.length - 1) });
    else return;
    event.preventDefault();
  });

  function remove({ id, task }: Pick<RunRow, 'id' | 'task'>): void {
    setOpenId(undefined);
    deleteWithUndo({
      id,
      name: task,
      remove: async () => setRuns(await dorvane.sessions.remove(id)),
      onUndone: () => void dorvane.sessions.list().then(setRuns, logFailure('could not read the run log')),
    });
  }

  const clear = useAction(async () => {
    setOpenId(undefined);
    setRuns(await dorvane.sessions.clear());
  });

  return (
    <FloatingPanel
      title={t('Sessions')}
      badge={runs && <Badge>{sessions.length}</Badge>}
      closeTitle={t('Close (Esc)')}
      onClose={close}
      onHeight={(height) => void dorvane.sessions.resize(height)}
      above={
        <>
          {runs && (
            <div className={styles.stats}>
              <SessionStat
                value={sessions.length}
                caption={t(sessions.length === 1 ? 'session' : 'sessions')}
              />
              <SessionStat
                good
                value={totals.done}
                caption={t(totals.done === 1 ? 'task done' : 'tasks done')}
              />
              <SessionStat good value={savedText(totals.savedMs, t)} caption={t('saved you')} />
            </div>
          )}
          {sessions.length >= SESSIONS_SEARCH_MIN && (
            <PanelSearch
              key={openings}
              label={t('Search past sessions')}
              placeholder={t('Search what you asked for')}
              className={styles.search}
              value={query}
              onChange={setQuery}
            />
          )}
        </>
      }
      below={sessions.length > 0 && <ClearHistory key={openings} count={sessions.length} clear={clear} />}
    >
      {runs && shown.length === 0 && (
        <p className={styles.nothing} dir="auto">
          {sessions.length > 0 ? t('No session matches “{query}”.', { query: query.trim() }) : t(nothing)}
        </p>
      )}
      {groupByDay(shown, now, localeFor(code)).map(({ day, label, rows }) => (
        <section key={day}>
          <h2 className={styles.day}>
            <bdi>{t(label)}</bdi>
          </h2>
          {rows.map((session) => (
            <SessionRow
              key={session.id}
              session={session}
              now={now}
              open={session.id === openId}
              current={session === atCursor}
              onToggle={() => toggle(session.id)}
              onDelete={() => remove(session)}
            />
          ))}
        </section>
      ))}
    </FloatingPanel>
  );
}
