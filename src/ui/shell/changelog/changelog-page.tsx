// "What changed": every release, newest first. The notes stay in the language they were written in.
import { ScrollText } from 'lucide-react';
import { useState } from 'react';
import { DAY_SHAPE } from '../../../shared/basics/time.ts';
import type { Release, ReleaseSection } from '../../../shared/updates/release.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../kit/status/states.tsx';
import { buildVersion } from '../build-facts.ts';
import styles from './changelog.module.css';

async function readChangelog(): Promise<{ releases: Release[]; running: string; failed?: true }> {
  try {
    const [releases, running] = await Promise.all([
      dorvane.changelog.releases(),
      dorvane.changelog.current(),
    ]);
    return { releases: Array.isArray(releases) ? releases : [], running };
  } catch (error) {
    console.error('[changelog] could not read the changelog:', error);
    return { releases: [], running: '', failed: true };
  }
}

function dateLine(text: string, locale: string | undefined): string {
  // A bare day would be read as midnight in Greenwich, which is the day before in the Americas.
  const date = new Date(DAY_SHAPE.test(text) ? `${text}T00:00` : text);
  if (Number.isNaN(date.getTime())) return text;
  return date.toLocaleDateString(locale, { day: 'numeric', month: 'long', year: 'numeric' });
}

export function ChangelogPage() {
  const t = useTranslate();
  const { data } = useBridgeData(readChangelog);
  const [chosen, setChosen] = useState<ReadonlyMap<string, boolean>>(new Map());
  const running = data?.running || buildVersion;
  const releases = data?.releases ?? [];
  const marked = releases.some(({ version }) => version === running);

  return (
    <Page width="narrow">
      <Stack gap={2}>
        <PageHeader title="What changed" />
        <p className={styles.lead}>
          {t('Every release of Dorvane, newest first, in the words they were written in.')}{' '}
          {t(marked ? 'You are running {version}, marked below.' : 'You are running {version}.', {
            version: running,
          })}
        </p>
      </Stack>
      <Stack>
        {!data && <LoadingState label={t('Reading the changelog…')} />}
        {data?.failed && (
          <Notice tone="warning">
            {t(
              'The changelog could not be read in this build. The release notes for the version you are running are still in Settings → Updates.',
            )}
          </Notice>
        )}
        {data && !data.failed && releases.length === 0 && (
          <EmptyState icon={ScrollText} title={t('This build did not ship a changelog.')} />
        )}
        {releases.map((release, index) => {
          const isRunning = release.version === running;
          const open = chosen.get(release.version) ?? (index === 0 || isRunning);
          const onToggle = () => setChosen(new Map(chosen).set(release.version, !open));
          return <ReleaseCard key={index} {...{ release, isRunning, open, onToggle }} />;
        })}
      </Stack>
    </Page>
  );
}

function ReleaseCard(props: { release: Release; isRunning: boolean; open: boolean; onToggle: () => void }) {
  const { release, isRunning, open, onToggle } = props;
  const t = useTranslate();
  const { code } = useUiLanguage();
  return (
    <Card>
      <Row gap={3}>
        <div className={styles.name}>
          <h2>
            <bdi>Dorvane {release.version}</bdi>
          </h2>
          {release.date && (
            <Muted>
              <bdi>{dateLine(release.date, localeFor(code))}</bdi>
            </Muted>
          )}
        </div>
        {isRunning && (
          <Badge tone="success" dot>
            {t('You are on this one')}
          </Badge>
        )}
        <Button size="sm" aria-expanded={open} onClick={onToggle}>
          {t(open ? 'Hide notes' : 'Read notes')}
        </Button>
      </Row>
      {open && (
        <Stack gap={5} className={styles.notes}>
          {release.sections.map((section, index) => (
            <NotesSection key={index} {...section} />
          ))}
          {release.sections.length === 0 && <Muted>{t('No notes were written for this release.')}</Muted>}
        </Stack>
      )}
    </Card>
  );
}

function NotesSection({ heading, prose, bullets, code }: ReleaseSection) {
  return (
    <Stack gap={2} dir="auto">
      {heading && <h3>{heading}</h3>}
      {prose.map((paragraph, index) =>
        code?.includes(paragraph) ? <pre key={index}>{paragraph}</pre> : <p key={index}>{paragraph}</p>,
      )}
      {bullets.length > 0 && (
        <ul>
          {bullets.map((bullet, index) => (
            <li key={index}>{bullet}</li>
          ))}
        </ul>
      )}
    </Stack>
  );
}
