// Makes a named agent, or changes one: how it looks, where it runs and what it may use.
import { useState } from 'react';
import { AGENT_MASCOT_NAME } from '../../../../shared/mascot/moods.ts';
import type { OrgAgent, OrgDevice } from '../../../../shared/team/agents.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { SegmentedChoice } from '../../../kit/controls/choices.tsx';
import { Checkbox, Select, TextField } from '../../../kit/controls/fields.tsx';
import { DID_NOT_WORK, useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { AgentAvatar } from './agent-list.tsx';
import styles from './agents.module.css';

const MAX_NAME = 60;
const VISIBILITIES = [
  { value: 'me', label: phrase('Just me') },
  { value: 'team', label: phrase('The team') },
] as const;

const namesIn = (text: string, between = /[\s,]+/) => text.split(between).filter(Boolean);

interface AgentEditorProps {
  /** Undefined for a new one. */
  agent?: OrgAgent;
  devices: readonly OrgDevice[];
  /** There is a team that can see its work. */
  canTeam: boolean;
  onClose: () => void;
  onSaved: () => void;
}

interface Draft {
  name: string;
  look: string;
  deviceId: string;
  folders: string[];
  apps: string;
  files: boolean;
  browser: boolean;
  visibility: OrgAgent['visibility'];
  editors: string;
}

function draftOf(agent: OrgAgent | undefined, devices: readonly OrgDevice[]): Draft {
  const { folders = [], apps = [], files = false, browser = true } = agent?.scopes ?? {};
  return {
    name: agent?.name ?? '',
    look: agent?.look ?? '',
    deviceId: agent?.deviceId ?? devices.find(({ thisOne }) => thisOne)?.id ?? '',
    folders,
    apps: apps.join(', '),
    files,
    browser,
    visibility: agent?.visibility ?? 'me',
    editors: '',
  };
}

export function AgentEditor({ agent, devices, canTeam, onClose, onSaved }: AgentEditorProps) {
  const t = useTranslate();
  const isHosted = useIsHosted();
  const { ask, confirmation } = useConfirmation();
  const [draft, setDraft] = useState(() => draftOf(agent, devices));
  const change = (part: Partial<Draft>) => setDraft((before) => ({ ...before, ...part }));
  const { name, look, deviceId } = draft;

  async function send(path: string, body: object) {
    const answer = await dorvane.org.call(path, 'POST', body);
    if (!answer.ok) return { ok: false, message: answer.message || DID_NOT_WORK };
    onSaved();
    onClose();
    return answer;
  }
  const save = useAction(() => {
    const { folders, apps, files, browser, visibility, editors } = draft;
    return send('/api/agents', {
      ...(agent && { id: agent.id }),
      name: name.trim(),
      look,
      deviceId: deviceId || null,
      visibility,
      scopes: { folders, apps: namesIn(apps), files, browser },
      editors: namesIn(editors, /[\s,;]+/),
    });
  });
  const remove = useAction(() => send('/api/agents/delete', { id: agent?.id }));
  const error = save.error ?? remove.error;

  return (
    <Modal open title={agent ? t('Edit agent') : t('New agent')} onClose={onClose}>
      <Stack gap={4}>
        <div className={styles.preview}>
          <AgentAvatar agent={{ name: name || t(AGENT_MASCOT_NAME), look }} size={84} mood="happy" />
          <Muted>
            {t('Describe how it looks — colours and what it wears — and it is drawn here, on this computer.')}
          </Muted>
        </div>
        <TextField
          label={t('Name')}
          maxLength={MAX_NAME}
          placeholder={t('Ops, Research, Finance…')}
          value={name}
          onChange={(next) => change({ name: next })}
        />
        <TextField
          label={t('Its look')}
          placeholder={t('a calm mint helper with headphones')}
          value={look}
          onChange={(next) => change({ look: next })}
        />
        <Select
          label={t('Runs on')}
          value={deviceId}
          options={deviceOptions(devices, deviceId, t)}
          onChange={(next) => change({ deviceId: next })}
        />
        <Reach draft={draft} change={change} />
        {canTeam && (
          <Stack>
            <strong>{t('Who sees its work')}</strong>
            <SegmentedChoice
              label={t('Who sees its work')}
              value={draft.visibility}
              options={VISIBILITIES}
              onChange={(visibility) => change({ visibility })}
            />
            <TextField
              label={t('Who else may change it and give it work (emails)')}
              value={draft.editors}
              onChange={(editors) => change({ editors })}
            />
          </Stack>
        )}
        {isHosted && (
          <Muted>
            {t('Cloud workers — agents that keep working when every computer is off — are coming soon.')}
          </Muted>
        )}
        {error && <Notice tone="danger">{t(error)}</Notice>}
        <Row justify="space-between">
          <Button variant="primary" disabled={!name.trim()} busy={save.busy} onClick={() => save.run()}>
            {t('Save')}
          </Button>
          {agent && (
            <Button
              variant="danger"
              busy={remove.busy}
              onClick={() =>
                ask(t('Delete the agent “{name}”?', { name: agent.name }), t('Delete'), remove.run)
              }
            >
              {t('Delete')}
            </Button>
          )}
          {confirmation}
        </Row>
      </Stack>
    </Modal>
  );
}

/** A colleague's computer that does not take agents is shown, and cannot be chosen. */
function deviceOptions(devices: readonly OrgDevice[], chosen: string, t: Translate) {
  const options = devices.map(({ id, label, owner, mine, consent, thisOne }) => {
    const name = thisOne ? t('This computer') : owner && !mine ? `${label} (${owner})` : label;
    const refuses = !mine && !consent;
    return {
      value: id,
      label: refuses ? `${name} — ${t('has not allowed workspace agents')}` : name,
      disabled: refuses,
    };
  });
  const isListed = options.some(({ value }) => value === chosen);
  return isListed ? options : [{ value: chosen, label: t('Wherever it is asked') }, ...options];
}

function Reach({ draft, change }: { draft: Draft; change: (part: Partial<Draft>) => void }) {
  const t = useTranslate();
  const { data: folders } = useBridgeData(() => dorvane.knowledge.list());
  const { folders: chosen, apps, files, browser } = draft;
  const switchFolder = (name: string) =>
    change({ folders: chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name] });
  return (
    <Stack>
      <strong>{t('What it may use')}</strong>
      <Row gap={1}>
        {folders?.map(({ id, name }) => (
          <Chip key={id} selected={chosen.includes(name)} onClick={() => switchFolder(name)}>
            <Words text={name} />
          </Chip>
        ))}
        {!folders?.length && <Muted>{t('No folders.')}</Muted>}
      </Row>
      <TextField
        label={t('Connected apps')}
        hideLabel
        placeholder={t('Connected apps it may use: slack, google, notion…')}
        value={apps}
        onChange={(next) => change({ apps: next })}
      />
      <Checkbox checked={files} onChange={(next) => change({ files: next })}>
        {t('Other files on the computer')}
      </Checkbox>
      <Checkbox checked={browser} onChange={(next) => change({ browser: next })}>
        {t('The browser')}
      </Checkbox>
    </Stack>
  );
}
