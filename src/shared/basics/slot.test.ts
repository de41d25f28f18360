import { expect, it } from 'vitest';
import { Guard, OrderedSlots, Slot } from './slot.ts';

it('is filled once, and a test can stand in for what fills it', () => {
  const slot = new Slot<string>('lamp');
  const empty = slot.fill('ours');
  expect(() => slot.fill('theirs')).toThrow('The slot lamp is filled already.');
  const restore = slot.override('a stand-in');
  expect(slot.current).toBe('a stand-in');
  restore();
  expect(slot.current).toBe('ours');
  empty();
  slot.fill('theirs');
  empty();
  expect(slot.current).toBe('theirs');
});

it('keeps the order of its owner, and refuses a second filler of one place', () => {
  const slots = new OrderedSlots<'first' | 'last', number>('steps', ['first', 'last']);
  slots.fill('last', 2);
  slots.fill('first', 1);
  expect(slots.filled()).toEqual([1, 2]);
  expect(() => slots.fill('first', 3)).toThrow('steps.first');
});

it('lets nothing past a guard that is missing', () => {
  const guard = new Guard<() => boolean>('door');
  expect(() => guard.current()).toThrow('door');
  guard.fill(() => true);
  expect(guard.current()).toBe(true);
});
