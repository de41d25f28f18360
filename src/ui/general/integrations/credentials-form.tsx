// The user's own credentials for a service, and where to get them. Once they are saved, it can be connected.
import { type SyntheticEvent, useState } from 'react';
import type { IntegrationsView } from '../../../shared/connections/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, ExternalLink } from '../../kit/controls/button.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';

const SOURCES: Readonly<Record<string, { page: string; how: string }>> = {
  google: {
    page: 'https://console.cloud.google.com/auth/clients',
    how: phrase(
      'In a Google Cloud project of your own, make a client of the type “Desktop app”, and copy its id and secret.',
    ),
  },
  slack: {
    page: 'https://api.slack.com/apps',
    how: phrase(
      'Make an app, install it to your workspace, and copy its user token, which begins with xoxp-.',
    ),
  },
  notion: {
    page: 'https://www.notion.so/profile/integrations',
    how: phrase(
      'Make an internal integration and copy its secret. Then add it to each page that the agent may use.',
    ),
  },
  telegram: {
    page: 'https://t.me/BotFather',
    how: phrase('Send /newbot to @BotFather, choose a name, and copy the token that it gives.'),
  },
  github: {
    page: 'https://github.com/settings/developers',
    how: phrase('Make an OAuth app with “Enable Device Flow” ticked, and copy its client id.'),
  },
};

/** By the end of a variable's name. */
const LABELS: readonly [end: string, label: string][] = [
  ['_CLIENT_ID', phrase('Client id')],
  ['_CLIENT_SECRET', phrase('Client secret')],
  ['', phrase('Token')],
];

interface FormProps {
  id: string;
  names: readonly string[];
  onView: (view: IntegrationsView) => void;
}

export function CredentialsForm({ id, names, onView }: FormProps) {
  const t = useTranslate();
  const [values, setValues] = useState<Record<string, string>>({});
  const save = useAction(async () => {
    const given = Object.fromEntries(names.map((name) => [name, values[name] ?? '']));
    const answer = await dorvane.integrations.setUp(given);
    onView(answer.view);
    return answer;
  });

  function submit(event: SyntheticEvent): void {
    event.preventDefault();
    save.run();
  }

  const source = SOURCES[id];
  return (
    <form onSubmit={submit}>
      <Stack gap={4}>
        {source && (
          <Muted>
            {t(source.how)} <ExternalLink href={source.page}>{t('Open the page')}</ExternalLink>
          </Muted>
        )}
        {names.map((name) => (
          <TextField
            key={name}
            label={t(LABELS.find(([end]) => name.endsWith(end))?.[1] ?? name)}
            type={name.endsWith('_ID') ? 'text' : 'password'}
            dir="ltr"
            autoComplete="off"
            spellCheck={false}
            value={values[name] ?? ''}
            onChange={(value) => setValues({ ...values, [name]: value })}
          />
        ))}
        {save.error && <Notice tone="danger">{t(save.error)}</Notice>}
        <Row>
          <Button
            type="submit"
            variant="primary"
            disabled={!names.every((name) => values[name]?.trim())}
            busy={save.busy}
          >
            {t('Save')}
          </Button>
        </Row>
      </Stack>
    </form>
  );
}
