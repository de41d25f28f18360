// Importing a skill from a file on the computer, or from a web address. Packages and addresses are read by the main process.
import { FileUp } from 'lucide-react';
import { type ChangeEvent, useRef, useState } from 'react';
import { parseSkillMarkdown } from '../../../shared/agent/skills/markdown.ts';
import type { SkillEntry } from '../../../shared/agent/skills/skill-entry.ts';
import { USER_SKILL_LIMITS } from '../../../shared/agent/skills/user-skill.ts';
import { answerOf, SaidError } from '../../../shared/basics/failures.ts';
import { said } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import styles from './skills.module.css';

const FILE_KINDS = '.skill,.zip,.md,.markdown,.txt,text/markdown,text/plain';
const PACKAGE = /\.(?:skill|zip)$/i;

const megabytes = (bytes: number) => bytes / 1024 ** 2;

async function readFile(file: File): Promise<SkillEntry> {
  const isPackage = PACKAGE.test(file.name);
  const limit = isPackage ? USER_SKILL_LIMITS.packageBytes : USER_SKILL_LIMITS.importBytes;
  if (file.size > limit)
    throw new SaidError(
      said('That file is too big for a skill (the limit is {mb} MB).', { mb: megabytes(limit) }),
    );
  if (isPackage) {
    const bytes = new Uint8Array(await file.arrayBuffer());
    return { ...answerOf(await dorvane.skills.readPackage(bytes, file.name)), origin: file.name };
  }
  const reading = parseSkillMarkdown(await file.text(), file.name);
  if (!reading.ok) throw new SaidError(reading.error);
  const { title, when, body } = reading.skill;
  return { title, when, body, origin: file.name };
}

interface ImportFormProps {
  busy: boolean;
  /** Resolves to whether it worked. */
  onImport: (read: () => Promise<SkillEntry>) => Promise<boolean>;
}

export function ImportForm({ busy, onImport }: ImportFormProps) {
  const t = useTranslate();
  const picker = useRef<HTMLInputElement>(null);
  const [address, setAddress] = useState('');
  const wanted = address.trim();

  function takeFile({ target }: ChangeEvent<HTMLInputElement>) {
    const file = target.files?.[0];
    // The same file can then be chosen again.
    target.value = '';
    if (file) void onImport(() => readFile(file));
  }

  async function importAddress() {
    if (!wanted || busy) return;
    if (await onImport(async () => answerOf(await dorvane.skills.fetchUrl(wanted)))) setAddress('');
  }

  return (
    <Stack gap={4}>
      <input
        ref={picker}
        type="file"
        hidden
        accept={FILE_KINDS}
        aria-label={t('Choose a file…')}
        onChange={takeFile}
      />
      <Row>
        <Button icon={FileUp} disabled={busy} onClick={() => picker.current?.click()}>
          {t('Choose a file…')}
        </Button>
      </Row>
      <Row className={styles.address}>
        <TextField
          label={t('…or paste a link to a SKILL.md')}
          hideLabel
          placeholder={t('…or paste a link to a SKILL.md')}
          value={address}
          onChange={setAddress}
          onKeyDown={({ key }) => key === 'Enter' && void importAddress()}
        />
        <Button disabled={busy || !wanted} onClick={() => void importAddress()}>
          {t(busy ? 'Reading…' : 'Import')}
        </Button>
      </Row>
      <p className={styles.note}>
        {t(
          'A .skill package, SKILL.md, .md or .txt, up to {mb} MB. Imported files are only read, never run.',
          {
            mb: megabytes(USER_SKILL_LIMITS.packageBytes),
          },
        )}
      </p>
    </Stack>
  );
}
