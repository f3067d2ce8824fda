/**
 * Shows a short text about the controls over a host element, fades it out after a while and then
 * removes it. One timer serves both waits, first for the display time and then for the fade, and
 * starting either cancels the other. Repeated calls of `show` therefore keep the text up, until
 * `dismiss` blocks them for good.
 */
const HINTS = {
  walk: {
    touch: 'Drag to look around, use two fingers to walk',
    mouse: 'Drag to look around, press W A S D to walk',
    // Above the status label.
    top: 'min(64%, 100% - 190px)',
    durationMs: 9000,
  },
  // Shown again in every frame of a placement.
  aim: {
    touch: 'Aim with two fingers, tap to place',
    mouse: 'Aim with the right mouse button, click to place',
    // Below the editor's bar.
    top: 'max(21%, 132px)',
    durationMs: 600,
  },
};

/** Explains the controls of the simulated camera. */
export class ControlsHint {
  private readonly element = document.createElement('div');
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isDismissed = false;

  constructor(private readonly kind: keyof typeof HINTS) {
    const { touch, mouse, top } = HINTS[kind];
    this.element.textContent = navigator.maxTouchPoints > 0 ? touch : mouse;
    Object.assign(this.element.style, {
      position: 'absolute',
      left: '50%',
      top,
      transform: 'translate(-50%, -50%)',
      padding: '9px 16px',
      borderRadius: '18px',
      background: 'rgba(16, 16, 20, 0.62)',
      color: '#fff',
      font: '13px/18px DIN2014-Regular, system-ui, sans-serif',
      width: 'max-content',
      maxWidth: '72%',
      textAlign: 'center',
      pointerEvents: 'none',
      opacity: '0',
      transition: 'opacity 400ms',
    });
  }

  show(host: HTMLElement): void {
    if (this.isDismissed) return;
    if (this.element.parentElement !== host) host.append(this.element);
    // The opacity is raised a frame after insertion, since an element that starts with its final
    // value has nothing to animate.
    requestAnimationFrame(() => {
      this.element.style.opacity = '1';
    });
    // Also cancels a pending removal, so a hint that is fading out can come back.
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.hide(), HINTS[this.kind].durationMs);
  }

  /** Hides the hint for good, once the user has moved. */
  dismiss(): void {
    if (this.isDismissed) return;
    this.isDismissed = true;
    this.hide();
  }

  hide(): void {
    clearTimeout(this.timer);
    this.element.style.opacity = '0';
    // As long as the opacity transition; removing the element earlier would cut the fade short.
    this.timer = setTimeout(() => this.element.remove(), 400);
  }
}
