// The files that go with a typed task, on the Agent page and on Home. They stay while another page is shown.
import { useState } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { RemovableChip } from '../../kit/controls/chips.tsx';
import { keptState } from '../../kit/data/kept-state.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';

export const NOT_ATTACHED = phrase('That could not be added. Drop the file instead.');

/** Pasted data is not a file yet, and is saved as one. Empty when that fails. */
async function pathOf(file: File): Promise<string> {
  try {
    const path = dorvane.agent.pathForFile(file);
    if (path) return path;
    const bytes = new Uint8Array(await file.arrayBuffer());
    const saved = await dorvane.agent.savePasted(file.name, file.type, bytes);
    return saved.ok ? saved.path : '';
  } catch {
    return '';
  }
}

/** Made once for each place that takes files, outside the component. */
export function keptFiles(most: number) {
  const usePaths = keptState<readonly string[]>([]);
  return function useAttachedFiles() {
    const [paths, changePaths] = usePaths();
    const [hasFailed, setFailed] = useState(false);

    function change(next: (before: readonly string[]) => readonly string[]): void {
      setFailed(false);
      changePaths(next);
    }

    async function attach(files: FileList | null): Promise<void> {
      const found = await Promise.all([...(files ?? [])].map(pathOf));
      change((held) => [...new Set([...held, ...found.filter(Boolean)])].slice(0, most));
      setFailed(found.includes(''));
    }

    return { paths, change, attach: (files: FileList | null) => void attach(files), hasFailed };
  };
}

export type AttachedFiles = ReturnType<ReturnType<typeof keptFiles>>;

export function FileChips({ files, className }: { files: AttachedFiles; className?: string }) {
  const t = useTranslate();
  if (files.paths.length === 0) return null;
  return (
    <div role="group" aria-label={t('Files for this task')} className={className}>
      {files.paths.map((path) => (
        <RemovableChip
          key={path}
          title={path}
          removeLabel={t('Remove')}
          onRemove={() => files.change((held) => held.filter((other) => other !== path))}
        >
          {path.split(/[\\/]/).at(-1) ?? path}
        </RemovableChip>
      ))}
    </div>
  );
}
