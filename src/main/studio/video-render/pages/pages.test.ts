import { beforeEach, expect, it, vi } from 'vitest';
import { FakePort } from '../../../../../test/support/fake-host/fake-studio.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { RawPainter } from '../../../../../test/support/video/raw-painter.ts';
import type { FromEncoder } from '../../../../shared/video-render/port-messages.ts';
import { openRenderWindow } from './paint-page.ts';
import { PortInbox } from './port-inbox.ts';

const host = useFakeHost();
let port: FakePort;
let heard: FromEncoder[];
let inbox: PortInbox;

beforeEach(() => {
  port = new FakePort();
  heard = [];
  inbox = new PortInbox(port, (message) => heard.push(message));
});

const ack = (f: number) => ({ t: 'ack', f, queue: 0 });

it('gives each message to whoever waits for its kind, else to the listener', async () => {
  const waits = [inbox.next('ack'), inbox.next('ack')];
  for (const message of [null, 3, [ack(9)], { t: 'unknown' }, ack(0), ack(1), ack(2)])
    port.fromPage.emit(message);
  expect(await Promise.all(waits)).toEqual([ack(0), ack(1)]);
  expect([heard, inbox.dropped]).toEqual([[ack(2)], 4]);
});

it('ends every wait with the first failure', async () => {
  const waiting = inbox.next('finished');
  const late = inbox.next('started', 5);
  await expect(late).rejects.toThrow('the encoder did not answer (started)');
  port.fromPage.emit({ t: 'error' });
  port.fromPage.emit({ t: 'error', message: 'another' });
  await expect(waiting).rejects.toThrow('the encoder failed');
  await expect(inbox.next('verified')).rejects.toThrow('the encoder failed');
  await expect(inbox.orFailure(new Promise(() => {}))).rejects.toThrow('the encoder failed');
});

it('gives up on a page that says nothing, not on one that is slow', async () => {
  vi.useFakeTimers();
  const outcome = inbox.next('verified', 1000).catch((error: Error) => error.message);
  for (const frames of [100, 200, 300]) {
    await vi.advanceTimersByTimeAsync(900);
    port.fromPage.emit({ t: 'checking', frames });
  }
  expect(await Promise.race([outcome, Promise.resolve('still waiting')])).toBe('still waiting');
  await vi.advanceTimersByTimeAsync(1001);
  expect(await outcome).toBe('the encoder did not answer (verified)');
  vi.useRealTimers();
});

it('fails when the page goes, and refuses once it is closed', async () => {
  const waiting = inbox.next('started');
  port.lost.emit();
  await expect(waiting).rejects.toThrow('the encoding page was lost');
  const other = new PortInbox(new FakePort(), () => {});
  const left = other.next('started');
  other.close();
  await expect(left).rejects.toThrow('the encoder is closed');
  await expect(other.next('started')).rejects.toThrow('the encoder is closed');
});

function openPage(Painter: typeof RawPainter) {
  vi.spyOn(host().studio, 'openPainter').mockImplementation((options) => new Painter(options));
  return openRenderWindow(108, 108);
}

it('takes only the paint that carries the frame that was asked for', async () => {
  const page = await openPage(RawPainter);
  for (const frame of [300, 65_836]) {
    const { bytes, isPng, width, height } = await page.capture(frame);
    expect([isPng, width, height]).toEqual([false, 108, 112]);
    const marker = (109 * 108 + 2) * 4;
    expect(Array.from(bytes.subarray(marker, marker + 3))).toEqual([90, 1, 44]);
  }
});

it('gives up on a frame that is never painted, and at once on a page that is lost', async () => {
  class IdlePainter extends RawPainter {
    override evaluate = () => new Promise<never>(() => {});
  }
  const page = await openPage(IdlePainter);
  vi.useFakeTimers();
  const capture = expect(page.capture(3)).rejects.toThrow('frame 3 never painted');
  await vi.advanceTimersByTimeAsync(601_000);
  await capture;
  vi.useRealTimers();
  const next = page.capture(4);
  page.win.close();
  await expect(next).rejects.toThrow('the drawing page was lost');
});
