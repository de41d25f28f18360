// The Skills page: the user writes how they do a task, or imports it, and the agent follows it.
import { useState } from 'react';
import type { SkillEntry, SkillStatus } from '../../../shared/agent/skills/skill-entry.ts';
import { USER_SKILL_LIMITS } from '../../../shared/agent/skills/user-skill.ts';
import { answerOf } from '../../../shared/basics/failures.ts';
import { failureText } from '../../../shared/bridge/ipc-error-text.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Tabs } from '../../kit/controls/choices.tsx';
import { TextArea, TextField } from '../../kit/controls/fields.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { DID_NOT_WORK } from '../../kit/data/use-action.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { Card } from '../../kit/layout/card.tsx';
import { Page, PageHeader } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { ImportForm } from './import-form.tsx';
import { LearnedFixes } from './learned-fixes.tsx';
import styles from './skills.module.css';

const emptySkillDraft: SkillEntry = { title: '', when: '', body: '', origin: '' };
const EXAMPLE = '1. Open linkedin.com/feed\n2. Click “Start a post”\n3. …';

const IMPORTED = phrase('Imported. Check it, change anything you like, then submit.');
const SENT = phrase(
  "Sent. Dorvane uses it for you now. You'll get a notification when it's added for everyone.",
);
const KEPT_HERE = phrase('Saved. Dorvane uses it for you now.');
const SAVED = phrase('Saved. Dorvane uses it for you now, and sends it for review as soon as it is online.');

function StatusBox({ status }: { status: SkillStatus }) {
  const t = useTranslate();
  const parts = [
    { n: status.added, text: phrase('{n} added for everyone') },
    { n: status.waiting, text: phrase('{n} waiting for review') },
    { n: status.queued, text: phrase('{n} not sent yet') },
  ].filter(({ n }) => n > 0);
  if (parts.length === 0) return null;
  return (
    <Notice title={parts.map(({ n, text }) => t(text, { n })).join(' · ')}>
      {t('You get a notification when a skill you sent is added.')}
    </Notice>
  );
}

interface WriteFormProps {
  draft: SkillEntry;
  busy: boolean;
  onChange: (draft: SkillEntry) => void;
  onSubmit: () => void;
}

function WriteForm({ draft, busy, onChange, onSubmit }: WriteFormProps) {
  const t = useTranslate();
  return (
    <Stack gap={4}>
      <TextField
        label={t('Title')}
        placeholder={t('Post on LinkedIn')}
        maxLength={USER_SKILL_LIMITS.title}
        value={draft.title}
        onChange={(title) => onChange({ ...draft, title })}
      />
      <TextField
        label={t('When it applies')}
        placeholder={t('When I ask to post something on LinkedIn')}
        maxLength={USER_SKILL_LIMITS.when}
        value={draft.when}
        onChange={(when) => onChange({ ...draft, when })}
      />
      <TextArea
        label={t('Steps')}
        className={styles.steps}
        placeholder={t(EXAMPLE)}
        rows={10}
        maxLength={USER_SKILL_LIMITS.body}
        value={draft.body}
        onChange={(body) => onChange({ ...draft, body })}
      />
      <Row justify="flex-end">
        <Button
          variant="primary"
          busy={busy}
          disabled={!draft.title.trim() || !draft.body.trim()}
          onClick={onSubmit}
        >
          {t('Submit')}
        </Button>
      </Row>
    </Stack>
  );
}

export function SkillsPage() {
  const t = useTranslate();
  const [tab, setTab] = useState<'write' | 'import'>('write');
  const [draft, setDraft] = useState(emptySkillDraft);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<Sayable>('');
  const [notice, setNotice] = useState('');
  const status = useBridgeData(() => dorvane.skills.status().catch(() => null));
  /** Nobody reviews skills then. */
  const isLocal = useIsLocal();

  /** True when it worked. A failure becomes one sentence, and changes nothing else. */
  async function attempt(work: () => Promise<void>): Promise<boolean> {
    setBusy(true);
    setError('');
    setNotice('');
    try {
      await work();
      return true;
    } catch (thrown) {
      setError(failureText(thrown, DID_NOT_WORK));
      return false;
    } finally {
      setBusy(false);
    }
  }

  const importFrom = (read: () => Promise<SkillEntry>) =>
    attempt(async () => {
      setDraft(await read());
      setTab('write');
      setNotice(t(IMPORTED));
    });

  const submit = () =>
    attempt(async () => {
      const { origin, ...written } = draft;
      const { sent } = answerOf(await dorvane.skills.submit({ ...written, ...(origin && { origin }) }));
      setDraft(emptySkillDraft);
      setNotice(t(sent ? SENT : isLocal ? KEPT_HERE : SAVED));
      status.reload();
    });

  return (
    <Page width="narrow">
      <PageHeader
        title="Add a skill"
        lede="Teach Dorvane your way of doing a task. Write the steps or import them, and it follows them when a task fits."
      />
      <Card>
        <Tabs
          label={t('Add a skill')}
          value={tab}
          options={[
            { value: 'write', label: t('Write') },
            { value: 'import', label: t('Import') },
          ]}
          onChange={setTab}
        >
          {tab === 'write' ? (
            <WriteForm draft={draft} busy={busy} onChange={setDraft} onSubmit={() => void submit()} />
          ) : (
            <ImportForm busy={busy} onImport={importFrom} />
          )}
        </Tabs>
      </Card>
      {error ? <Notice tone="danger">{t(error)}</Notice> : notice && <Notice tone="success">{notice}</Notice>}
      {status.data && <StatusBox status={status.data} />}
      <LearnedFixes />
    </Page>
  );
}
