// The Dictionary page: the user's terms, the rules that fix their mishearings, and how they are learned.
import { useMemo } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { useCorrectionsTeach } from '../../kit/data/use-corrections-teach.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { StatTile } from '../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../kit/layout/page.tsx';
import { Grid, Stack } from '../../kit/layout/stack.tsx';
import { ErrorState } from '../../kit/status/states.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import type { PageProps } from '../../shell/page-props.ts';
import { AboutYouProfile } from './blocks/about-you.tsx';
import { AddTermForm, DeleteAllButton } from './blocks/header-actions.tsx';
import { LearnedTermsBlock } from './blocks/learned-terms.tsx';
import { LearningStrip } from './blocks/learning-strip.tsx';
import { DictionaryPreview } from './blocks/preview.tsx';
import { AlwaysFixed, NoticedBlock } from './blocks/rules.tsx';
import { TeachFixForm } from './blocks/teach-fix.tsx';
import { TermList } from './blocks/term-list.tsx';
import styles from './dictionary.module.css';
import { countMisspellings, ruleLists } from './lists.ts';
import { emptyLexiconSnapshot } from './tables.ts';
import { useLexicon } from './use-lexicon.ts';

async function clearDictionary() {
  await dorvane.dictionary.clear();
  return dorvane.lexicon.snapshot();
}

const ABOUT = phrase('Everything Dorvane knows about how you spell your own world.');
const TEACHES = phrase(
  'Correct a name in a dictation on Home, or add it here with its misspelling, and it is spelled right from then on.',
);
const TAKES_TERMS = phrase('Add a name here with its misspelling, and it is spelled right from then on.');
const IS_OFF = phrase('It changes nothing in your dictations until you turn on “Use the dictionary”.');

export function DictionaryPage({ settings, saveSettings }: PageProps) {
  const t = useTranslate();
  const { loaded, change, busy } = useLexicon();
  const state = loaded.data ?? emptyLexiconSnapshot;
  const { entries, profile, stats } = state;
  const { pendingRules, alwaysFixRules, candidates } = useMemo(() => ruleLists(state), [state]);
  const misspellings = useMemo(() => countMisspellings(state), [state]);
  const howToAdd = useCorrectionsTeach() ? TEACHES : TAKES_TERMS;
  const unreadable = !loaded.data && loaded.error !== undefined;

  return (
    <Page
      className={classNames(styles.page, busy && styles.busy)}
      aria-busy={busy || !(loaded.data || unreadable)}
    >
      <PageHeader
        title="Dictionary"
        lede={`${t(ABOUT)} ${t(settings.personalDictionary ? howToAdd : IS_OFF)}`}
        actions={
          <Stack gap={2} align="flex-end">
            <AddTermForm onAdd={(term, onSaved) => change(() => dorvane.lexicon.add(term), onSaved)} />
            {entries.length > 0 && (
              <DeleteAllButton count={entries.length} onDelete={() => change(clearDictionary)} />
            )}
          </Stack>
        }
      />
      <Stack>
        <Grid min={130}>
          <StatTile value={entries.length} label={t('Terms known')} />
          <StatTile value={stats.fixesApplied} label={t('Fixes applied')} />
          <StatTile value={misspellings} label={t('Misspellings known')} />
          <StatTile value={candidates.length + pendingRules.length} label={t('Waiting on you')} />
        </Grid>
        {entries.length > 0 && (
          <Muted>
            {t('Some well-known names come with Dorvane, so that they are spelled right from the start.')}
          </Muted>
        )}
        <LearningStrip settings={settings} saveSettings={saveSettings} />
        <LearnedTermsBlock onForgotten={loaded.set} />
        <NoticedBlock rules={pendingRules} candidates={candidates} change={change} />
        <AboutYouProfile
          profile={profile}
          onSave={(patch, onSaved) => change(() => dorvane.lexicon.setProfile(patch), onSaved)}
        />
      </Stack>
      <Stack>
        {unreadable ? (
          <ErrorState onRetry={loaded.reload} />
        ) : (
          <TermList entries={entries} rules={state.rules} change={change} />
        )}
        <TeachFixForm onTeach={(heard, meant) => change(() => dorvane.lexicon.teach(heard, meant))} />
      </Stack>
      <AlwaysFixed rules={alwaysFixRules} change={change} />
      <DictionaryPreview />
    </Page>
  );
}
