// Above the conversation: who the agent is, how it stands, and the switches that go with it.
import { AudioLines, Cloud, ListTodo, Square } from 'lucide-react';
import type { ReactNode } from 'react';
import { AGENT_MASCOT_NAME, AGENT_MOOD_LINES } from '../../../shared/mascot/moods.ts';
import { Mascot } from '../../kit/brand/mascot.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useIsHosted } from '../../kit/data/use-local-set-up.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { IncognitoToggle } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import styles from './agent-page.module.css';
import type { OrganisationParts } from './slots.ts';
import {
  gotNothingDone,
  isBusy,
  leftForLater,
  liveViewOf,
  taskItemMood,
  type AgentTaskItem,
} from './task-items.ts';

/** Absent until live mode has said whether it is on. */
function LiveButton() {
  const t = useTranslate();
  const { data: on } = useBridgeData(() => dorvane.realtime.get(), { follow: dorvane.realtime.onState });
  if (on === undefined) return null;
  return (
    <Button
      variant={on ? 'accent' : 'secondary'}
      icon={AudioLines}
      aria-pressed={on}
      title={t(
        'Live voice: talk, and each thing you say is done at once — open apps and sites, search, type. Say “stop” to end it.',
      )}
      onClick={() => void dorvane.realtime.set(!on)}
    >
      {on ? t('Live · listening') : t('Live')}
    </Button>
  );
}

function CloudWorkersBadge() {
  const t = useTranslate();
  if (!useIsHosted()) return null;
  return (
    <Badge title={t('Agents that keep working in the cloud while your computer is off.')}>
      <Cloud size={13} aria-hidden />
      {t('Cloud workers · Coming soon')}
    </Badge>
  );
}

interface ThreadHeaderProps {
  item: AgentTaskItem | undefined;
  madeCount: number;
  level: number;
  identity: OrganisationParts['identity'];
  folderChip: ReactNode;
  onShowTasks: () => void;
}

export function ThreadHeader({
  item,
  madeCount,
  level,
  identity,
  folderChip,
  onShowTasks,
}: ThreadHeaderProps) {
  const t = useTranslate();
  const mood = item ? taskItemMood(item, madeCount) : 'calm';
  const view = liveViewOf(item);
  const busy = isBusy(view) ? view : undefined;
  const name = t(AGENT_MASCOT_NAME);
  const { data: routines = [] } = useBridgeData(() => dorvane.agent.tasks.list(), {
    reloadOn: (reload) => dorvane.agent.tasks.onChange(() => reload()),
  });
  const { agentWorks } = useWhatWorks();
  const { agentMode } = useSettings().settings;
  const moodLine = () => {
    // The notices in the empty conversation ask for it.
    if (!item && !agentWorks) return phrase("I can't work now. Here is what I need.");
    if (mood === 'calm' && agentMode === 'ask') return phrase("Ask me something, and I'll answer.");
    if (mood === 'happy' && item && leftForLater(item, routines))
      return phrase('Done for now. The rest comes at its time.');
    return AGENT_MOOD_LINES[mood === 'worried' && item && gotNothingDone(item) ? 'sad' : mood];
  };
  const line = t(busy?.status || moodLine());
  return (
    <header className={styles.header}>
      <Button className={styles.showTasks} icon={ListTodo} onClick={onShowTasks}>
        {t('Tasks')}
      </Button>
      <div className={styles.agent}>
        {identity?.avatar(mood) ?? (
          <Mascot character="kit" size={46} mood={mood} level={level} label={name} />
        )}
        <div className={styles.who}>
          <h2>{identity?.name ?? name}</h2>
          <p dir="auto" title={line}>
            {line}
          </p>
        </div>
      </div>
      <div className={styles.switches}>
        {folderChip}
        <LiveButton />
        <IncognitoToggle />
        <CloudWorkersBadge />
        {busy && (
          <Button variant="danger" icon={Square} onClick={() => void dorvane.agent.cancel(busy.id)}>
            {t('Stop')}
          </Button>
        )}
      </div>
    </header>
  );
}
