// Drafts of what the user may want to send after a meeting.
import { useState } from 'react';
import { type ConnectedChannels, canSendFollowUpDirectly } from '../../../../shared/meetings/follow-ups.ts';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import type { FollowUp, Wrap } from '../../../../shared/meetings/wrap.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { UNEXPLAINED } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import type { WrapSectionProps } from './section-props.ts';
import styles from './wrap.module.css';

const followUpChannelLabels: Record<FollowUp['channel'], string> = {
  gmail: phrase('Email'),
  slack: phrase('Slack message'),
  github: phrase('GitHub issue'),
};
/** For what the user sends themselves. */
const followUpActionLabels: Record<FollowUp['channel'], string> = {
  gmail: phrase('Open in Gmail'),
  slack: phrase('Copy and open Slack'),
  github: phrase('Open the issue'),
};
const NOT_SENT = phrase('That did not go through. Nothing was sent.');
const NOTHING_CONNECTED: ConnectedChannels = { gmail: false, slack: false };

function sendLabel(followUp: FollowUp, connected: ConnectedChannels): string {
  if (!canSendFollowUpDirectly(followUp, connected)) return followUpActionLabels[followUp.channel];
  return followUp.channel === 'gmail' ? phrase('Send from your Gmail') : phrase('Send in Slack');
}

interface DraftProps {
  draft: FollowUp;
  connected: ConnectedChannels;
  /** The id of the one that is being sent. */
  sending: string | null;
  onSend: (draft: FollowUp, repository: string | null) => void;
  onDismiss: (id: string) => void;
}

function OpenDraft({ draft, connected, sending, onSend, onDismiss }: DraftProps) {
  const t = useTranslate();
  const { id, channel, body, status, repo, externalRef } = draft;
  const [typed, setTyped] = useState<string | null>(null);
  const repository = typed ?? repo ?? '';
  const isDone = status === 'sent' || status === 'opened';
  return (
    <Stack>
      <Words as="p" className={styles.letter} text={body} />
      {isDone ? (
        <Muted>
          {t(status === 'sent' ? 'Sent' : 'Opened')}
          {externalRef && (
            <>
              {' — '}
              <Words className={styles.reference} text={externalRef} />
            </>
          )}
        </Muted>
      ) : (
        <>
          {channel === 'github' && (
            <TextField
              label={t('Repository')}
              placeholder="owner/name"
              dir="ltr"
              value={repository}
              onChange={setTyped}
            />
          )}
          <Row>
            <Button
              size="sm"
              variant="primary"
              disabled={sending !== null}
              busy={sending === id}
              onClick={() => onSend(draft, repository || null)}
            >
              {t(sendLabel(draft, connected))}
            </Button>
            <Button size="sm" variant="ghost" disabled={sending !== null} onClick={() => onDismiss(id)}>
              {t('Dismiss')}
            </Button>
          </Row>
          <Muted>{t('Nothing goes until you press that. It goes as you, to the people named above.')}</Muted>
        </>
      )}
    </Stack>
  );
}

export function FollowUpsSection({ wrap, onWrap, onFlash }: WrapSectionProps) {
  const t = useTranslate();
  const { data: connected = NOTHING_CONNECTED } = useBridgeData(() => dorvane.meet.firstParty());
  const [open, setOpen] = useState<string | null>(null);
  const [sending, setSending] = useState<string | null>(null);
  const { meetingId, followUps = [] } = wrap;
  const shown = followUps.filter(({ status }) => status !== 'dismissed');
  const take = (changed: Wrap | null) => changed && onWrap(changed);

  async function send({ id }: FollowUp, repository: string | null): Promise<void> {
    setSending(id);
    try {
      const { message, wrap: changed } = await dorvane.meet.followUp(meetingId, id, repository);
      take(changed);
      onFlash(message);
    } catch {
      onFlash(NOT_SENT);
    }
    setSending(null);
  }

  const recipients = ({ channel, recipients: people }: FollowUp) =>
    people
      .map(({ name, address }) =>
        channel === 'github' || address ? name : t('{name} (no address saved)', { name }),
      )
      .join(t(', '));

  if (shown.length === 0) return null;
  const count = shown.length === 1 ? t('1 draft') : t('{count} drafts', { count: shown.length });
  return (
    <Section title={t('Follow-ups')} description={count}>
      <List>
        {shown.map((draft) => (
          <ListItem
            key={draft.id}
            title={<Words text={draft.subject} />}
            description={
              <>
                {t(followUpChannelLabels[draft.channel])} · {t('to {names}', { names: recipients(draft) })}
              </>
            }
            selected={open === draft.id}
            onClick={() => setOpen(open === draft.id ? null : draft.id)}
          >
            {open === draft.id && (
              <OpenDraft
                draft={draft}
                connected={connected}
                sending={sending}
                onSend={(chosen, repository) => void send(chosen, repository)}
                onDismiss={(id) =>
                  void dorvane.meet
                    .dismissFollowUp(meetingId, id)
                    .then(take, (error: unknown) => onFlash(failureText(error, UNEXPLAINED)))
                }
              />
            )}
          </ListItem>
        ))}
      </List>
    </Section>
  );
}
