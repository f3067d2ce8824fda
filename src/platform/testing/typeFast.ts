import { vi } from 'vitest';

/** Types the letter "x" again and again, without a pause in which React could render by itself. */
export function typeFast(field: HTMLInputElement, count: number): void {
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  for (let typed = 0; typed < count; typed++) {
    setValue?.call(field, `${field.value}x`);
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }
  vi.unstubAllGlobals();
}
