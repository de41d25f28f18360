// The named agents on the Agent page: choosing one, giving it work here or on another computer, and following that.
import { useState } from 'react';
import { scopeLine } from '../../../../shared/agent/safety/scopes.ts';
import type { MascotMood } from '../../../../shared/mascot/moods.ts';
import type { OrgAgent } from '../../../../shared/team/agents.ts';
import type { RelayResult } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { DID_NOT_WORK } from '../../../kit/data/use-action.ts';
import { Words } from '../../../kit/language/words.tsx';
import { organisationViews, type OrganisationParts } from '../../agent-page/slots.ts';
import { AgentEditor } from './agent-editor.tsx';
import { AgentAvatar, AgentList } from './agent-list.tsx';
import { RemoteJobList, RemoteJobThread } from './remote-jobs.tsx';
import { useOrgAgents } from './use-org-agents.ts';

/** Throws the server's sentence. */
async function demand(answer: Promise<RelayResult>): Promise<void> {
  const { ok, message } = await answer;
  if (!ok) throw new Error(message || DID_NOT_WORK);
}

function useOrganisationViews(onChosen: () => void): OrganisationParts {
  const t = useTranslate();
  const { agents, devices, jobs, role, load } = useOrgAgents();
  const [agentId, setAgentId] = useState<string>();
  const [jobId, setJobId] = useState<string>();
  const [editing, setEditing] = useState<{ agent?: OrgAgent }>();

  const here = devices.find(({ thisOne }) => thisOne)?.id;
  const elsewhere = jobs.filter(({ deviceId }) => deviceId !== (here ?? null));
  const job = elsewhere.find(({ id }) => id === jobId);
  const agent = agents.find(({ id }) => id === agentId);
  const isElsewhere = Boolean(agent?.deviceId && agent.deviceId !== here);

  function chooseAgent(id?: string): void {
    setAgentId(id);
    setJobId(undefined);
    onChosen();
  }

  function chooseJob(id: string): void {
    setJobId(id);
    onChosen();
  }

  function avatar(mood: MascotMood) {
    if (!agent) return null;
    const picture = <AgentAvatar agent={agent} size={46} mood={mood} />;
    if (!agent.canEdit) return picture;
    return (
      <button
        type="button"
        title={t('Edit agent')}
        aria-label={t('Edit agent')}
        onClick={() => setEditing({ agent })}
      >
        {picture}
      </button>
    );
  }

  const startAsAgent: OrganisationParts['startAsAgent'] =
    agent &&
    (async (task, startHere) => {
      if (!isElsewhere) {
        await startHere(`${task}\n\n(${agent.name}: ${scopeLine(agent.scopes)})`, agent.scopes);
        return undefined;
      }
      await demand(dorvane.org.call('/api/jobs', 'POST', { agentId: agent.id, task, via: 'desktop' }));
      load();
      return t('Sent to {name} on its computer. Its progress shows here.', { name: agent.name });
    });

  const computer = devices.find(({ id }) => id === agent?.deviceId)?.label || t('another computer');
  return {
    agentList: (
      <AgentList agents={agents} chosenId={agentId} onChoose={chooseAgent} onNew={() => setEditing({})} />
    ),
    jobList: <RemoteJobList jobs={elsewhere} agents={agents} chosenId={jobId} onChoose={chooseJob} />,
    identity: agent && {
      avatar,
      name: (
        <>
          <Words text={agent.name} /> {isElsewhere && <small>{t('on {computer}', { computer })}</small>}
        </>
      ),
    },
    job: job && {
      thread: (
        <RemoteJobThread
          job={job}
          onStop={() => void dorvane.org.call('/api/jobs/stop', 'POST', { id: job.id }).then(load)}
        />
      ),
      async send(text) {
        await demand(dorvane.org.call('/api/jobs/message', 'POST', { id: job.id, text, continue: true }));
        load();
      },
      leave: () => setJobId(undefined),
    },
    startAsAgent,
    dialog: editing && (
      <AgentEditor
        agent={editing.agent}
        devices={devices}
        canTeam={role !== null}
        onClose={() => setEditing(undefined)}
        onSaved={load}
      />
    ),
  };
}

export function showAgentsOnAgentPage(): void {
  if (organisationViews.isEmpty) organisationViews.fill(useOrganisationViews);
}
