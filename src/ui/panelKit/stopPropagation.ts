import { Platform } from 'react-native';

interface Event {
  stopPropagation(): void;
  isPropagationStopped?: () => boolean;
}

const stop = (event: Event) => event.stopPropagation();

/**
 * In a browser, the gestures of all views are followed from the document, which must go on hearing of them:
 * only the views on the way there are passed over.
 */
const stopAtViews = (event: Event) => {
  event.isPropagationStopped = () => true;
};

const TOUCHES = ['onTouchStart', 'onTouchMove', 'onTouchEnd'];
const MOUSE = ['onMouseDown', 'onMouseMove', 'onMouseUp', 'onContextMenu'];
const OTHERS = ['onClick', 'onDoubleClick', 'onKeyDown', 'onKeyPress', 'onKeyUp', 'onWheel'];

const handlers = (names: string[], handler: (event: Event) => void) =>
  Object.fromEntries(names.map((name) => [name, handler]));

/** Handlers that keep every event of a panel from the 3D view beneath it. */
export const STOP_PROPAGATION =
  Platform.OS === 'web'
    ? { ...handlers([...TOUCHES, ...MOUSE], stopAtViews), ...handlers(OTHERS, stop) }
    : handlers(TOUCHES, stop);
