// A page made of the kit's components alone, for testing them in a browser apart from any feature.
import { Inbox, Mic, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { MASCOT_MOODS } from '../../../src/shared/mascot/moods.ts';
import { defaultSettingsFor } from '../../../src/shared/settings/defaults.ts';
import { Mascot, MascotWithLine } from '../../../src/ui/kit/brand/mascot.tsx';
import { ServiceMark } from '../../../src/ui/kit/brand/service-mark.tsx';
import { Button, IconButton } from '../../../src/ui/kit/controls/button.tsx';
import { Badge, Chip, RemovableChip } from '../../../src/ui/kit/controls/chips.tsx';
import { OptionCard, Tabs } from '../../../src/ui/kit/controls/choices.tsx';
import { CopyButton } from '../../../src/ui/kit/controls/copy-button.tsx';
import { Checkbox, SearchField, Select, TextArea, TextField } from '../../../src/ui/kit/controls/fields.tsx';
import { SettingsContext } from '../../../src/ui/kit/data/use-settings.ts';
import { IncognitoToggle } from '../../../src/ui/kit/incognito/incognito.tsx';
import { ShortcutKeys } from '../../../src/ui/kit/keys/key-caps.tsx';
import { LanguageProvider } from '../../../src/ui/kit/language/language-provider.tsx';
import { Card, IconTile, List, ListItem, StatTile } from '../../../src/ui/kit/layout/card.tsx';
import { Modal } from '../../../src/ui/kit/layout/modal.tsx';
import { Page, PageHeader, Section } from '../../../src/ui/kit/layout/page.tsx';
import { Grid, Row } from '../../../src/ui/kit/layout/stack.tsx';
import { Markdown } from '../../../src/ui/kit/markdown/markdown.tsx';
import { WORK_ROLES } from '../../../src/shared/agent/roles.ts';
import {
  SettingsCard,
  SettingsSectionTitle,
  SliderRow,
  ToggleRow,
} from '../../../src/ui/kit/settings/settings-rows.tsx';
import { ProgressBar } from '../../../src/ui/kit/status/progress.tsx';
import { EmptyState, ErrorState, Notice } from '../../../src/ui/kit/status/states.tsx';
import '../../../src/ui/kit/styles/kit.css';

const TONES = ['neutral', 'accent', 'success', 'warning', 'danger'] as const;
const SERVICES = [
  'google',
  'calendar',
  'gmail',
  'meet',
  'docs',
  'sheets',
  'drive',
  'slack',
  'notion',
  'teams',
];
const OPTIONS = ['One', 'Two', 'Three'].map((label, count) => ({ value: label, label, count }));

const ANSWER = `# An answer
Some **bold**, ==marked== and \`coded\` words, from example.com.

- <script>window.harmed = true</script>
- <img src=x onerror="window.harmed = true"> [a trap](javascript:window.harmed=true) [another](<data:text/html,x>)

> مرحبا بك

a | b
--|--
1 | 2`;

function Controls() {
  const [text, setText] = useState('');
  const [choice, setChoice] = useState('One');
  const [role, setRole] = useState('none');
  const [on, setOn] = useState(true);
  const [duration, setDuration] = useState(1500);
  return (
    <Tabs label="Numbers" value={choice} options={OPTIONS} onChange={setChoice}>
      <Row>
        <Button variant="accent" icon={Mic}>
          Listen
        </Button>
        <Button variant="danger">Delete</Button>
        <Button variant="ghost">Cancel</Button>
        <IncognitoToggle />
        <Chip selected={on} onClick={() => setOn(!on)}>
          Filter
        </Chip>
        <RemovableChip removeLabel="Remove" onRemove={() => setOn(false)}>
          Word
        </RemovableChip>
        <Checkbox checked={on} onChange={setOn}>
          Pinned
        </Checkbox>
        <ShortcutKeys combo="ctrl+space" />
      </Row>
      <Grid align="start" min={180}>
        <TextField label="Word" value={text} onChange={setText} error="Write a word." />
        <Select label="Number" value={choice} options={OPTIONS} onChange={setChoice} hint="Any will do." />
        <TextArea label="Note" value={text} onChange={setText} rows={2} />
        <SearchField label="Search" value={text} onChange={setText} />
      </Grid>
      <Grid>
        {WORK_ROLES.slice(0, 3).map(({ id, label, detail }) => (
          <OptionCard
            key={id}
            title={label}
            description={detail}
            selected={id === role}
            onSelect={() => setRole(id)}
          />
        ))}
      </Grid>
      <SettingsCard>
        <ToggleRow title="Spoken keys" enabled={on} onChange={setOn} />
        <SettingsSectionTitle title="YOUR BROWSER" />
        <SliderRow title="Sounds" value={duration} onChange={setDuration} />
      </SettingsCard>
    </Tabs>
  );
}

function Sampler() {
  const [open, setOpen] = useState(false);
  const [name, setName] = useState('');
  const add = (
    <Button variant="primary" icon={Plus} onClick={() => setOpen(true)}>
      Add
    </Button>
  );
  const actions = (
    <>
      <CopyButton text="Some text" />
      <IconButton label="Delete">
        <Trash2 />
      </IconButton>
    </>
  );
  return (
    <Page>
      <PageHeader
        title="Dictionary"
        lede="Names and words Dorvane should always spell your way."
        actions={add}
      />
      <Controls />
      <Section
        title="Content"
        actions={TONES.map((tone) => (
          <Badge key={tone} tone={tone} dot>
            {tone}
          </Badge>
        ))}
      >
        <Grid>
          <StatTile value="1,284" label="words" />
          <Card variant="dark">
            <MascotWithLine snapshot={null} surface="dark" size={64} />
          </Card>
        </Grid>
        <List>
          <ListItem
            leading={<IconTile icon={Inbox} />}
            title="A row"
            description="And its line."
            actions={actions}
          />
          <ListItem title="Another">
            <ProgressBar label="Progress" percent={60} />
          </ListItem>
        </List>
        <Notice tone="success" title="Saved">
          Everything is stored.
        </Notice>
        <Grid>
          <EmptyState icon={Inbox} title="Nothing yet" description="What you add shows here." />
          <ErrorState onRetry={() => setName('')} />
        </Grid>
        <Card>
          <Markdown text={ANSWER} />
        </Card>
        <Row>
          {MASCOT_MOODS.map((mood, index) => (
            <Mascot
              key={mood}
              mood={mood}
              size={76}
              level={index * 9}
              character={index > 7 ? 'kit' : 'tiko'}
            />
          ))}
        </Row>
        <Row>
          {SERVICES.map((id) => (
            <ServiceMark key={id} id={id} />
          ))}
        </Row>
      </Section>
      <Modal
        open={open}
        onClose={() => setOpen(false)}
        title="Add a word"
        footer={
          <Button variant="primary" disabled={!name}>
            Save
          </Button>
        }
      >
        <form>
          <TextField label="Name" value={name} onChange={setName} />
        </form>
      </Modal>
    </Page>
  );
}

const settings = defaultSettingsFor();
const access = { settings, updateSettings: () => Promise.resolve(settings), saveSettings: () => {} };

createRoot(document.body.appendChild(document.createElement('main'))).render(
  <LanguageProvider language={document.documentElement.lang}>
    <SettingsContext value={access}>
      <Sampler />
    </SettingsContext>
  </LanguageProvider>,
);
