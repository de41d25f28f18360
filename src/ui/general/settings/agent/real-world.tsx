// What the agent may do with a phone and with money.
import { useRef } from 'react';
import { cleanRealWorld, ESCROW_PLATFORMS } from '../../../../shared/agent/safety/real-world-settings.ts';
import type { RealWorldSettings as RealWorld } from '../../../../shared/settings/blocks.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Grid, Row, Stack } from '../../../kit/layout/stack.tsx';
import { SettingsTextField } from '../../../kit/settings/settings-fields.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note } from '../pane-parts.tsx';

export function RealWorldSettings({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const record = cleanRealWorld(settings.realWorld);
  // Leaving a field by pressing a marketplace saves twice before the record is back, and it is stored whole.
  const sent = useRef<{ over: unknown; realWorld: RealWorld }>(null);

  function save(change: (newest: RealWorld) => Partial<RealWorld>): void {
    const newest = sent.current?.over === settings ? sent.current.realWorld : record;
    const realWorld = cleanRealWorld({ ...newest, ...change(newest) });
    sent.current = { over: settings, realWorld };
    saveSettings({ realWorld });
  }

  function toggle(site: string): void {
    save(({ marketplaces }) => ({
      marketplaces: marketplaces.includes(site)
        ? marketplaces.filter((other) => other !== site)
        : [...marketplaces, site],
    }));
  }

  return (
    <SettingsRow
      title="Real-world actions"
      description="Calls, payments and hiring. The agent always asks you first — even when a task says approve all — and checks the receipt, the contract or the end of the call before it says done."
    >
      <Stack gap={4}>
        <SettingsTextField
          label={t('Calling account')}
          placeholder={t('Not set — calls are off')}
          value={record.callAccount}
          onChange={(callAccount) => save(() => ({ callAccount }))}
        />
        <Stack gap={2} role="group" aria-label={t('Hiring accounts (escrow only)')}>
          <h3 style={{ fontSize: 'var(--text-sm)' }}>{t('Hiring accounts (escrow only)')}</h3>
          <Row>
            {ESCROW_PLATFORMS.map((site) => (
              <Chip key={site} selected={record.marketplaces.includes(site)} onClick={() => toggle(site)}>
                {site}
              </Chip>
            ))}
          </Row>
          <Note>{t('Choose only the ones you are signed in to. Nothing is hired anywhere else.')}</Note>
        </Stack>
        <Grid min={160}>
          <SettingsTextField
            type="number"
            min={0}
            label={t('Most per task ($)')}
            value={String(record.capPerTaskUsd)}
            onChange={(typed) => save(() => ({ capPerTaskUsd: Number(typed) }))}
          />
          <SettingsTextField
            type="number"
            min={0}
            label={t('Most per month ($)')}
            value={String(record.capPerMonthUsd)}
            onChange={(typed) => save(() => ({ capPerMonthUsd: Number(typed) }))}
          />
        </Grid>
      </Stack>
    </SettingsRow>
  );
}
