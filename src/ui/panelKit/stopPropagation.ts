import { Platform } from 'react-native';

const TOUCHES = ['onTouchStart', 'onTouchMove', 'onTouchEnd'];

/** What a mouse, a wheel and a keyboard add in a browser. */
const POINTERS = [
  'onClick',
  'onDoubleClick',
  'onContextMenu',
  'onKeyDown',
  'onKeyPress',
  'onKeyUp',
  'onMouseDown',
  'onMouseMove',
  'onMouseUp',
  'onWheel',
];

const stop = (event: { stopPropagation(): void }) => event.stopPropagation();

/** Handlers that keep every event of a panel from the 3D view beneath it. */
export const STOP_PROPAGATION: Record<string, typeof stop> = Object.fromEntries(
  (Platform.OS === 'web' ? [...TOUCHES, ...POINTERS] : TOUCHES).map((name) => [name, stop]),
);
