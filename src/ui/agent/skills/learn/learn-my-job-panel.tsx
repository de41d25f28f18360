// On the Jobs page: starts a session in which the user shows a job, and stops it.
import { useState } from 'react';
import type { LearnBrief } from '../../../../shared/agent/skills/learn-evidence.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { Checkbox, TextArea } from '../../../kit/controls/fields.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import styles from './learn.module.css';
import { useLearnState } from './use-learn-state.ts';

const DID_NOT_WORK = phrase('That did not work. Try again.');

const BRIEF_FIELDS: readonly { field: keyof LearnBrief; label: string; example: string }[] = [
  {
    field: 'job',
    label: phrase('The job, in your words'),
    example: phrase('Every morning I match the Stripe payouts against the invoices sheet.'),
  },
  {
    field: 'references',
    label: phrase('References: links, files, examples to follow'),
    example: phrase("The invoices sheet on the Desktop; last month's report as the example."),
  },
  {
    field: 'situations',
    label: phrase('Situations and exceptions'),
    example: phrase("If a payout is missing, email finance; never edit last month's tab."),
  },
];

function BriefFields({ brief, onChange }: { brief: LearnBrief; onChange: (brief: LearnBrief) => void }) {
  const t = useTranslate();
  return BRIEF_FIELDS.map(({ field, label, example }) => (
    <TextArea
      key={field}
      label={t(label)}
      placeholder={t(example)}
      rows={2}
      value={brief[field]}
      onChange={(text) => onChange({ ...brief, [field]: text })}
    />
  ));
}

export function LearnMyJobPanel() {
  const t = useTranslate();
  const { running, reviewing, listening } = useLearnState();
  const [message, setMessage] = useState('');
  const [busy, setBusy] = useState(false);
  const [brief, setBrief] = useState<LearnBrief>({ job: '', references: '', situations: '' });
  const { os } = usePlatformCapabilities();
  const [isUnfolded, setUnfolded] = useState(false);
  const [listen, setListen] = useState(true);

  async function ask(call: () => Promise<OkResult>) {
    setBusy(true);
    const answer = await call().catch(() => ({ message: DID_NOT_WORK }));
    setMessage(answer.message ?? '');
    setBusy(false);
  }

  if (os !== 'win32') return null;
  return (
    <Card>
      <Stack gap={4}>
        <Row justify="space-between" align="flex-start" className={styles.head}>
          <div>
            <h2>{t('Learn my job')}</h2>
            <p className={styles.muted}>
              {t(
                'Start a session while you work. Dorvane records app and window titles, sparse mouse clicks and movement, active-window screenshots, and narration you dictate. It does not record keystrokes. Review every item, including screenshots, before sending; private and banking windows are excluded. Procedures return to you as drafts, and are kept on this computer, for you alone, if you save them. Test them yourself before scheduling unattended work.',
              )}
            </p>
          </div>
          {reviewing ? (
            <p>{t('Review the session in the floating panel.')}</p>
          ) : running ? (
            <Row>
              {listening && <Badge tone="accent">{t('Listening')}</Badge>}
              <Button disabled={busy} onClick={() => void ask(() => dorvane.learn.stop())}>
                {t('Stop and review')}
              </Button>
            </Row>
          ) : (
            <Button
              variant="accent"
              disabled={busy}
              onClick={() => void ask(() => dorvane.learn.start({ brief, listen }))}
            >
              {t('Start learning')}
            </Button>
          )}
        </Row>
        {!running && !reviewing && (
          <>
            <Checkbox checked={listen} onChange={setListen}>
              <span>
                {t('Listen while I work')}
                <br />
                <span className={styles.muted}>
                  {t(
                    "Your microphone and the computer's own audio — talk it through, or play a voice note that explains the job. Transcribed into the session for your review; never kept as a recording.",
                  )}
                </span>
              </span>
            </Checkbox>
            <Row>
              <Button
                variant="ghost"
                size="sm"
                aria-expanded={isUnfolded}
                onClick={() => setUnfolded(!isUnfolded)}
              >
                {t(isUnfolded ? 'Hide the brief' : 'Add a brief: the job, references and situations')}
              </Button>
            </Row>
            {isUnfolded && <BriefFields brief={brief} onChange={setBrief} />}
          </>
        )}
        {message && <Notice>{t(message)}</Notice>}
      </Stack>
    </Card>
  );
}
