// A button of a floating bar. The keyboard stays in the user's program, so it does not take the focus.
import type { ComponentProps } from 'react';

export function BarButton({ label, title = label, ...rest }: { label: string } & ComponentProps<'button'>) {
  return <button type="button" tabIndex={-1} aria-label={label} title={title} {...rest} />;
}
