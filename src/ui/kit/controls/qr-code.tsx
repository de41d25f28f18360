// A code to scan with a phone.
import qrcode from 'qrcode-generator';
import { useMemo } from 'react';

const MARGIN_MODULES = 1;
/** For screens that draw several dots to a pixel. */
const SHARPNESS = 2;

function drawCode(text: string, size: number): string | null {
  try {
    const code = qrcode(0, 'M');
    code.addData(text);
    code.make();
    const modules = code.getModuleCount();
    const scale = Math.ceil((size * SHARPNESS) / (modules + 2 * MARGIN_MODULES));
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = (modules + 2 * MARGIN_MODULES) * scale;
    const context = canvas.getContext('2d');
    if (!context) return null;
    context.fillStyle = 'white';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.fillStyle = 'black';
    for (let row = 0; row < modules; row++) {
      for (let column = 0; column < modules; column++) {
        if (!code.isDark(row, column)) continue;
        context.fillRect((column + MARGIN_MODULES) * scale, (row + MARGIN_MODULES) * scale, scale, scale);
      }
    }
    return canvas.toDataURL('image/png');
  } catch (error) {
    console.warn('[qr] a code could not be drawn:', error);
    return null;
  }
}

interface QrCodeProps {
  text: string;
  /** What it is, already translated. */
  label: string;
  size: number;
}

/** Nothing when the text does not fit into a code. */
export function QrCode({ text, label, size }: QrCodeProps) {
  const picture = useMemo(() => drawCode(text, size), [text, size]);
  return picture && <img src={picture} alt={label} width={size} height={size} />;
}
