import { expect } from 'vitest';
import { test } from './app';
import { sampleSpace, Viewer } from './Viewer';

const FROM = { x: 195, y: 400 };
const TO = { x: 195, y: 700 };
const SLOW = { timeout: 60_000 };

/**
 * Presses when the flying ball is level with the lowest remaining surface. A software renderer is too slow for a
 * round trip to the test, so the page tracks the ball and dispatches the mouse events itself.
 */
function stick({ frame }: Viewer): Promise<boolean> {
  return frame.evaluate(async () => {
    const { harness, view } = window.__viewer.state.session ?? {};
    const findAll = (className: string) =>
      [...(harness?.getViewUpdateInfo().scene?._entities.values() ?? [])].filter((entity) =>
        entity.tryGetComponentByName(className),
      );
    const [ball] = findAll('BriskoBall_TagComponent');
    const [proxy] = findAll('BriskoInnerSurface_TagComponent');
    const base = proxy?.transform().state().transform.position.y ?? 0;
    const heights = findAll('BriskoKillableSurface_TagComponent')
      .filter((surface) => !surface.tryGetComponentByName('BriskoKillOnLaunch_TagComponent'))
      .map((surface) => base + surface.transform().state().transform.position.y);
    while (ball?.tryGetComponentByName('BriskoPhysicsComponent')) {
      const { y } = ball.transform().state().transform.position;
      if (y < base) return false;
      if (Math.abs(y - Math.min(...heights)) < 0.08) {
        for (const buttons of [1, 0]) {
          const init = { bubbles: true, clientX: 195, clientY: 400, button: 0, buttons };
          const phase = buttons ? 'down' : 'up';
          const target = document.elementFromPoint(195, 400) ?? view?.surface;
          target?.dispatchEvent(
            new PointerEvent(`pointer${phase}`, {
              ...init,
              pointerType: 'mouse',
              isPrimary: true,
              pointerId: 1,
            }),
          );
          target?.dispatchEvent(new MouseEvent(`mouse${phase}`, init));
        }
      }
      await new Promise(requestAnimationFrame);
    }
    return true;
  });
}

test('an employee publishes the game; a visitor wins level 1 and keeps the points', {
  timeout: 400_000,
}, async ({ phone, service }) => {
  const spaceID = sampleSpace('ball-game');
  const owner = await Viewer.openAsOwner(phone.page, service, { spaceID, username: 'plenoro' });
  await phone.page.getByRole('button', { name: 'Play', exact: true }).waitFor(SLOW);

  // A pull beside the title screen's buttons launches nothing.
  await owner.swipe([
    [
      { ...FROM, x: 30 },
      { ...TO, x: 30 },
    ],
  ]);
  expect(await owner.entities('BriskoPhysicsComponent')).toEqual([]);

  // By touch: a ball that never sticks falls off.
  await owner.press('Play');
  await owner.swipe([[FROM, TO]]);
  await phone.page.getByRole('button', { name: 'Play Again' }).waitFor(SLOW);

  await owner.press('Edit');
  // The first click after a tap must count too.
  await phone.page.getByRole('button', { name: 'Unpublish Game' }).tap();
  await owner.press('Publish Game');
  await owner.save();
  await phone.page.close();

  const { page, errors } = await phone.openAnother();
  const visitor = await Viewer.openAsVisitor(page, service, spaceID, '?channel_id=a&user_id=b');
  await page.getByText('0 points', { exact: true }).waitFor(SLOW);
  await visitor.press('Play');
  const stored = page.waitForResponse(/update-inventory/, { timeout: 300_000 });
  for (let surfacesLeft = 3; surfacesLeft > 0; ) {
    await visitor.drag(FROM, TO);
    if (await stick(visitor)) {
      surfacesLeft--;
    } else {
      await visitor.press('Play Again');
      surfacesLeft = 3;
    }
  }
  await stored;
  await visitor.reload();
  await page.getByText('120 points').waitFor(SLOW);
  expect([...phone.errors, ...errors]).toEqual([]);
});
