// Who may read a chat, and whether the AI answers all of it.
import { useState } from 'react';
import { asCount, asRecord, asString } from '../../../../shared/basics/records.ts';
import type { RoomVisibility } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { OptionCard } from '../../../kit/controls/choices.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { Checkbox, TextArea } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Grid, Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { SHARE_SCOPES, shareScopeIcons } from './share-scopes.ts';

const BETWEEN_EMAILS = /[\s,;]+/;

export function ChatShareDialog({ roomId, onClose }: { roomId: string; onClose: () => void }) {
  const t = useTranslate();
  const [visibility, setVisibility] = useState<RoomVisibility>('team');
  const [emails, setEmails] = useState('');
  const [aiAlways, setAiAlways] = useState(false);
  const [shared, setShared] = useState<{ link: string; invited: number }>();
  const share = useAction(async () => {
    const wanted = { id: roomId, visibility, aiAlways, emails: emails.split(BETWEEN_EMAILS).filter(Boolean) };
    const answer = await dorvane.teamchat.call('/api/chat/rooms/share', 'POST', wanted);
    const { link, invited } = asRecord(answer.body);
    setShared(answer.ok ? { link: asString(link), invited: asCount(invited) } : undefined);
    return answer;
  });
  return (
    <Modal open title={t('Share this chat')} onClose={onClose}>
      <Stack gap={4}>
        <Grid gap={2} min={180}>
          {SHARE_SCOPES.map(({ scope, label }) => {
            const Icon = shareScopeIcons[scope];
            return (
              <OptionCard
                key={scope}
                title={t(label)}
                icon={Icon && <Icon size={16} aria-hidden />}
                selected={scope === visibility}
                onSelect={() => setVisibility(scope)}
              />
            );
          })}
        </Grid>
        {(visibility === 'invited' || visibility === 'public') && (
          <TextArea label={t('Emails, separated by commas')} rows={2} value={emails} onChange={setEmails} />
        )}
        <Checkbox checked={aiAlways} onChange={setAiAlways}>
          {t('The AI answers every message (not only when someone writes @dorvane)')}
        </Checkbox>
        <Row>
          <Button variant="primary" busy={share.busy} onClick={() => share.run()}>
            {t('Share')}
          </Button>
        </Row>
        {share.error && <Notice tone="danger">{t(share.error)}</Notice>}
        {shared && (
          <Notice tone="success">
            {shared.invited > 0
              ? t('{n} invited — they get an email and see it in Dorvane.', { n: shared.invited })
              : t('Saved.')}
            {shared.link && (
              <Row>
                <code dir="ltr">{shared.link}</code>
                <CopyButton text={shared.link} />
              </Row>
            )}
          </Notice>
        )}
      </Stack>
    </Modal>
  );
}
