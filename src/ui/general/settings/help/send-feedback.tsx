// The typed feedback form at the top of Settings > Help, where somebody reads what is sent.
import { Mic } from 'lucide-react';
import { useState } from 'react';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import {
  FEEDBACK_KINDS,
  FEEDBACK_LABELS,
  FEEDBACK_MAX_CHARS,
  type FeedbackKind,
} from '../../../../shared/feedback/report.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice } from '../pane-parts.tsx';

interface Draft {
  kind: FeedbackKind;
  text: string;
}

/** What has not been sent outlives the form, so that looking at another page loses no words. */
let kept: Draft = { kind: 'bug', text: '' };

function useFeedbackDraft() {
  const [draft, setDraft] = useState(kept);
  function change(part: Partial<Draft>): void {
    kept = { ...kept, ...part };
    setDraft(kept);
  }
  return [draft, change] as const;
}

export function SendFeedbackBlock() {
  const t = useTranslate();
  const isHosted = useIsHosted();
  const [{ kind, text }, change] = useFeedbackDraft();
  const [answer, setAnswer] = useState<OkResult>();
  const speak = useAction(() => dorvane.feedback.open());
  const send = useAction(async () => {
    const answered = await dorvane.feedback.send({ kind, text });
    setAnswer(answered);
    if (answered.ok) change({ text: '' });
  });

  function type(typed: string): void {
    change({ text: typed });
    setAnswer(undefined);
  }

  if (!isHosted) return null;
  return (
    <SettingsRow
      title="Give feedback"
      description="Tell us what broke, what it got wrong, or what you wish it did. It goes with your account."
    >
      <PillChoice
        label={t('Give feedback')}
        value={kind}
        choices={FEEDBACK_KINDS.map((id) => ({ id, label: FEEDBACK_LABELS[id] }))}
        onChange={(chosen) => change({ kind: chosen })}
      />
      <TextArea
        label={t('What happened, and what did you expect?')}
        hideLabel
        placeholder={t('What happened, and what did you expect?')}
        rows={4}
        maxLength={FEEDBACK_MAX_CHARS}
        style={{ resize: 'vertical' }}
        value={text}
        onChange={type}
      />
      <Row>
        <Button variant="primary" busy={send.busy} disabled={!text.trim()} onClick={() => send.run()}>
          {t(send.busy ? 'Sending…' : 'Send')}
        </Button>
        <Button icon={Mic} onClick={() => speak.run()}>
          {t('Say it instead')}
        </Button>
        <Note role="status" tone={answer?.ok ? 'success' : undefined}>
          {t(answer?.message ?? '')}
        </Note>
      </Row>
    </SettingsRow>
  );
}
