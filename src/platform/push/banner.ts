/** It leaves the buttons in the upper corners of a screen free. */
const STYLE = `
.plenoro-push { position: fixed; z-index: 2147483647; top: 76px; left: 10px; right: 10px; max-width: 420px; margin: 0 auto;
  box-sizing: border-box; padding: 12px 16px; border: 0; border-radius: 18px; text-align: left; cursor: pointer;
  background: rgba(44, 44, 46, .96); color: #fff; font: 14px/1.35 Lato, system-ui, sans-serif;
  box-shadow: 0 8px 32px rgba(0, 0, 0, .45); animation: plenoro-push .3s cubic-bezier(.2, .8, .2, 1); }
.plenoro-push b { display: block; font-size: 15px; }
@keyframes plenoro-push { from { transform: translateY(calc(-76px - 100%)); } }
`;
const DURATION_MS = 7000;

let current: HTMLElement | undefined;

/** Shows an in-app notification banner. */
export function showBanner(title: string, body: string, onTap: () => void): void {
  current?.remove();
  const banner = document.createElement('button');
  banner.className = 'plenoro-push';
  banner.append(
    Object.assign(document.createElement('style'), { textContent: STYLE }),
    Object.assign(document.createElement('b'), { textContent: title }),
    body,
  );
  banner.onclick = () => {
    banner.remove();
    onTap();
  };
  document.body.append(banner);
  current = banner;
  setTimeout(() => banner.remove(), DURATION_MS);
}
