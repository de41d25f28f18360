import { expect, test } from 'vitest';
import { aroundNumbers } from './number-order.ts';

test.each([
  ['اتصل على +20 100 123 4567 الآن', ['اتصل على ', '+20 100 123 4567', ' الآن']],
  ['اتصل على ٠١٠٠ ٥٥٥ ٠١٤٢', ['اتصل على ', '٠١٠٠ ٥٥٥ ٠١٤٢', '']],
  ['النمو -3% ثم +12.5%.', ['النمو ', '-3%', ' ثم ', '+12.5%', '.']],
  ['بين 2020-2024، بسعر 1,500', ['بين 2020-2024، بسعر 1,500']],
])('finds the numbers of "%s"', (text, pieces) => expect(aroundNumbers(text)).toEqual(pieces));
