// Notes of a talk that has no call: starting them, and following whatever is being recorded now.
import { Mic, NotebookPen, Square } from 'lucide-react';
import { useState } from 'react';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import { clock } from '../../../../shared/meetings/display.ts';
import { isRecordingPhase, type MeetView } from '../../../../shared/meetings/view.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useEmptyText } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card, IconTile } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { joined } from '../dates.ts';

const ABOUT = phrase(
  'For a talk with no call to join — a walk, a lunch, a phone on speaker. Writes down everything said near your microphone, word for word, until you stop it. It shows up in Notes too.',
);
const ABOUT_SOUND_ALONE = phrase(
  'For a talk with no call to join — a walk, a lunch, a phone on speaker. Records everything said near your microphone until you stop it, and writes it down once a speech provider is set. It shows up in Notes too.',
);
const FAILED = phrase('That did not work. Nothing was changed.');

interface NotesProps {
  view: MeetView | null;
  onNotice: (message: Sayable) => void;
}

function useRunning(onNotice: NotesProps['onNotice']) {
  const [busy, setBusy] = useState(false);
  async function run(action: () => Promise<OkResult<Sayable> | null>): Promise<void> {
    setBusy(true);
    try {
      onNotice((await action())?.message ?? '');
    } catch {
      onNotice(FAILED);
    }
    setBusy(false);
  }
  return { busy, run: (action: () => Promise<OkResult<Sayable> | null>) => void run(action) };
}

function Recording({ view, onNotice }: NotesProps & { view: MeetView }) {
  const t = useTranslate();
  const { missing } = usePlatformCapabilities();
  const { recordings } = useWhatWorks();
  const { busy, run } = useRunning(onNotice);
  const cannotHide = missing('share-hiding');
  const { title, elapsed, words } = view;
  const count = words === 1 ? t('1 word so far') : t('{count} words so far', { count: words });
  const note = cannotHide
    ? `${t('The live transcript opens beside the call. Type your own notes there as you go.')} ${t(cannotHide)}`
    : t(
        'The live transcript opens beside the call, on your screen only — Windows keeps that window out of screen shares and recordings. Type your own notes there as you go.',
      );
  return (
    <Card>
      <Stack>
        <Row justify="space-between">
          <div>
            <h2 dir="auto">
              {t(recordings.isSet ? 'Taking notes — {title}' : 'Recording — {title}', { title })}
            </h2>
            <Row>
              <Badge tone="danger" dot="live">
                <span dir="ltr">{clock(elapsed * SECOND_MS)}</span>
              </Badge>
              {recordings.isSet && <Muted>{joined(count)}</Muted>}
            </Row>
          </div>
          <Row>
            <Button disabled={busy} onClick={() => run(() => dorvane.meet.openLive())}>
              {t('Show live transcript')}
            </Button>
            <Button
              variant="primary"
              icon={Square}
              disabled={busy}
              onClick={() => run(() => dorvane.meet.stop().then(() => null))}
            >
              {t('Stop')}
            </Button>
          </Row>
        </Row>
        <Muted>{note}</Muted>
      </Stack>
    </Card>
  );
}

export function NotesWithoutCall({ view, onNotice }: NotesProps) {
  const t = useTranslate();
  const { busy, run } = useRunning(onNotice);
  const { recordings } = useWhatWorks();
  const about = useEmptyText(recordings.isSet ? ABOUT : ABOUT_SOUND_ALONE);
  if (view && isRecordingPhase(view.phase)) return <Recording view={view} onNotice={onNotice} />;
  if (view?.phase === 'wrapping')
    return (
      <Card>
        <h2>{t('Writing up the meeting')}</h2>
        <Muted role="status">{view.status ? t(view.status) : t('Finishing up')}</Muted>
      </Card>
    );
  return (
    <Card>
      <Row gap={4} justify="space-between">
        <IconTile icon={Mic} tone="accent" />
        <div style={{ flex: '1 1 320px' }}>
          <h2>{t('New note')}</h2>
          <Muted>{t(about)}</Muted>
          {view?.phase === 'idle' && view.status && <p role="status">{t(view.status)}</p>}
        </div>
        <Button
          variant="primary"
          icon={NotebookPen}
          busy={busy}
          onClick={() => run(() => dorvane.meet.startNotes())}
        >
          {t('New note')}
        </Button>
      </Row>
    </Card>
  );
}
