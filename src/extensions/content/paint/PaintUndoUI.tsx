import { useCallback, useSyncExternalStore } from 'react';
import { TextButtonPresets } from '#/editor/presets/ExtensionUIKitIndex';
import { TextButton } from '#/ui/panelKit/TextButton';
import type { PaintUndo } from './PaintUndo';

/** The "Undo" button, shown while this device has strokes to undo. */
export function PaintUndoUI({ paintUndo }: { paintUndo: PaintUndo }) {
  const subscribe = useCallback(
    (listener: () => void) => {
      paintUndo.onUndo(listener);
      paintUndo.onRecord(listener);
      return () => {
        paintUndo.removeUndoListener(listener);
        paintUndo.removeRecordListener(listener);
      };
    },
    [paintUndo],
  );
  const undosLeft = useSyncExternalStore(subscribe, () => paintUndo.undosLeft());
  if (undosLeft === 0) return null;
  return (
    <TextButton
      testID="paint-undo-button"
      preset={TextButtonPresets.primary}
      onPress={() => paintUndo.undo()}
    >
      Undo
    </TextButton>
  );
}
