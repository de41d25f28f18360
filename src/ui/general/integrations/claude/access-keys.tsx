// Access keys: making one, which is shown once, and the list of them.
import { useState } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Select, TextField } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { addressWithKey, claudeCodeCommand } from './addresses.ts';
import type { AccessProps } from './claude-access-panel.tsx';
import { CopyField } from './copy-field.tsx';
import { ACCESS_KEY_CHOICES, KeyList } from './grants.tsx';

const MAX_NAME = 60;

export function AccessKeys({ state, setState }: AccessProps) {
  const t = useTranslate();
  const [name, setName] = useState('');
  const [permission, setPermission] = useState('read');
  const [made, setMade] = useState<string>();
  const make = useAction(async () => {
    const { scopes = [] } = ACCESS_KEY_CHOICES.find(({ id }) => id === permission) ?? {};
    const answer = await dorvane.claudeAccess.createToken({ label: name.trim() || 'Claude', scopes });
    setState(answer.state);
    if (!answer.ok) return answer;
    setMade(answer.token);
    setName('');
    return undefined;
  });
  const isHosted = state.connectorsPage !== null;
  return (
    <Stack gap={3}>
      <strong>{isHosted ? t('Or use an access key') : t('Access keys')}</strong>
      {isHosted && (
        <Muted>{t('Only for apps that cannot sign in. Claude and Claude Code do not need one.')}</Muted>
      )}
      <Row gap={3} align="end">
        <TextField
          label={t('Name')}
          hideLabel
          maxLength={MAX_NAME}
          placeholder={t('Name, e.g. Claude on my laptop')}
          value={name}
          onChange={setName}
        />
        <Select
          label={t('What Claude may do')}
          hideLabel
          value={permission}
          options={ACCESS_KEY_CHOICES.map(({ id, label }) => ({ value: id, label: t(label) }))}
          onChange={setPermission}
        />
        <Button busy={make.busy} onClick={() => make.run()}>
          {t('Make an access key')}
        </Button>
      </Row>
      {made && (
        <NewKey link={state.serverUrl} token={made} isHosted={isHosted} onDone={() => setMade(undefined)} />
      )}
      {make.error && <Notice tone="danger">{t(make.error)}</Notice>}
      <KeyList state={state} setState={setState} />
    </Stack>
  );
}

function NewKey(props: { link: string; token: string; isHosted: boolean; onDone: () => void }) {
  const t = useTranslate();
  const { link, token, isHosted, onDone } = props;
  return (
    <Card variant="soft">
      <Stack gap={3} align="start">
        <strong>{t('Copy it now. It is not shown again.')}</strong>
        <CopyField label={t('The new access key')} text={token} />
        <Muted>
          {isHosted
            ? t('In Claude: Settings → Connectors → Add custom connector, and paste this address:')
            : t('In an app on this computer that takes the address of an MCP server, paste this:')}
        </Muted>
        <CopyField label={t('Address with the key')} text={addressWithKey(link, token)} />
        <Muted>{t('In Claude Code, run:')}</Muted>
        <CopyField label={t('Claude Code command')} text={claudeCodeCommand(link, token)} />
        <Button variant="primary" onClick={onDone}>
          {t('Done')}
        </Button>
      </Stack>
    </Card>
  );
}
