// Nothing calls it yet: acts on an app that can only be seen. Every act takes a fresh look, finds its target by name,
// and works it the safest way or hands it back.
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { askAgent } from '../../../agent/model/ask-agent.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getUiTree, uiAction } from '../../../core/win32/controls.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { click } from '../input/actions.ts';
import { outcomeOf, rejected, type Action, type ActResult, type Adapter } from '../kernel/adapter.ts';
import { physicalToDip } from '../pointer/coordinates.ts';
import { captureScreenFrame } from '../screen/capture.ts';
import { mapDesktopToFrame, type ScreenFrame } from '../screen/frame.ts';
import { approach, blindNote, type ApproachPlan } from './approach.ts';
import {
  findRegion,
  fuse,
  readRuns,
  type FrameBox,
  type ScreenRegion,
  type ScreenWord,
  type TreeNode,
} from './regions.ts';

let lastLook: ScreenRegion[] = [];

/** @public Nothing calls it yet */
export function lastRegions(): ScreenRegion[] {
  return structuredClone(lastLook);
}

async function readScreen(frame: ScreenFrame): Promise<ScreenWord[]> {
  const reply = await askAgent({
    label: 'vision.read',
    system: serverPrompt('vision-reader', 1),
    turns: [
      { role: 'user', text: 'Read this screen.', images: [{ dataUrl: frame.dataUrl, detail: 'high' }] },
    ],
    json: true,
    think: false,
    vision: 'required',
  }).catch(() => null);
  return reply?.ok ? readRuns(reply.text, frame) : [];
}

/** A control's rectangle is in physical pixels, and the frame's bounds in logical ones. */
function boxInFrame(rect: ScreenBox | null, frame: ScreenFrame): FrameBox | null {
  if (!rect || rect.w <= 0 || rect.h <= 0) return null;
  const corner = (x: number, y: number) => mapDesktopToFrame(physicalToDip({ x, y }), frame);
  const [near, far] = [corner(rect.x, rect.y), corner(rect.x + rect.w, rect.y + rect.h)];
  return {
    left: near.x,
    top: near.y,
    width: Math.max(0, far.x - near.x),
    height: Math.max(0, far.y - near.y),
  };
}

async function treeInFrame(frame: ScreenFrame): Promise<TreeNode[]> {
  const front = await getForegroundWindow();
  const tree = front && (await getUiTree(front.hwnd));
  if (!tree || tree.error !== undefined) return [];
  return tree.elements.map(({ ref, name, role, rect, disabled }) => ({
    ref,
    name,
    role,
    box: boxInFrame(rect, frame),
    enabled: !disabled,
  }));
}

async function look(): Promise<ScreenRegion[]> {
  const frame = await captureScreenFrame();
  if (!frame) return [];
  const [nodes, words] = await Promise.all([treeInFrame(frame), readScreen(frame)]);
  return (lastLook = fuse(nodes, words));
}

async function perform(plan: ApproachPlan, { kind, text = '' }: Action): Promise<ActResult> {
  const isTyping = kind === 'enter-text';
  if (plan.approach === 'keyboard') {
    const answer = await (isTyping ? uiAction(plan.ref, 'value', text) : uiAction(plan.ref, 'invoke'));
    return outcomeOf(answer, 'the control would not respond');
  }
  if (plan.approach !== 'pointer') return rejected(plan.why || 'nothing on screen could be reached safely');
  if (isTyping) {
    return rejected(
      'there is no control behind that field, and typing into a guessed position is not worth the risk',
    );
  }
  const record = await click(plan.point.x, plan.point.y).catch(() => null);
  return outcomeOf({ ok: record?.ok === true }, 'the click did not go anywhere');
}

export function visionAdapter(): Adapter {
  let attempt = 0;
  async function planFor(target: string): Promise<ApproachPlan> {
    const regions = await look();
    const now = Date.now();
    const plan = approach(findRegion(regions, target, now), now, attempt);
    return plan.approach === 'handoff' ? { ...plan, why: `${plan.why} ${blindNote(regions, target)}` } : plan;
  }
  return {
    id: 'vision-desktop',
    async act(action) {
      if (action.kind !== 'activate' && action.kind !== 'enter-text') {
        return rejected(`looking at the screen does not do "${action.kind}"`);
      }
      const target = action.target?.trim();
      if (!target) return rejected('there is nothing named to look for');
      const plan = await planFor(target);
      attempt = plan.approach === 'reobserve' ? attempt + 1 : 0;
      return perform(plan.approach === 'reobserve' ? await planFor(target) : plan, action);
    },
    async observe() {
      const front = await getForegroundWindow();
      if (!front) return null;
      const { process, title, hwnd } = front;
      return { process, window: title, focus: String(hwnd), screenHash: `regions:${lastLook.length}` };
    },
  };
}
