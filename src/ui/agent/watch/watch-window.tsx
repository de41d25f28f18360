// The window on the agent's own browser: its pages, who works on each, and a live picture of one of them.
import { useEffect, useState } from 'react';
import type { TakeOverAnswer, WatchFrame, WatchState } from '../../../shared/browser/watch.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { OneLine } from '../../kit/language/one-line.tsx';
import styles from './watch.module.css';

const NOT_RUNNING: WatchState = { mode: null, selected: null, pages: [] };

function statusLine({ mode }: WatchState): string {
  if (mode === 'user')
    return phrase('You have it. Its window is open in front of you — hand it back when you are done.');
  if (mode === 'job') return phrase('A job is working here, off your screen.');
  return phrase('Not running. It starts when a job needs a web page.');
}

type Busy = 'taking' | 'handing' | null;

/** Taking over and handing back. The state itself changes with the next one that is pushed. */
function useDriver() {
  const [busy, setBusy] = useState<Busy>(null);
  const [error, setError] = useState('');
  async function change(turn: Busy, ask: () => Promise<TakeOverAnswer>, otherwise: string) {
    setBusy(turn);
    setError('');
    const answer = await ask().catch((failure: unknown) => ({ ok: false, reason: errorMessage(failure) }));
    setBusy(null);
    if (!answer.ok) setError(answer.reason || otherwise);
  }
  return {
    busy,
    error,
    takeOver: () => change('taking', () => dorvane.watch.takeOver(), phrase('It could not be opened.')),
    handBack: () => change('handing', () => dorvane.watch.handBack(), phrase('It could not be handed back.')),
  };
}

function DriverButton({ mode, driver }: Pick<WatchState, 'mode'> & { driver: ReturnType<typeof useDriver> }) {
  const t = useTranslate();
  const { busy, takeOver, handBack } = driver;
  if (mode === 'user') {
    return (
      <Button variant="primary" busy={busy !== null} onClick={() => void handBack()}>
        {t(busy === 'handing' ? 'Handing back…' : 'Hand back')}
      </Button>
    );
  }
  return (
    <Button variant="primary" busy={busy !== null} disabled={mode === null} onClick={() => void takeOver()}>
      {t(busy === 'taking' ? 'Opening…' : 'Take over')}
    </Button>
  );
}

function PageList({ pages, selected }: Pick<WatchState, 'pages' | 'selected'>) {
  const t = useTranslate();
  if (pages.length === 0) {
    return (
      <p className={styles.nothing} dir="auto">
        {t('No pages open.')}
      </p>
    );
  }
  return pages.map(({ id, title, url, driver }) => (
    <button
      key={id}
      type="button"
      className={styles.page}
      aria-pressed={id === selected}
      onClick={() => void dorvane.watch.select(id)}
    >
      <OneLine as="strong" text={title || url} />
      <span dir="ltr">{url}</span>
      <OneLine as="em" text={typeof driver === 'string' ? driver : t(driver)} />
    </button>
  ));
}

function Picture({ state: { mode, selected, pages } }: { state: WatchState }) {
  const t = useTranslate();
  const [frame, setFrame] = useState<WatchFrame>();
  useEffect(() => dorvane.watch.onFrame(setFrame), []);
  if (mode === 'user') {
    const words =
      'The pages are in a browser window on your screen. Anything you do there is what the job picks up from when you hand it back.';
    return (
      <p className={styles.nothing} dir="auto">
        {t(words)}
      </p>
    );
  }
  if (selected === null || frame?.page !== selected) {
    return (
      <p className={styles.nothing} dir="auto">
        {t(selected === null ? 'Nothing to show.' : 'Waiting for a picture…')}
      </p>
    );
  }
  return <img src={frame.dataUrl} alt={pages.find(({ id }) => id === selected)?.title ?? ''} />;
}

export function WatchWindow() {
  const t = useTranslate();
  const driver = useDriver();
  const { data: state = NOT_RUNNING } = useBridgeData(() => dorvane.watch.state(), {
    follow: dorvane.watch.onState,
    area: 'watch',
  });
  return (
    <main className={styles.window}>
      <header className={styles.header}>
        <div>
          <h1>
            <bdi>{t("Dorvane's browser")}</bdi>
          </h1>
          <p role="status">
            <bdi>{t(statusLine(state))}</bdi>
          </p>
        </div>
        <DriverButton mode={state.mode} driver={driver} />
      </header>
      {driver.error && (
        <p role="alert" className={styles.error} dir="auto">
          {t(driver.error)}
        </p>
      )}
      <div className={styles.body}>
        <nav className={styles.pages}>
          <PageList {...state} />
        </nav>
        <section className={styles.picture}>
          <Picture state={state} />
        </section>
      </div>
    </main>
  );
}
