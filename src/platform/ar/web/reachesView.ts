const CONTROLS =
  'a, button, input, textarea, select, video, [role="button"], [role="slider"], [tabindex="0"]';

/**
 * Whether a pointer event passes through the elements above the view. Controls, scrollable elements and elements with
 * a background block it.
 */
export function reachesView(event: MouseEvent, view: HTMLElement): boolean {
  const { left, top, right, bottom } = view.getBoundingClientRect();
  if (event.clientX < left || event.clientX > right || event.clientY < top || event.clientY > bottom)
    return false;
  for (let at = event.target as Element | null; at && !at.contains(view); at = at.parentElement) {
    if (at.matches(CONTROLS)) return false;
    const { backgroundColor, overflowY } = getComputedStyle(at);
    const seeThrough = backgroundColor === 'transparent' || /, 0\)$/.test(backgroundColor);
    const scrolls = /auto|scroll/.test(overflowY) && at.scrollHeight > at.clientHeight;
    if (!view.contains(at) && (!seeThrough || scrolls)) return false;
  }
  return true;
}
