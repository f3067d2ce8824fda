const DURATION_MS = 9000;

/** Shows movement instructions without an AR camera, until the user moves. */
export class ControlsHint {
  private readonly element = document.createElement('div');
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isDismissed = false;

  constructor() {
    this.element.textContent =
      navigator.maxTouchPoints > 0
        ? 'Drag to look around, use two fingers to walk'
        : 'Drag to look around, press W A S D to walk';
    Object.assign(this.element.style, {
      position: 'absolute',
      left: '50%',
      top: '64%',
      transform: 'translate(-50%, -50%)',
      padding: '9px 16px',
      borderRadius: '18px',
      background: 'rgba(16, 16, 20, 0.62)',
      color: '#fff',
      font: '13px Lato, system-ui, sans-serif',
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
    host.append(this.element);
    requestAnimationFrame(() => {
      this.element.style.opacity = '1';
    });
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.hide(), DURATION_MS);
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
    this.timer = setTimeout(() => this.element.remove(), 400);
  }
}
