// How the agent talks to the user: what it learned, and what the user chose instead.
import { PERSONA_TRAIT_IDS, type PersonaTrait, readTraitValue } from '../../../shared/style/persona.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { Select } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { personaChoices, personaTraitLabels } from './persona-labels.ts';
import styles from './style.module.css';

export function PersonaSettings() {
  const t = useTranslate();
  const persona = useBridgeData(() => dorvane.persona.status());
  const choose = useAction(async (trait: PersonaTrait, chosen: string) => {
    const value = readTraitValue(trait, chosen);
    if (value === undefined) return;
    // What was learned needs no choice of the user's, and may be learned anew.
    const isLearned = persona.data?.inferred?.[trait] === value;
    persona.set(await dorvane.persona.set(trait, isLearned ? null : value));
  });
  const reset = useAction(async () => persona.set(await dorvane.persona.reset()));
  if (!persona.data) return null;

  const { traits, overrides, basis } = persona.data;
  const busy = choose.busy || reset.busy;
  const problem = choose.error ?? reset.error;
  const hasChoices = Object.keys(overrides).length > 0;
  return (
    <SettingsRow
      title="How the agent talks to you"
      description="Dorvane learns this from the tasks you give it, the corrections you make and how you write. Change anything that is not right."
    >
      <Stack gap={3}>
        <div className={styles.traits}>
          {PERSONA_TRAIT_IDS.map((trait) => (
            <div key={trait} className={styles.trait}>
              <span className={styles.traitName}>
                {t(personaTraitLabels[trait])}
                {overrides[trait] !== undefined && <Badge>{t('Your choice')}</Badge>}
              </span>
              <Select
                hideLabel
                className={styles.value}
                label={t(personaTraitLabels[trait])}
                value={String(traits[trait])}
                options={personaChoices(trait).map(({ value, label }) => ({ value, label: t(label) }))}
                disabled={busy}
                onChange={(value) => choose.run(trait, value)}
              />
            </div>
          ))}
        </div>
        <Row>
          <Button size="sm" disabled={busy} onClick={reset.run}>
            {t(hasChoices ? 'Reset to what Dorvane learned' : 'Learn again now')}
          </Button>
          {basis && basis.requests + basis.corrections > 0 && (
            <Muted>
              {t('Learned from your tasks ({requests}) and corrections ({corrections}).', {
                requests: basis.requests,
                corrections: basis.corrections,
              })}
            </Muted>
          )}
        </Row>
        {problem && (
          <p role="alert" className={styles.error}>
            {t(problem)}
          </p>
        )}
      </Stack>
    </SettingsRow>
  );
}
