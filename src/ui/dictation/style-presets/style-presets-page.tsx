// The Style presets page: the tone in which dictation is written in each kind of application.
import { useState } from 'react';
import type { AppContext, StyleTone } from '../../../shared/data/transcript.ts';
import { OptionCard } from '../../kit/controls/choices.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Page, PageHeader } from '../../kit/layout/page.tsx';
import { Grid, Row, Stack } from '../../kit/layout/stack.tsx';
import { STYLE_NAMES, styleAppKinds } from '../../kit/settings/style-app-kinds.ts';
import type { PageProps } from '../../shell/page-props.ts';
import styles from './style-presets.module.css';

const LIVELY_SAMPLE = phrase("Love this. I'll check it out and send thoughts today.");

const SAMPLES: Record<StyleTone, string> = {
  formal: phrase('Thank you for sending this over. I will review it and follow up shortly.'),
  casual: phrase("Thanks for sending this. I'll take a look and get back to you soon."),
  very_casual: LIVELY_SAMPLE,
  excited: LIVELY_SAMPLE,
};

function tonesFor(kind: AppContext): StyleTone[] {
  return ['formal', 'casual', kind === 'personal' ? 'very_casual' : 'excited'];
}

export function StylePresetsPage({ settings: { activeStylePreset }, saveSettings }: PageProps) {
  const t = useTranslate();
  const [selected, setSelected] = useState<AppContext>('personal');
  return (
    <Page>
      <PageHeader
        title="Style presets"
        lede="How Dorvane writes in each kind of app. It picks the right one from whatever you are dictating into."
      />
      <Stack gap={5}>
        <Row>
          {styleAppKinds.map(({ kind, title }) => (
            <Chip key={kind} selected={kind === selected} onClick={() => setSelected(kind)}>
              {t(title)}
            </Chip>
          ))}
        </Row>
        <Grid min={200}>
          {tonesFor(selected).map((tone) => (
            <OptionCard
              key={tone}
              title={t(STYLE_NAMES[tone])}
              description={<span className={styles.bubble}>{t(SAMPLES[tone])}</span>}
              selected={activeStylePreset[selected] === tone}
              onSelect={() => saveSettings({ activeStylePreset: { ...activeStylePreset, [selected]: tone } })}
            />
          ))}
        </Grid>
      </Stack>
    </Page>
  );
}
