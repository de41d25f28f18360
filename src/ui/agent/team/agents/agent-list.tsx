// The agents to choose from, and how each is drawn.
import { Plus } from 'lucide-react';
import { agentLook } from '../../../../shared/mascot/looks.ts';
import { AGENT_MASCOT_NAME, type MascotMood } from '../../../../shared/mascot/moods.ts';
import type { OrgAgent } from '../../../../shared/team/agents.ts';
import { Mascot } from '../../../kit/brand/mascot.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import styles from './agents.module.css';

interface AgentAvatarProps {
  agent: Pick<OrgAgent, 'name' | 'look'>;
  size?: number;
  mood?: MascotMood;
}

export function AgentAvatar({ agent: { name, look }, size = 40, mood = 'calm' }: AgentAvatarProps) {
  return (
    <Mascot
      character="kit"
      still
      mood={mood}
      level={1}
      size={size}
      label={name}
      look={agentLook(`${look} ${name}`)}
    />
  );
}

interface AgentListProps {
  agents: readonly OrgAgent[];
  chosenId: string | undefined;
  onChoose: (id?: string) => void;
  onNew: () => void;
}

export function AgentList({ agents, chosenId, onChoose, onNew }: AgentListProps) {
  const t = useTranslate();
  return (
    <div role="group" className={styles.agents} aria-label={t('Agents')}>
      <Chip selected={!chosenId} onClick={() => onChoose()}>
        {t(AGENT_MASCOT_NAME)}
      </Chip>
      {agents.map((agent) => (
        <Chip key={agent.id} selected={agent.id === chosenId} onClick={() => onChoose(agent.id)}>
          <span aria-hidden>
            <AgentAvatar agent={agent} size={18} />
          </span>
          <Words text={agent.name} />
        </Chip>
      ))}
      <Chip onClick={onNew}>
        <Plus size={13} aria-hidden />
        {t('New agent')}
      </Chip>
    </div>
  );
}
