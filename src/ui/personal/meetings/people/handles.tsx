// Where a known person can be reached: an address, and their names in the services that tasks go to.
import type { HANDLES } from '../../../../shared/meetings/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Section } from '../../../kit/layout/page.tsx';
import { Grid } from '../../../kit/layout/stack.tsx';
import { HandleField } from './handle-field.tsx';

const LABELS: Record<(typeof HANDLES)[number], string> = {
  email: phrase('Email'),
  slack: 'Slack',
  linear: 'Linear',
  notion: 'Notion',
};
const KINDS = ['email', 'slack', 'linear', 'notion'] as const;

export function Handles({ personId }: { personId: string }) {
  const t = useTranslate();
  const { data: people, set } = useBridgeData(() => dorvane.meet.people());
  const person = people?.find(({ id }) => id === personId);
  if (!person) return null;
  return (
    <Section
      title={t('Where to reach them')}
      description={t('Follow-ups and tasks from your meetings go there, once you send them.')}
    >
      <Grid min={180}>
        {KINDS.map((kind) => (
          <HandleField
            key={kind}
            personId={personId}
            kind={kind}
            value={person.handles[kind]}
            label={t(LABELS[kind])}
            onSaved={set}
          />
        ))}
      </Grid>
    </Section>
  );
}
