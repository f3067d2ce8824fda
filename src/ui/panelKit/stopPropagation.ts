import { Platform } from 'react-native';

interface Event {
  stopPropagation(): void;
  isPropagationStopped?: () => boolean;
}

const stop = (event: Event) => event.stopPropagation();

/** On web, gestures are tracked on the document, so events must still reach it. Only ancestor views are skipped. */
const stopAtViews = (event: Event) => {
  event.isPropagationStopped = () => true;
};

const TOUCHES = ['onTouchStart', 'onTouchMove', 'onTouchEnd'];
const MOUSE = ['onMouseDown', 'onMouseMove', 'onMouseUp', 'onContextMenu'];
const OTHERS = ['onClick', 'onDoubleClick', 'onKeyDown', 'onKeyPress', 'onKeyUp', 'onWheel'];

const handlers = (names: string[], handler: (event: Event) => void) =>
  Object.fromEntries(names.map((name) => [name, handler]));

/** Handlers that stop panel events from reaching the 3D view below. */
export const STOP_PROPAGATION =
  Platform.OS === 'web'
    ? { ...handlers([...TOUCHES, ...MOUSE], stopAtViews), ...handlers(OTHERS, stop) }
    : handlers(TOUCHES, stop);
