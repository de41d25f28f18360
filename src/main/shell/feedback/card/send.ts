// Turns what the user put on the card into a report in the outbox.
import os from 'node:os';
import { platform } from '../../../../platform/current.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import type { CardSendResult } from '../../../../shared/feedback/card.ts';
import { feedbackCardPayload } from '../../../../shared/feedback/report.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { collectingNow } from '../../../core/account/api-call.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { flushAndDrain } from '../../../core/telemetry/outbox/drain.ts';
import { queueFeedback } from '../../../core/telemetry/outbox/feedback-queue.ts';
import { lastUsedFeature, noteFeedbackSent } from './asking.ts';
import { currentPresentation } from './card-window.ts';
import { sendScreenshot } from './screenshot.ts';

export async function sendFromCard(input: unknown): Promise<CardSendResult> {
  const { text, tag, screenshot } = asRecord(input);
  const { show, run } = currentPresentation() ?? {};
  const { app } = platform();
  const report = feedbackCardPayload(
    { text, tag, trigger: show?.trigger, runId: show?.runId },
    {
      appVersion: app.version,
      os: `${app.os} ${os.release()}`,
      uiLanguage: uiLanguageOf(getSettings()),
      feature: lastUsedFeature(),
      runOutcome: run?.outcome,
      failureCodes: run?.failureCodes,
    },
  );
  if (!report.ok) return { ok: false, code: 'empty' };

  const isCollecting = collectingNow().events;
  const wantsScreenshot = screenshot === true;
  const shotId = wantsScreenshot && isCollecting ? await sendScreenshot() : undefined;
  if (!queueFeedback({ ...report.payload, shotId })) return { ok: false, code: 'not-saved' };
  void flushAndDrain();
  noteFeedbackSent();
  if (!isCollecting) return { ok: true, code: 'queued' };
  return { ok: true, code: wantsScreenshot && !shotId ? 'sent-without-screenshot' : 'sent' };
}
