// The company's own knowledge, and the Business mind that gathers it.
import { Building2 } from 'lucide-react';
import { useState } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../../kit/status/states.tsx';
import { isManager } from '../workspace/read-workspace.ts';
import {
  briefOf,
  businessMindFolder,
  findMindFolder,
  type MindAnswers,
  MIND,
  mindTask,
  publishMind,
} from './business-mind.ts';
import { SharedMemoryItem } from './shared-memory-item.tsx';
import { type SharedMemory, useSharedMemory } from './use-shared-memory.ts';

const businessMindQuestion = phrase(
  'Before I start: where should I look for how this business works, where must I never look, and what words or names should I search for? Answer with a voice note or type it.',
);

export function BusinessMemoryPage() {
  const t = useTranslate();
  const memory = useSharedMemory();
  const { items, role, message, post } = memory;
  const company = items?.filter(({ scope }) => scope === 'company');
  return (
    <Page>
      <PageHeader
        title="Business memory"
        lede="The company's own knowledge — policies, processes, how you win clients and who does what — for everyone in the workspace, encrypted with the company's own key."
      />
      {message && <Notice>{t(message)}</Notice>}
      {isManager(role) && <BusinessMindPanel memory={memory} />}
      {!company && <LoadingState />}
      {company?.length === 0 && <EmptyState icon={Building2} title={t('No company memory.')} />}
      {company?.map((item) => (
        <SharedMemoryItem key={item.id} item={item} mayChange={item.mine || isManager(role)} post={post} />
      ))}
    </Page>
  );
}

function BusinessMindPanel({ memory: { items = [], post, setMessage } }: { memory: SharedMemory }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const [asking, setAsking] = useState(false);
  const [publishing, setPublishing] = useState(false);

  function ask(): void {
    setAsking(true);
    try {
      const question = new SpeechSynthesisUtterance(t(businessMindQuestion));
      question.lang = code === 'ar' ? 'ar-EG' : 'en-US';
      speechSynthesis.speak(question);
    } catch {
      // It is on the screen too.
    }
  }

  async function start(answers: MindAnswers): Promise<void> {
    const fields = { name: businessMindFolder, kind: 'other', note: "The company's Business mind (1.2)." };
    const folder = (await findMindFolder()) ?? (await dorvane.knowledge.create(fields).catch(() => null));
    if (!folder || 'ok' in folder) {
      setMessage(
        folder?.message || phrase('The Business mind folder could not be made, so nothing was started.'),
      );
      return;
    }
    const isShared = await post('/api/org/memory', {
      ...MIND,
      title: 'Business mind brief',
      text: briefOf(answers),
    });
    await dorvane.agent.start(mindTask(answers));
    setAsking(false);
    setMessage(
      isShared
        ? phrase(
            'The agent is building the Business mind. Follow it on the Agent page; publish it here when it is done.',
          )
        : phrase(
            'The agent is building the Business mind, but your answers could not be shared with the company.',
          ),
    );
  }

  async function publish(): Promise<void> {
    const folder = await findMindFolder();
    if (!folder) return setMessage(phrase('There is no Business mind folder yet. Build it first.'));
    const view = await dorvane.knowledge.get(folder.id);
    if (!('entries' in view)) return setMessage(view.message || phrase('The folder could not be read.'));
    const { published, failed } = await publishMind(view, items, post);
    const summary = t(
      published === 1
        ? '{n} section published to company memory.'
        : '{n} sections published to company memory.',
      { n: published },
    );
    const names = failed.join(t(', '));
    setMessage(
      failed.length > 0
        ? `${summary} ${t('Not published, and left as they were: {names}.', { names })}`
        : summary,
    );
  }

  async function publishOnce(): Promise<void> {
    setPublishing(true);
    await publish().catch(() => setMessage(phrase('The folder could not be read.')));
    setPublishing(false);
  }

  return (
    <Card>
      <Stack gap={3}>
        <h2>{t('Business mind')}</h2>
        <Muted>
          {t(
            'One click: the agent gathers how the business works into one encrypted, organised folder — roles, how clients are found, processes and meetings — and you edit it here.',
          )}
        </Muted>
        {asking ? (
          <MindQuestions onStart={start} />
        ) : (
          <Row>
            <Button variant="primary" onClick={ask}>
              {t('Build the Business mind')}
            </Button>
            <Button busy={publishing} onClick={() => void publishOnce()}>
              {t('Publish the folder')}
            </Button>
          </Row>
        )}
      </Stack>
    </Card>
  );
}

function MindQuestions({ onStart }: { onStart: (answers: MindAnswers) => Promise<void> }) {
  const t = useTranslate();
  const [answers, setAnswers] = useState<MindAnswers>({ where: '', never: '', words: '' });
  const [busy, setBusy] = useState(false);
  const field = (name: keyof MindAnswers, label: string) => (
    <TextArea
      label={label}
      rows={2}
      value={answers[name]}
      onChange={(text) => setAnswers((before) => ({ ...before, [name]: text }))}
    />
  );
  async function start(): Promise<void> {
    setBusy(true);
    await onStart(answers);
    setBusy(false);
  }
  return (
    <Stack gap={3}>
      <p>{t(businessMindQuestion)}</p>
      {field('where', t('Where to look'))}
      {field('never', t('Never touch'))}
      {field('words', t('Words and names to search for'))}
      <Muted>{t('Use your push-to-talk key in a box to answer by voice.')}</Muted>
      <Row>
        <Button variant="primary" busy={busy} onClick={() => void start()}>
          {t('Start')}
        </Button>
      </Row>
    </Stack>
  );
}
