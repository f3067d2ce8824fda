import type { AlertButton, Alerts } from './types';

const STYLE = `
dialog.plenoro-alert { width: 270px; box-sizing: border-box; padding: 0; border: 0; border-radius: 14px; overflow: hidden;
  background: #2a2a2c; color: #fff; font: 16px/1.35 Lato, system-ui, sans-serif; text-align: center;
  box-shadow: 0 12px 48px rgba(0, 0, 0, .5); }
dialog.plenoro-alert::backdrop { background: rgba(0, 0, 0, .5); }
dialog.plenoro-alert h2 { margin: 20px 18px 4px; font-size: 17px; font-weight: 600; }
dialog.plenoro-alert p { margin: 0 18px; font-size: 14px; color: #d5d5d8; white-space: pre-line;
  overflow-wrap: anywhere; user-select: text; }
dialog.plenoro-alert div { display: flex; margin-top: 20px; border-top: 1px solid #48484a; }
dialog.plenoro-alert div.column { flex-direction: column; }
dialog.plenoro-alert button { flex: 1; min-height: 46px; border: 0; background: none; color: #6ea8ff; font: inherit; cursor: pointer; }
dialog.plenoro-alert .column button + button { border-top: 1px solid #48484a; }
dialog.plenoro-alert :not(.column) > button + button { border-left: 1px solid #48484a; }
dialog.plenoro-alert button:active, dialog.plenoro-alert button:focus-visible { background: #3a3a3d; outline: none; }
dialog.plenoro-alert button.destructive { color: #ff6961; }
dialog.plenoro-alert button.cancel { font-weight: 600; }
`;

let isStyleInjected = false;

function injectStyle(): void {
  if (isStyleInjected) return;
  isStyleInjected = true;
  document.head.append(Object.assign(document.createElement('style'), { textContent: STYLE }));
}

function show(title: string, text = '', buttons: AlertButton[] = [{ text: 'OK' }]): void {
  injectStyle();
  const dialog = document.createElement('dialog');
  dialog.className = 'plenoro-alert';
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-label', title);
  dialog.append(Object.assign(document.createElement('h2'), { textContent: title }));
  if (text) dialog.append(Object.assign(document.createElement('p'), { textContent: text }));

  const close = (button?: AlertButton) => {
    dialog.close();
    dialog.remove();
    button?.onPress?.();
  };
  const row = document.createElement('div');
  if (buttons.length !== 2) row.className = 'column';
  const cancel = buttons.find((button) => button.style === 'cancel');
  // In a column, Cancel comes last, as on iOS.
  const ordered =
    cancel && buttons.length > 2 ? [...buttons.filter((button) => button !== cancel), cancel] : buttons;
  for (const button of ordered) {
    const element = document.createElement('button');
    element.textContent = button.text;
    element.className = button.style ?? 'default';
    element.autofocus = button === cancel;
    element.onclick = () => close(button);
    row.append(element);
  }
  dialog.append(row);
  dialog.oncancel = (event) => {
    event.preventDefault();
    close(cancel);
  };
  // The key must not reach the app's own back button as well.
  dialog.onkeydown = (event) => event.stopPropagation();
  document.body.append(dialog);
  dialog.showModal();
}

export const alerts: Alerts = { show };
