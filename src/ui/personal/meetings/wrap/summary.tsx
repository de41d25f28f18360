// The written summary of a meeting, in the form that the user chooses.
import { Volume2 } from 'lucide-react';
import { useState } from 'react';
import { SUMMARY_TEMPLATE_LABELS, summaryTexts } from '../../../../shared/meetings/display.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Select } from '../../../kit/controls/fields.tsx';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { ShareMeetingBlock } from '../../../agent/team/memory/share-meeting-block.tsx';
import { RichSummaryText } from '../../ask/answer/answer-text.tsx';
import { SaveToGoogleDocsButton } from '../../notes/save-to-google-docs.tsx';
import type { WrapSectionProps } from './section-props.ts';
import styles from './wrap.module.css';

const NOT_WRITTEN = phrase("The summary couldn't be written just now");
const NOT_READ = phrase("The summary couldn't be read aloud");

const KINDS = Object.entries(SUMMARY_TEMPLATE_LABELS).map(([value, label]) => ({ value, label }));

export function SummarySection({ wrap, onWrap, onFlash }: WrapSectionProps) {
  const t = useTranslate();
  const { meetingId, title, summary } = wrap;
  const { meet } = useSettings().settings;
  const [shown = '', beside] = summary ? summaryTexts(summary, meet) : [];
  const [chosen, setChosen] = useState(summary?.template ?? 'general');
  const [busy, setBusy] = useState<'write' | 'read' | null>(null);

  async function write(kind: string): Promise<void> {
    setChosen(kind);
    setBusy('write');
    try {
      const { message, wrap: changed } = await dorvane.meet.summarise(meetingId, kind);
      if (changed) onWrap(changed);
      onFlash(message);
    } catch {
      onFlash(NOT_WRITTEN);
    }
    setBusy(null);
  }
  async function read(): Promise<void> {
    setBusy('read');
    const reply = await dorvane.meet.readSummary(meetingId).catch(() => null);
    onFlash(reply?.message ?? NOT_READ);
    setBusy(null);
  }

  return (
    <Stack gap={4}>
      <Row className={styles.summaryBar}>
        <Select
          label={t('Written as')}
          value={chosen}
          options={KINDS.map(({ value, label }) => ({ value, label: t(label) }))}
          disabled={busy !== null}
          onChange={(kind) => void write(kind)}
        />
        {summary && (
          <>
            <Button disabled={busy !== null} busy={busy === 'write'} onClick={() => void write(chosen)}>
              {t(busy === 'write' ? 'Writing…' : 'Rewrite')}
            </Button>
            <Button
              icon={Volume2}
              disabled={busy !== null}
              busy={busy === 'read'}
              onClick={() => void read()}
            >
              {t('Read the summary')}
            </Button>
          </>
        )}
      </Row>
      {summary ? (
        <>
          <div className={beside && styles.sideBySide}>
            <RichSummaryText text={shown} />
            {beside && <RichSummaryText text={beside} />}
          </div>
          <SaveToGoogleDocsButton title={title || 'Meeting summary'} markdown={shown} />
          <ShareMeetingBlock key={meetingId} meetingId={meetingId} title={title} markdown={shown} />
        </>
      ) : busy === 'write' ? (
        <Muted role="status">{t('Writing the summary…')}</Muted>
      ) : (
        <Stack>
          <Muted>{t('There is no summary for this meeting yet.')}</Muted>
          <Row>
            <Button variant="primary" onClick={() => void write(chosen)}>
              {t('Write the summary')}
            </Button>
          </Row>
        </Stack>
      )}
    </Stack>
  );
}
