// A recording's transcript, where a click cuts words from its edit or brings them back.
import { ExternalLink, FileVideo, FolderOpen, Redo2, Save, Square, Undo2 } from 'lucide-react';
import { useRef } from 'react';
import { SECOND_MS, stopwatch } from '../../../../shared/basics/time.ts';
import { wordsDirection } from '../../../../shared/language/direction.ts';
import type { VideoAction } from '../../../../shared/video/card-actions.ts';
import type { RecordingWord, RecordingWords } from '../../../../shared/video/footage/recording-words.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { ProgressBar } from '../../../kit/status/progress.tsx';
import { EmptyState, Loaded, Notice } from '../../../kit/status/states.tsx';
import type { PageProps } from '../../../shell/page-props.ts';
import styles from './recording.module.css';

interface LineProps {
  words: readonly RecordingWord[];
  onPress: (word: RecordingWord, goesOn: boolean) => void;
}

function Line({ words, onPress }: LineProps) {
  return (
    <p className={styles.line} dir={wordsDirection(words.map(({ w }) => w).join(' '))}>
      {words.map((word) => (
        <button
          key={word.i}
          type="button"
          aria-pressed={word.isCut}
          onClick={({ shiftKey }) => onPress(word, shiftKey)}
        >
          {word.w}
        </button>
      ))}
    </p>
  );
}

function Saving({ id, saving }: { id: string } & Required<Pick<RecordingWords, 'saving'>>) {
  const t = useTranslate();
  const stop = useAction(() => dorvane.video.act('footage', id, 'cancel'));
  const line = t(saving.message);
  return (
    <>
      <ProgressBar label={line} percent={saving.progress * 100} />
      <Row>
        <Muted>{line}</Muted>
        <Button size="sm" icon={Square} disabled={stop.busy} onClick={stop.run}>
          {t('Stop')}
        </Button>
      </Row>
    </>
  );
}

function Transcript({ id, recording }: { id: string; recording: RecordingWords }) {
  const t = useTranslate();
  const { name, seconds, lines, canUndo, canRedo, saving, error, savedName } = recording;
  /** Where a press with Shift begins. */
  const last = useRef<number>(undefined);
  const cut = useAction((words: number[], isCut: boolean) => dorvane.footage.cut(id, words, isCut));
  const step = useAction((direction: 'undo' | 'redo') => dorvane.footage.step(id, direction));
  const save = useAction(() => dorvane.footage.save(id));
  const show = useAction((action: VideoAction) => dorvane.video.act('footage', id, action));
  const failure = cut.error ?? step.error ?? save.error ?? show.error ?? error;

  const press = ({ i, isCut }: RecordingWord, goesOn: boolean) => {
    const from = goesOn ? (last.current ?? i) : i;
    const [first, end] = from < i ? [from, i] : [i, from];
    const chosen = lines.flat().filter((word) => first <= word.i && word.i <= end && word.isCut === isCut);
    last.current = i;
    cut.run(
      chosen.map((word) => word.i),
      !isCut,
    );
  };

  return (
    <>
      <Row>
        <Words as="strong" text={name} />
        <Muted>{t('{length} long', { length: stopwatch(seconds * SECOND_MS) })}</Muted>
      </Row>
      <Row>
        <Button icon={Undo2} disabled={!canUndo || step.busy} onClick={() => step.run('undo')}>
          {t('Undo')}
        </Button>
        <Button icon={Redo2} disabled={!canRedo || step.busy} onClick={() => step.run('redo')}>
          {t('Redo')}
        </Button>
        <Button variant="primary" icon={Save} disabled={Boolean(saving)} onClick={save.run}>
          {t('Save the video')}
        </Button>
      </Row>
      {saving && <Saving id={id} saving={saving} />}
      {failure && <Notice tone="danger">{t(failure)}</Notice>}
      {savedName && !saving && (
        <Row>
          <Muted>{t('Last saved as {name}', { name: savedName })}</Muted>
          <Button size="sm" icon={ExternalLink} onClick={() => show.run('open')}>
            {t('Open')}
          </Button>
          <Button size="sm" icon={FolderOpen} onClick={() => show.run('reveal')}>
            {t('Show in folder')}
          </Button>
        </Row>
      )}
      {lines.length > 0 ? (
        <Card>
          {lines.map((words) => (
            <Line key={words[0]?.i} words={words} onPress={press} />
          ))}
        </Card>
      ) : (
        <EmptyState icon={FileVideo} title={t('Nobody speaks in this recording')} />
      )}
    </>
  );
}

export function RecordingPage({ route }: Pick<PageProps, 'route'>) {
  const t = useTranslate();
  const [, id = ''] = route.split('/');
  const recording = useBridgeData(() => dorvane.footage.words(id), {
    key: id,
    reloadOn: dorvane.footage.onChanged,
    onFocus: true,
    area: 'footage',
  });
  return (
    <Page>
      <PageHeader
        title="Cut a recording by its words"
        lede="Click a word to cut it, and again to bring it back. With Shift, all words from the last one go too. Your recording itself stays as it is."
      />
      <Loaded from={recording}>
        {(found) =>
          found ? (
            <Transcript key={id} id={id} recording={found} />
          ) : (
            <EmptyState
              icon={FileVideo}
              title={t('No recording is open')}
              description={t(
                'Ask the agent to edit one, then press “Cut words” below the video on its card.',
              )}
            />
          )
        }
      </Loaded>
    </Page>
  );
}
