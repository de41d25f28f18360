// What the agent may do with a phone and with money. The fields are filled once, and stored when they are left.
import { useRef, useState } from 'react';
import { cleanRealWorld, ESCROW_PLATFORMS } from '../../../../shared/agent/safety/real-world-settings.ts';
import type { RealWorldSettings as RealWorld } from '../../../../shared/settings/blocks.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Grid, Row, Stack } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note } from '../pane-parts.tsx';

export function RealWorldSettings({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const record = cleanRealWorld(settings.realWorld);
  const [callAccount, setCallAccount] = useState(record.callAccount);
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
        <TextField
          label={t('Calling account')}
          placeholder={t('Not set — calls are off')}
          value={callAccount}
          onChange={setCallAccount}
          onBlur={() => save(() => ({ callAccount }))}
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
          <CapField
            label={t('Most per task ($)')}
            initial={record.capPerTaskUsd}
            onLeave={(capPerTaskUsd) => save(() => ({ capPerTaskUsd }))}
          />
          <CapField
            label={t('Most per month ($)')}
            initial={record.capPerMonthUsd}
            onLeave={(capPerMonthUsd) => save(() => ({ capPerMonthUsd }))}
          />
        </Grid>
      </Stack>
    </SettingsRow>
  );
}

function CapField({
  label,
  initial,
  onLeave,
}: {
  label: string;
  initial: number;
  onLeave: (dollars: number) => void;
}) {
  const [text, setText] = useState(String(initial));
  return (
    <TextField
      type="number"
      min={0}
      label={label}
      value={text}
      onChange={setText}
      onBlur={() => onLeave(Number(text))}
    />
  );
}
