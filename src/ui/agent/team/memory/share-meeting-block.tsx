// Takes a meeting's summary to the team or the company. Nothing is shown outside a workspace.
import { useState } from 'react';
import { answerOr, bestEffort } from '../../../../shared/basics/attempt.ts';
import { asList, asRecord, asString, isOneOf, isRecord } from '../../../../shared/basics/records.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Select } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { isManager, readRole } from '../workspace/read-workspace.ts';

const SCOPES = ['personal', 'team', 'company'] as const;
type Scope = (typeof SCOPES)[number];

const storageKey = (meetingId: string) => `dorvane.sharedMeeting.${meetingId}`;

/** The first rule that fits the title says where such meetings usually go. */
async function usualScope(title: string): Promise<Scope> {
  const { ok, body } = await dorvane.org.call('/api/org/memory/rules', 'GET');
  const rules = ok ? asList(asRecord(body).rules).map(asRecord) : [];
  const rule = rules.find(
    ({ kind, keyword }) =>
      (kind === 'any' || kind === 'meeting') && searchFor(asString(keyword)).isIn(searchForm(title)),
  );
  return isOneOf(rule?.scope, SCOPES) ? rule.scope : 'personal';
}

/** Null outside a workspace. */
async function readChoice(title: string) {
  const { ok, body } = await dorvane.org.call('/api/org/team', 'GET');
  const { org } = asRecord(body);
  if (!ok || !isRecord(org)) return null;
  return { role: readRole(org.role), scope: await usualScope(title) };
}

interface ShareMeetingBlockProps {
  meetingId: string;
  title: string;
  markdown: string;
}

export function ShareMeetingBlock({ meetingId, title, markdown }: ShareMeetingBlockProps) {
  const t = useTranslate();
  const { data } = useBridgeData(() => readChoice(title), { key: `${meetingId} ${title}` });
  const [chosen, setChosen] = useState<Scope>();
  const [line, setLine] = useState(() =>
    answerOr(() => localStorage.getItem(storageKey(meetingId)) ?? '', ''),
  );
  const [busy, setBusy] = useState(false);
  if (!data) return null;
  const options = [
    { value: 'personal' as const, label: t('Only me') },
    { value: 'team' as const, label: t('My team') },
    ...(isManager(data.role) ? [{ value: 'company' as const, label: t('The whole company') }] : []),
  ];
  const wanted = chosen ?? data.scope;
  const scope = options.some(({ value }) => value === wanted) ? wanted : 'personal';

  async function share(): Promise<void> {
    setBusy(true);
    const item = { scope, title: title || 'Meeting', text: markdown, kind: 'meeting', label: 'meeting' };
    const { ok, message } = await dorvane.org.call('/api/org/memory', 'POST', item);
    const shared = scope === 'company' ? phrase('Shared with the company') : phrase('Shared with your team');
    setLine(ok ? t(shared) : t(message ?? ''));
    if (ok) bestEffort(() => localStorage.setItem(storageKey(meetingId), t(shared)));
    setBusy(false);
  }

  return (
    <Stack gap={2}>
      <strong>{t('Where this meeting goes')}</strong>
      {line ? (
        <p role="status">{line}</p>
      ) : (
        <Row>
          <Select
            label={t('Where this meeting goes')}
            hideLabel
            value={scope}
            options={options}
            onChange={setChosen}
          />
          {scope !== 'personal' && (
            <Button busy={busy} onClick={() => void share()}>
              {t('Share')}
            </Button>
          )}
        </Row>
      )}
    </Stack>
  );
}
