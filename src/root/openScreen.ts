import { isARScreen } from '#/app/actions/isARScreen';
import type { NavigatorInstance } from '#/app/navigation/NavigatorBuilder';
import type { LinkedScreen, ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('App');

/** Opens the screen that a link or a notification names. An invalid one is ignored. */
export function openScreen(navigator: NavigatorInstance | null, screen: LinkedScreen | undefined): void {
  if (!navigator) return;
  let target: ScreenDescriptor;
  try {
    target = navigator.validateScreen(screen);
  } catch {
    log.warn(`Invalid screen provided to App navigator: ${screen ? screen.name : 'no screen matched'}`);
    return;
  }
  // The open AR screen would lose the camera and its recording.
  if (isARScreen(target.name) && isARScreen(navigator.getTop().screen.name)) return;
  navigator.pushScreen(target);
}
