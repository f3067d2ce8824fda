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
  for (
    let element = event.target as Element | null;
    element && !element.contains(view);
    element = element.parentElement
  ) {
    if (element.matches(CONTROLS)) return false;
    const { backgroundColor, overflowY } = getComputedStyle(element);
    const isTransparent = backgroundColor === 'transparent' || /, 0\)$/.test(backgroundColor);
    const scrolls = /auto|scroll/.test(overflowY) && element.scrollHeight > element.clientHeight;
    if (!view.contains(element) && (!isTransparent || scrolls)) return false;
  }
  return true;
}
