// The Style presets page: the tone in which dictation is written in each kind of application.
import { useState } from 'react';
import type { AppContext, StyleTone } from '../../../shared/data/transcript.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { LinkButton } from '../../kit/controls/button.tsx';
import { OptionCard } from '../../kit/controls/choices.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Page, PageHeader } from '../../kit/layout/page.tsx';
import { Grid, Row, Stack } from '../../kit/layout/stack.tsx';
import { STYLE_NAMES, styleAppKinds } from '../../kit/settings/style-app-kinds.ts';
import { Notice } from '../../kit/status/states.tsx';
import type { PageProps } from '../../shell/page-props.ts';
import styles from './style-presets.module.css';

const LIVELY_SAMPLE = phrase("Love this. I'll check it out and send thoughts today.");

const SAMPLES: Record<StyleTone, string> = {
  formal: phrase('Thank you for sending this over. I will review it and follow up shortly.'),
  casual: phrase("Thanks for sending this. I'll take a look and get back to you soon."),
  very_casual: LIVELY_SAMPLE,
  excited: LIVELY_SAMPLE,
};

const UNAWARE = phrase('Context awareness is off in Settings, under Text, so one style holds in every app.');

function tonesFor(kind: AppContext): StyleTone[] {
  return ['formal', 'casual', kind === 'personal' ? 'very_casual' : 'excited'];
}

/** Says when no style, or only one, is at work. */
function StyleNotices({ settings, oneForAll }: Pick<PageProps, 'settings'> & { oneForAll: Sayable | null }) {
  const t = useTranslate();
  const { isSet } = useWhatWorks().language;
  const isInstant = settings.correctionMode === 'instant' && !settings.polishDictation;
  return (
    <>
      {oneForAll && <Notice>{t(oneForAll)}</Notice>}
      {isInstant && (
        <Notice
          title={t('Your clean-up is Instant, which uses no style')}
          action={
            <LinkButton size="sm" href="#/settings/text">
              {t('Change')}
            </LinkButton>
          }
        >
          {t('Fast and Deep write in the style that you choose here.')}
        </Notice>
      )}
      {!isInstant && !isSet && (
        <Notice
          title={t('Styles need a language model')}
          action={
            <LinkButton size="sm" href="#/settings/agent">
              {t('Set it up')}
            </LinkButton>
          }
        />
      )}
    </>
  );
}

export function StylePresetsPage({ settings, saveSettings }: PageProps) {
  const t = useTranslate();
  const { activeStylePreset, contextAwareness } = settings;
  const noFocus = usePlatformCapabilities().missing('focus-context');
  const oneForAll = noFocus ?? (contextAwareness ? null : UNAWARE);
  const [chosen, setSelected] = useState<AppContext>('personal');
  const selected = oneForAll ? 'other' : chosen;
  return (
    <Page>
      <PageHeader
        title="Style presets"
        lede={
          oneForAll
            ? 'How Dorvane writes what you dictate.'
            : 'How Dorvane writes in each kind of app. It picks the right one from whatever you are dictating into.'
        }
      />
      <Stack gap={5}>
        <StyleNotices settings={settings} oneForAll={oneForAll} />
        {!oneForAll && (
          <Row>
            {styleAppKinds.map(({ kind, title }) => (
              <Chip key={kind} selected={kind === selected} onClick={() => setSelected(kind)}>
                {t(title)}
              </Chip>
            ))}
          </Row>
        )}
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
