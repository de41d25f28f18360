// The palette of step kinds and the list of a command's steps. Steps are added by a click or a drag, and reordered
// by their handle, with the pointer or the arrow keys.
import { GripVertical, X } from 'lucide-react';
import { type DragEvent, type KeyboardEvent, useRef, useState } from 'react';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { COMMON_APPS_LIST, StepEditor } from './step-editor.tsx';
import { StepIcon } from './step-icon.tsx';
import styles from './steps.module.css';
import { commonApps, moveStep, paletteSteps, stepKindLabel, type StepSurroundings } from './steps.ts';
import { useOpensApps } from './use-opens-apps.ts';

const paletteMimeType = 'application/x-dorvane-palette';
const stepMimeType = 'application/x-dorvane-step';

interface StepBuilderProps {
  steps: ActionStep[];
  surroundings: StepSurroundings;
  onChange: (steps: ActionStep[]) => void;
}

function carry({ dataTransfer }: DragEvent, type: string, data: string, effect: 'copy' | 'move') {
  dataTransfer.setData(type, data);
  dataTransfer.effectAllowed = effect;
}

function useStepDrag(steps: ActionStep[], palette: ActionStep[], onChange: (steps: ActionStep[]) => void) {
  /** The gap that a drop would go into. */
  const [dropAt, setDropAt] = useState<number | null>(null);
  /** Only this row can be dragged, so that text in the others' fields can be selected. */
  const [held, setHeld] = useState<number | null>(null);

  function endDrag() {
    setDropAt(null);
    setHeld(null);
  }

  function overList(event: DragEvent) {
    event.preventDefault();
    if (steps.length === 0) setDropAt(0);
  }

  function overRow({ clientY, currentTarget }: DragEvent, index: number) {
    const { top, height } = currentTarget.getBoundingClientRect();
    setDropAt(clientY < top + height / 2 ? index : index + 1);
  }

  function leaveList({ currentTarget, relatedTarget }: DragEvent) {
    if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setDropAt(null);
  }

  function drop(event: DragEvent) {
    event.preventDefault();
    const to = dropAt ?? steps.length;
    const added = palette.find(({ kind }) => kind === event.dataTransfer.getData(paletteMimeType));
    const from = event.dataTransfer.getData(stepMimeType);
    if (added) onChange(steps.toSpliced(to, 0, added));
    else if (from) onChange(moveStep(steps, Number(from), to));
    endDrag();
  }

  return { dropAt, held, setHeld, endDrag, overList, overRow, leaveList, drop };
}

function Palette({ palette, onAdd }: { palette: ActionStep[]; onAdd: (step: ActionStep) => void }) {
  const t = useTranslate();
  return (
    <div className={styles.palette}>
      {palette.map((step) => (
        <button
          key={step.kind}
          type="button"
          draggable
          onClick={() => onAdd(step)}
          onDragStart={(event) => carry(event, paletteMimeType, step.kind, 'copy')}
        >
          <StepIcon kind={step.kind} />
          {t(stepKindLabel(step.kind))}
        </button>
      ))}
    </div>
  );
}

export function StepBuilder({ steps, surroundings, onChange }: StepBuilderProps) {
  const t = useTranslate();
  const palette = paletteSteps(surroundings.snippets, useOpensApps());
  const handles = useRef<(HTMLElement | null)[]>([]);
  const { dropAt, held, setHeld, endDrag, overList, overRow, leaveList, drop } = useStepDrag(
    steps,
    palette,
    onChange,
  );

  function moveByKey(event: KeyboardEvent, index: number) {
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
    event.preventDefault();
    const neighbour = event.key === 'ArrowUp' ? index - 1 : index + 1;
    if (!steps[neighbour]) return;
    onChange(moveStep(steps, index, neighbour > index ? neighbour + 1 : neighbour));
    handles.current[neighbour]?.focus();
  }

  return (
    <div className={styles.builder} onDragEnd={endDrag}>
      <Palette palette={palette} onAdd={(step) => onChange([...steps, step])} />
      <ol className={styles.steps} onDragOver={overList} onDragLeave={leaveList} onDrop={drop}>
        {steps.length === 0 && (
          <li className={styles.empty} data-target={dropAt === 0 || undefined}>
            {t('Drag a step here, or click one.')}
          </li>
        )}
        {steps.map((step, index) => (
          <li
            key={index}
            className={styles.step}
            draggable={held === index}
            data-drop-before={dropAt === index || undefined}
            data-drop-after={(dropAt === steps.length && index === steps.length - 1) || undefined}
            onDragStart={(event) => held === index && carry(event, stepMimeType, String(index), 'move')}
            onDragOver={(event) => overRow(event, index)}
          >
            <IconButton
              quiet
              label={t('Drag to reorder')}
              className={styles.handle}
              ref={(handle) => void (handles.current[index] = handle)}
              onPointerDown={() => setHeld(index)}
              onPointerUp={() => setHeld(null)}
              onKeyDown={(event) => moveByKey(event, index)}
            >
              <GripVertical size={16} aria-hidden />
            </IconButton>
            <span className={styles.kind}>
              <span className={styles.position}>{index + 1}</span>
              <StepIcon kind={step.kind} />
              {t(stepKindLabel(step.kind))}
            </span>
            <IconButton quiet label={t('Remove step')} onClick={() => onChange(steps.toSpliced(index, 1))}>
              <X size={15} aria-hidden />
            </IconButton>
            <div className={styles.fields}>
              <StepEditor
                step={step}
                surroundings={surroundings}
                onChange={(changed) => onChange(steps.with(index, changed))}
              />
            </div>
          </li>
        ))}
      </ol>
      <datalist id={COMMON_APPS_LIST}>
        {commonApps.map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
    </div>
  );
}
