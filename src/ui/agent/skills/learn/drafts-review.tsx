// The procedures that came of a session. The user keeps those that they recognise, tries them, and may schedule them.
import { useState } from 'react';
import type { ProcedureDraft } from '../../../../shared/agent/skills/learn-session.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Checkbox } from '../../../kit/controls/fields.tsx';
import { TimeField } from '../../../kit/controls/time-field.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import styles from './learn.module.css';
import { ReviewFrame } from './review-frame.tsx';

const NOT_SAVED = phrase('The skill could not be saved.');
const NOT_SCHEDULED = phrase('The daily plan could not be saved.');

interface Shared {
  busy: boolean;
  whileBusy: (work: () => Promise<void>) => Promise<void>;
  onMessage: (message: string) => void;
}

function DailyPlan({ skillId, busy, whileBusy, onMessage }: Shared & { skillId: string }) {
  const t = useTranslate();
  const [isChecked, setChecked] = useState(false);
  const [isSaved, setSaved] = useState(false);
  const [time, setTime] = useState('09:00');

  const schedule = () =>
    whileBusy(async () => {
      const answer = await dorvane.learn
        .schedule(skillId, time)
        .catch(() => ({ ok: false, message: NOT_SCHEDULED }));
      onMessage(t(answer.message || NOT_SCHEDULED));
      if (answer.ok) setSaved(true);
    });

  return (
    <Stack className={styles.plan}>
      <Checkbox checked={isChecked} onChange={setChecked}>
        {t(
          'I ran this skill myself and checked the result. I want a daily plan that asks me before every action that changes anything.',
        )}
      </Checkbox>
      <Row align="flex-end">
        <TimeField
          label={t('Start every day at')}
          disabled={!isChecked || isSaved}
          value={time}
          onChange={setTime}
        />
        <Button disabled={busy || !isChecked || isSaved} onClick={() => void schedule()}>
          {t(isSaved ? 'Daily plan saved' : 'Create daily plan')}
        </Button>
      </Row>
    </Stack>
  );
}

function Draft({ draft, ...shared }: Shared & { draft: ProcedureDraft }) {
  const t = useTranslate();
  const { busy, whileBusy, onMessage } = shared;
  const [skillId, setSkillId] = useState<string>();
  const { title, when, applies, body } = draft;

  const save = () =>
    whileBusy(async () => {
      const answer = await dorvane.learn
        .saveSkill(draft)
        .catch(() => ({ ok: false, message: NOT_SAVED, skillId: undefined }));
      onMessage(t(answer.message || NOT_SAVED));
      if (answer.ok) setSkillId(answer.skillId);
    });

  return (
    <Card className={styles.draft}>
      <Words as="h2" text={title} />
      {when && <p dir="auto">{`${t('Use when')}: ${when}`}</p>}
      {applies.length > 0 && <p dir="auto">{`${t('Matching words')}: ${applies.join(t(', '))}`}</p>}
      <Words as="pre" text={body} />
      <Row>
        <Button variant="primary" disabled={busy || skillId !== undefined} onClick={() => void save()}>
          {t(skillId ? 'Saved privately' : 'Save private skill')}
        </Button>
        {skillId && (
          <Button onClick={() => void dorvane.learn.practise(title)}>
            {t('Practice now — I watch, it asks before each step')}
          </Button>
        )}
      </Row>
      {skillId && <DailyPlan skillId={skillId} {...shared} />}
    </Card>
  );
}

export function DraftsReview({
  drafts,
  message,
  ...shared
}: Shared & { drafts: readonly ProcedureDraft[]; message: string }) {
  const t = useTranslate();
  const { busy, whileBusy } = shared;
  return (
    <ReviewFrame
      title={t('Review learned procedures')}
      lede={t(
        'These are drafts from the evidence you approved. Saving keeps a skill on this computer, for you alone, and lets Dorvane use it in matching tasks. Run it yourself and check the result before you create an unattended schedule.',
      )}
      message={message}
      footer={
        <Button disabled={busy} onClick={() => void whileBusy(() => dorvane.learn.dismissDrafts())}>
          {t('Done')}
        </Button>
      }
    >
      {drafts.length === 0 && (
        <p>
          {t(
            'Dorvane could not identify a repeatable procedure from this session. Add narration or record another pass if needed.',
          )}
        </p>
      )}
      {drafts.map((draft, index) => (
        <Draft key={index} draft={draft} {...shared} />
      ))}
    </ReviewFrame>
  );
}
