// The agent page: the tasks on one side, and on the other the chosen conversation above the composer.
import { Plus } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { inFolder } from '../../../shared/agent/folder-opening.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import {
  type ApprovalLevel,
  approvalRules,
  securityLevel,
} from '../../../shared/agent/safety/approval-levels.ts';
import type { AgentScopes } from '../../../shared/agent/safety/scopes.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { interjectionKind } from '../../../shared/agent/spoken/answers.ts';
import { AGENT_MASCOT_NAME } from '../../../shared/mascot/moods.ts';
import { Mascot } from '../../kit/brand/mascot.tsx';
import { DID_NOT_WORK } from '../../kit/data/use-action.ts';
import { useGrowSnapshot } from '../../kit/data/use-grow-snapshot.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { usePassingFlag } from '../../kit/data/use-timers.ts';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { SearchField } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { Page } from '../../kit/layout/page.tsx';
import { LanguageModelNotice } from '../providers/provider-notices.tsx';
import styles from './agent-page.module.css';
import { ApprovalModeSelect } from './approval-mode-select.tsx';
import { Composer } from './composer.tsx';
import { folderViews, organisationViews, type ChosenFolder, type OrganisationParts } from './slots.ts';
import { findTask, isBusy, listTasks, liveViewOf, taskItemId, taskItemTask } from './task-items.ts';
import { TaskList } from './task-list.tsx';
import { TaskThread } from './task-thread.tsx';
import { ThreadHeader } from './thread-header.tsx';
import { UnconnectedBrowser } from './unconnected-browser.tsx';
import { useAgentTasks, useMadeFiles } from './use-agent-tasks.ts';
import { useComposer } from './use-composer.ts';

const ADDED_MS = 4000;

const useOrganisation = (onChosen: () => void): OrganisationParts =>
  organisationViews.current?.(onChosen) ?? {};

/** What the agent offers to do, as it is set up to work. */
function offerOf(settings: Settings, approval: ApprovalLevel | null): string {
  if (settings.agentMode === 'ask')
    return phrase("Ask me something. I'll only read and answer, and change nothing on your computer.");
  return approvalRules(approval ?? securityLevel(settings)).cards
    ? phrase(
        "Tell me a task. I'll work on your computer, tell you what I reach as I go, ask before anything another person would see, and hand you the files.",
      )
    : phrase(
        "Tell me a task. I'll work on your computer, tell you what I reach as I go, ask before I pay for anything, and hand you the files.",
      );
}

function Invitation({ folder, approval }: { folder?: string; approval: ApprovalLevel | null }) {
  const t = useTranslate();
  const { settings } = useSettings();
  return (
    <div className={styles.invitation}>
      <Mascot character="kit" mood="calm" size={112} label={t(AGENT_MASCOT_NAME)} />
      <h2>{folder ? t('What should I do in {folder}?', { folder }) : t('What should I do?')}</h2>
      <p>
        {folder
          ? t(
              "I'll read this folder's index first, answer only from its files with the page they came from, and save what I make into it.",
            )
          : t(offerOf(settings, approval))}
      </p>
      <LanguageModelNotice />
      <UnconnectedBrowser />
    </div>
  );
}

function placeholderFor(view: AgentRun | undefined, folder: string | undefined, t: Translate): string {
  if (view?.phase === 'ask') return t('Answer the agent…');
  if (isBusy(view)) return t("Add something, or change what it's doing…");
  return folder ? t('A task for {folder}…', { folder }) : t('Give the agent a task…');
}

export function AgentPage() {
  const t = useTranslate();
  const level = useGrowSnapshot()[0]?.view.play.level.level ?? 1;
  const { sources, chosenId, choose, awaitTask } = useAgentTasks();
  const [search, setSearch] = useState('');
  const [folder, setFolder] = useState<ChosenFolder>();
  const [approval, setApproval] = useState<ApprovalLevel | null>(null);
  /** In a narrow window, which has room for one of them. */
  const [shows, setShows] = useState<'tasks' | 'conversation'>('conversation');
  const [justAdded, setJustAdded] = usePassingFlag(ADDED_MS);
  const organisation = useOrganisation(() => choose(undefined));
  const folders = folderViews.current;

  const items = listTasks(sources, search, folder?.name);
  const chosen = chosenId ? findTask(items, chosenId, sources) : undefined;
  const view = liveViewOf(chosen);
  const made = useMadeFiles(chosen);

  function chooseTask(runId?: string): void {
    setShows('conversation');
    organisation.job?.leave();
    choose(runId);
  }

  function chooseFolder(next?: ChosenFolder): void {
    if (next && next.id !== folder?.id) choose(undefined);
    setFolder(next);
  }

  function startHere(task: string, agentLimits?: AgentScopes): Promise<void> {
    awaitTask(task);
    return dorvane.agent.start(task, approval, agentLimits);
  }

  async function deliver(words: string): Promise<string | undefined> {
    const task = folder ? inFolder(folder.name, words) : words;
    if (organisation.job) {
      await organisation.job.send(task);
    } else if (view?.phase === 'ask') {
      awaitTask(task);
      await dorvane.agent.answer(view.id, task);
    } else if (chosen) {
      awaitTask(task);
      if (!(await dorvane.agent.message(taskItemId(chosen), task))) throw new Error(DID_NOT_WORK);
      // Only a task that is under way can be added to, and not by a "stop" or the answer to what it asks leave for.
      if (isBusy(view) && view?.phase !== 'confirm' && interjectionKind(words) === 'steer')
        setJustAdded(true);
    } else if (organisation.startAsAgent) {
      return organisation.startAsAgent(task, startHere);
    } else {
      await startHere(task);
    }
    return undefined;
  }

  const composer = useComposer(deliver, () => awaitTask(undefined));

  const isConversation = Boolean(chosen ?? organisation.job);
  const scroller = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // An invitation is read from its beginning, and a conversation from its end.
    scroller.current?.scrollTo({ top: isConversation ? scroller.current.scrollHeight : 0 });
  }, [chosenId, isConversation, view?.steps.length, view?.phase, view?.result, made.length]);

  return (
    <Page
      width="fill"
      className={styles.page}
      data-shows={shows}
      onDragOver={(event) => event.preventDefault()}
      onDrop={(event) => {
        if (event.dataTransfer.files.length === 0) return;
        event.preventDefault();
        composer.files.attach(event.dataTransfer.files);
      }}
    >
      <section className={styles.tasks} aria-label={t('Tasks')}>
        <div className={styles.title}>
          <h1>{t('Agent')}</h1>
          <IconButton label={t('New task')} onClick={() => chooseTask()}>
            <Plus size={17} aria-hidden />
          </IconButton>
        </div>
        {organisation.agentList}
        {folders && <folders.FolderRow chosen={folder} onChoose={chooseFolder} />}
        <SearchField label={t('Search your tasks')} value={search} onChange={setSearch} />
        <div className={styles.list}>
          {organisation.jobList}
          <TaskList search={search} items={items} chosen={chosen} level={level} onChoose={chooseTask} />
        </div>
      </section>
      <section className={styles.conversation} aria-label={t('Conversation with the agent')}>
        <ThreadHeader
          item={chosen}
          madeCount={made.length}
          level={level}
          identity={organisation.identity}
          folderChip={folders && folder && <folders.FolderChip folder={folder} />}
          onShowTasks={() => setShows('tasks')}
        />
        <div ref={scroller} className={styles.scroller}>
          {organisation.job?.thread ??
            (chosen ? (
              <TaskThread
                item={chosen}
                made={made}
                sources={sources}
                onAgain={() => void startHere(taskItemTask(chosen))}
              />
            ) : (
              <Invitation folder={folder?.name} approval={approval} />
            ))}
        </div>
        <Composer
          state={justAdded ? { ...composer, notice: t('Got it, adding that.') } : composer}
          placeholder={placeholderFor(view, folder?.name, t)}
        >
          {!isBusy(view) && <ApprovalModeSelect value={approval} onChange={setApproval} />}
        </Composer>
      </section>
      {organisation.dialog}
    </Page>
  );
}
