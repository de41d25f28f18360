// The user's rules for meeting tasks, in their own words.
import { type FormEvent, useState } from 'react';
import type { MeetingRule } from '../../../../shared/meetings/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../../kit/controls/choices.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { joined } from '../dates.ts';
import { destinationLabels } from '../destinations.ts';

/** What the rule does to the tasks that it is about. */
function meaningOf({ scope, parsed }: MeetingRule, t: Translate): string {
  const { destination, owner, requireReview, timestampEveryMin } = parsed;
  const target = joined(destination && t(destinationLabels[destination]), owner);
  const acts = scope !== 'format';
  const effects = joined(
    acts && target && t('These tasks go to {target}', { target }),
    acts && requireReview && t('always asks first'),
    timestampEveryMin !== undefined && t('timestamps every {count} min', { count: timestampEveryMin }),
  );
  return effects || t('used as a hint');
}

interface RulesProps {
  rules: readonly MeetingRule[];
  /** Shows the rules that a change leaves. */
  onChange: (change: Promise<MeetingRule[]>) => void;
}

export function Rules({ rules, onChange }: RulesProps) {
  const t = useTranslate();
  const [text, setText] = useState('');

  function add(event: FormEvent): void {
    event.preventDefault();
    if (!text.trim()) return;
    setText('');
    onChange(dorvane.meet.addRule(text.trim()));
  }

  return (
    <Section
      title={`${t('Rules')} · ${rules.length}`}
      description={t(
        'Said in your own words, applied after every meeting. “Engineering tasks go to Linear.” “Never email anyone without showing me.”',
      )}
    >
      <form onSubmit={add}>
        <Row>
          <div style={{ flex: '1 1 240px' }}>
            <TextField
              label={t('New rule')}
              hideLabel
              placeholder={t('Engineering tasks go to Linear')}
              value={text}
              onChange={setText}
            />
          </div>
          <Button type="submit" disabled={!text.trim()}>
            {t('Add')}
          </Button>
        </Row>
      </form>
      {rules.length > 0 && (
        <List>
          {rules.map((rule) => (
            <ListItem
              key={rule.id}
              leading={
                <ToggleSwitch
                  on={rule.enabled}
                  label={rule.text}
                  onChange={() => onChange(dorvane.meet.toggleRule(rule.id, !rule.enabled))}
                />
              }
              title={<Words text={rule.text} />}
              description={<bdi>{meaningOf(rule, t)}</bdi>}
              actions={
                <Button size="sm" variant="ghost" onClick={() => onChange(dorvane.meet.deleteRule(rule.id))}>
                  {t('Remove')}
                </Button>
              }
            />
          ))}
        </List>
      )}
    </Section>
  );
}
