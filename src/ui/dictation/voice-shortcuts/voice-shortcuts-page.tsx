// The Voice shortcuts page: phrases that run fixed steps, and phrases that hand the agent a saved job.
import { Bot, type LucideIcon, Zap } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import type {
  AgentRoutine,
  RoutineDraft,
  VoiceCommandDraft,
  VoiceShortcut,
} from '../../../shared/commands/voice-shortcuts.ts';
import type { VoiceMigration } from '../../../shared/data/app-data.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Tabs } from '../../kit/controls/choices.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { type BridgeData, useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { List } from '../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../kit/layout/page.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { EmptyState, ErrorState, LoadingState, Notice } from '../../kit/status/states.tsx';
import { prefersReducedMotion } from '../../kit/styles/motion.ts';
import type { PageProps } from '../../shell/page-props.ts';
import { emptyVoiceCommand, type StepSurroundings } from './commands/steps.ts';
import { useOpensApps } from './commands/use-opens-apps.ts';
import { VoiceCommandEditor } from './commands/voice-command-editor.tsx';
import { VoiceCommandRow } from './commands/voice-command-row.tsx';
import { type Editor, useEditing } from './editing.ts';
import { AgentRoutineEditor } from './routines/agent-routine-editor.tsx';
import { AgentRoutineRow } from './routines/agent-routine-row.tsx';
import { emptyAgentRoutine } from './routines/examples.ts';
import styles from './voice-shortcuts.module.css';

function TwoKindsNotice({ note, onDismiss }: { note: VoiceMigration; onDismiss: () => void }) {
  const t = useTranslate();
  return (
    <Notice
      title={t('Your shortcuts are now in two kinds.')}
      action={
        <Button size="sm" onClick={onDismiss}>
          {t('Got it')}
        </Button>
      }
    >
      {t(
        'Simple ones stayed voice commands. The ones that send, take notes or use other apps are now agent routines.',
      )}
      {note.lines.length > 0 && (
        <ul className={styles.noteLines}>
          {note.lines.map((line, index) => (
            <li key={index}>
              <Words text={line} />
            </li>
          ))}
        </ul>
      )}
    </Notice>
  );
}

function SavedList<Item>(props: {
  from: BridgeData<Item[]>;
  icon: LucideIcon;
  empty: string;
  children: (item: Item) => ReactNode;
}) {
  const { data, error, reload } = props.from;
  if (!data) return error === undefined ? <LoadingState rows={2} /> : <ErrorState onRetry={reload} />;
  return data.length > 0 ? (
    <List>{data.map(props.children)}</List>
  ) : (
    <EmptyState icon={props.icon} title={props.empty} />
  );
}

const WITH_APPS = phrase(
  'Instant and the same every time: open an app or a link, press keys, type text. No language model needed.',
);
const WITHOUT_APPS = phrase(
  'Instant and the same every time: open a link, press keys, type text. No language model needed.',
);

interface CommandsTabProps {
  commands: BridgeData<VoiceShortcut[]>;
  command: Editor<VoiceCommandDraft>;
  surroundings: StepSurroundings;
  showEditor: () => void;
}

function CommandsTab({ commands, command, surroundings, showEditor }: CommandsTabProps) {
  const t = useTranslate();
  const whatItDoes = useOpensApps() ? WITH_APPS : WITHOUT_APPS;
  const { noKeys } = useWhatWorks();
  return (
    <Stack gap={4}>
      <Muted>{t(noKeys ? 'A voice command needs a display, so it does nothing here.' : whatItDoes)}</Muted>
      <VoiceCommandEditor
        key={command.editing.round}
        editing={command.editing}
        surroundings={surroundings}
        onCancel={command.reset}
        onSaved={(list) => {
          commands.set(list);
          command.reset();
        }}
      />
      <SavedList
        from={commands}
        icon={Zap}
        empty={t('No voice commands. Start from one of the examples above.')}
      >
        {(item) => (
          <VoiceCommandRow
            key={item.id}
            command={item}
            surroundings={surroundings}
            onChange={commands.set}
            onEdit={(draft) => {
              command.begin(draft, item.id);
              showEditor();
            }}
          />
        )}
      </SavedList>
    </Stack>
  );
}

interface RoutinesTabProps {
  routines: BridgeData<AgentRoutine[]>;
  routine: Editor<RoutineDraft>;
  showEditor: () => void;
}

function RoutinesTab({ routines, routine, showEditor }: RoutinesTabProps) {
  const t = useTranslate();
  return (
    <Stack gap={4}>
      <Muted>
        {t(
          "A saved job for the agent: send a message, take meeting notes, use your apps. It runs with the agent's tools and your approval setting.",
        )}
      </Muted>
      <AgentRoutineEditor
        key={routine.editing.round}
        editing={routine.editing}
        onCancel={routine.reset}
        onSaved={(list) => {
          routines.set(list);
          routine.reset();
        }}
      />
      <SavedList
        from={routines}
        icon={Bot}
        empty={t('No agent routines. Start from one of the examples above.')}
      >
        {(item) => (
          <AgentRoutineRow
            key={item.id}
            routine={item}
            onChange={routines.set}
            onEdit={(draft) => {
              routine.begin(draft, item.id);
              showEditor();
            }}
          />
        )}
      </SavedList>
    </Stack>
  );
}

const ABOUT = phrase(
  'Say a phrase and Dorvane does the rest. Your phrases come before the built-in commands, and only fire when they are the whole of what you said.',
);
const SAID_ON_HOME = phrase(
  'To start an agent routine, choose “Type” on Home, press the microphone and say its phrase.',
);

export function VoiceShortcutsPage({ settings }: PageProps) {
  const t = useTranslate();
  const { noKeys } = useWhatWorks();
  const top = useRef<HTMLDivElement>(null);
  const [tab, setTab] = useState<'commands' | 'routines'>('commands');
  const commands = useBridgeData(() => dorvane.voiceShortcuts.list());
  const routines = useBridgeData(() => dorvane.voiceShortcuts.routines.list());
  const migration = useBridgeData(() => dorvane.voiceShortcuts.migration());
  const snippets = useBridgeData(() => dorvane.snippets.list()).data ?? [];
  const command = useEditing(emptyVoiceCommand);
  const routine = useEditing(emptyAgentRoutine);
  const dismissNote = useAction(() => {
    migration.set(null);
    return dorvane.voiceShortcuts.dismissMigration();
  });

  function showEditor() {
    top.current?.scrollIntoView({ behavior: prefersReducedMotion() ? 'auto' : 'smooth' });
  }

  return (
    <Page ref={top}>
      <PageHeader title="Voice shortcuts" lede={noKeys ? `${t(noKeys)} ${t(SAID_ON_HOME)}` : ABOUT} />
      {migration.data && <TwoKindsNotice note={migration.data} onDismiss={() => dismissNote.run()} />}
      <Tabs
        label={t('Voice shortcuts')}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'commands', label: t('Voice commands'), icon: Zap, count: commands.data?.length ?? 0 },
          { value: 'routines', label: t('Agent routines'), icon: Bot, count: routines.data?.length ?? 0 },
        ]}
      >
        {tab === 'commands' ? (
          <CommandsTab {...{ commands, command, showEditor }} surroundings={{ snippets, settings }} />
        ) : (
          <RoutinesTab {...{ routines, routine, showEditor }} />
        )}
      </Tabs>
    </Page>
  );
}
