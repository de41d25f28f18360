// What one click deletes is gone at once. For a moment the window offers to bring it back.
import { useSyncExternalStore } from 'react';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { dorvane } from '../bridge.ts';
import { UNEXPLAINED, useAction } from '../data/use-action.ts';
import { isWriting } from '../data/use-visit.ts';
import { useTranslate, useUiLanguage } from '../language/language-provider.tsx';
import { OneLine } from '../language/one-line.tsx';
import { Button } from './button.tsx';
import styles from './deletions.module.css';

const OFFERED_MS = 6 * SECOND_MS;

interface Deletion {
  id: string;
  /** What the user calls it. */
  name: string;
  remove: () => Promise<unknown>;
  /** For a page that does not hear of it otherwise. */
  onUndone?: () => void;
}

interface Offer extends Deletion {
  /** Why it failed. */
  trouble?: string;
}

let offers: readonly Offer[] = [];
const changed = new Emitter();

function withdraw(offer: Offer): void {
  offers = offers.filter((other) => other !== offer);
  changed.emit();
}

function show(offer: Offer): void {
  offers = [...offers.filter(({ id }) => id !== offer.id), offer];
  changed.emit();
  setTimeout(() => withdraw(offer), OFFERED_MS);
}

async function carryOut(deletion: Deletion): Promise<void> {
  try {
    await deletion.remove();
    if (await dorvane.deletions.canUndo(deletion.id)) show({ ...deletion });
  } catch (error) {
    console.warn('[page] could not delete a row:', error);
    show({ ...deletion, trouble: ipcErrorText(error, UNEXPLAINED) });
  }
}

/** The handler behind `remove` holds the way back. */
export function deleteWithUndo(deletion: Deletion): void {
  void carryOut(deletion);
}

function DeletionOffer({ offer }: { offer: Offer }) {
  const t = useTranslate();
  const undo = useAction(async () => {
    await dorvane.deletions.undo(offer.id);
    offer.onUndone?.();
    withdraw(offer);
  });
  const { dir } = useUiLanguage();
  const { name, trouble } = offer;
  return (
    <div role="status" className={styles.offer} data-surface="dark" data-failed={Boolean(trouble)}>
      <OneLine dir={dir} text={`${t(trouble ? 'Could not be deleted:' : 'Deleted:')} ${name}`} />
      {trouble && <span>{t(trouble)}</span>}
      {undo.error && <span>{t(undo.error)}</span>}
      {!trouble && (
        <Button size="sm" autoFocus={!isWriting()} disabled={undo.busy} onClick={() => undo.run()}>
          {t('Undo')}
        </Button>
      )}
    </div>
  );
}

/** Once in each window whose rows can be deleted. */
export function DeletionOffers() {
  const shown = useSyncExternalStore(changed.on, () => offers);
  return shown.map((offer) => <DeletionOffer key={offer.id} offer={offer} />);
}
