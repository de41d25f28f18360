// What came of something that was done with an answer.
import { CircleAlert, CircleCheck, X } from 'lucide-react';
import type { AskActionResult } from '../../../../shared/ask/actions.ts';
import { Button, ExternalLink, IconButton } from '../../../kit/controls/button.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { goTo } from '../../../shell/route.ts';
import { longDateTime } from '../answer/long-date-time.ts';
import styles from './actions.module.css';

interface ActionResultLineProps {
  result: AskActionResult;
  onDismiss?: () => void;
}

export function ActionResultLine({ result, onDismiss }: ActionResultLineProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { ok, message, params, dueAt, noteId, url } = result;
  const when = ok ? longDateTime(dueAt, code) : '';
  const Icon = ok ? CircleCheck : CircleAlert;
  return (
    <div role="status" className={styles.result} data-tone={ok ? 'success' : 'danger'}>
      <Icon size={16} aria-hidden />
      <span>{when ? t('Reminder set for {when}.', { when }) : t(message, params)}</span>
      {ok && noteId && (
        <Button size="sm" variant="ghost" onClick={() => goTo('notes')}>
          {t('Go to Notes')}
        </Button>
      )}
      {url && <ExternalLink href={url}>{t('Open in Google Docs')}</ExternalLink>}
      {onDismiss && (
        <IconButton quiet label={t('Dismiss')} onClick={onDismiss}>
          <X size={14} aria-hidden />
        </IconButton>
      )}
    </div>
  );
}
