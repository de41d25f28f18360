// What Dorvane has noticed and would like to automate, and the automations that the person has.
import { Lightbulb, Zap } from 'lucide-react';
import { asksBeforeSending } from '../../../../shared/agent/safety/approval-levels.ts';
import type { AutomationView } from '../../../../shared/jobs/views.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { IconTile, List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import styles from '../jobs.module.css';

const ASKS_FIRST = phrase(
  'You have done this {n} times. Nothing happens unless you turn it on, and anything it would send still asks you first.',
);
const ASKS_NOTHING = phrase('You have done this {n} times. Nothing happens unless you turn it on.');

interface Changes {
  /** Takes the list that a change answered with. */
  onListed: (automations: AutomationView[]) => void;
  onAccepted: () => void;
}

type RowProps = Changes & { automation: AutomationView };

function ProposedRow({ automation: { id, when, then, seen }, onListed, onAccepted }: RowProps) {
  const t = useTranslate();
  const asksFirst = asksBeforeSending(useSettings().settings);
  return (
    <ListItem
      leading={<IconTile icon={Lightbulb} tone="accent" />}
      title={
        <bdi className={styles.wrapped}>{t('Every time {event}, {task}?', { event: when, task: then })}</bdi>
      }
      description={
        <bdi className={styles.wrapped}>{t(asksFirst ? ASKS_FIRST : ASKS_NOTHING, { n: seen })}</bdi>
      }
      actions={
        <>
          <Button
            size="sm"
            variant="primary"
            onClick={() => void dorvane.jobs.acceptAutomation(id).then(onAccepted)}
          >
            {t('Turn on')}
          </Button>
          <Button
            size="sm"
            variant="ghost"
            onClick={() => void dorvane.jobs.dismissAutomation(id).then(onListed)}
          >
            {t('No thanks')}
          </Button>
        </>
      }
    />
  );
}

function LiveRow({ automation: { id, when, then, status, by }, onListed }: RowProps) {
  const t = useTranslate();
  const paused = status === 'paused';
  const notes = [paused && t('Paused'), by === 'agent' && t('Made by the agent when you asked')];
  const toggle = paused ? dorvane.jobs.resumeAutomation : dorvane.jobs.pauseAutomation;
  return (
    <ListItem
      leading={<IconTile icon={Zap} tone={paused ? 'neutral' : 'success'} />}
      title={
        <bdi className={classNames(styles.wrapped, paused && styles.muted)}>
          {t('Every time {event}: {task}', { event: when, task: then })}
        </bdi>
      }
      description={notes.filter(Boolean).join(' · ')}
      actions={
        <>
          <Button size="sm" onClick={() => void toggle(id).then(onListed)}>
            {paused ? t('Resume') : t('Pause')}
          </Button>
          <Button
            size="sm"
            variant="ghost"
            onClick={() => void dorvane.jobs.dismissAutomation(id).then(onListed)}
          >
            {t('Turn off')}
          </Button>
        </>
      }
    />
  );
}

export function AutomationSections({ automations, ...changes }: Changes & { automations: AutomationView[] }) {
  const t = useTranslate();
  const proposed = automations.filter(({ status }) => status === 'proposed');
  const live = automations.filter(({ status }) => status === 'accepted' || status === 'paused');
  return (
    <>
      {proposed.length > 0 && (
        <Section title={t('Noticed')}>
          <List>
            {proposed.map((automation) => (
              <ProposedRow key={automation.id} automation={automation} {...changes} />
            ))}
          </List>
        </Section>
      )}
      {live.length > 0 && (
        <Section title={t('Automations')}>
          <List>
            {live.map((automation) => (
              <LiveRow key={automation.id} automation={automation} {...changes} />
            ))}
          </List>
        </Section>
      )}
    </>
  );
}
