/*
 * Turns the room's status into a short notice, and asks before the page is left while changes are
 * unsaved. The synchronizer reports two statuses at once, and whether this user has ever been in
 * Edit mode since the mount decides which one counts.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { page } from '#/platform/page';
import type { LocalLayerSimulator, RoomStatus } from '#/runtime';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { ExtensionModes } from '../contract/ExtensionModes';
import type { ExtensionManager } from '../manager/ExtensionManager';
import { useExtensionMode } from './managerHooks';

/**
 * Null means that there is nothing to tell. The `Record` type makes a new status fail to compile
 * until it has an entry.
 */
const TEXTS: Record<RoomStatus, string | null> = {
  live: null,
  reconnecting: 'Reconnecting… Your changes are kept.',
  unsaved: 'Your changes are not saved yet.',
  readOnly: 'You can no longer edit this space.',
  closed: 'This space can no longer be opened.',
};

interface Props {
  simulator: LocalLayerSimulator;
  extensionManager: ExtensionManager;
  canEdit: boolean;
}

/** Informs the user while other users' changes do not arrive, or their own are at risk. */
export function ConnectionNotice({ simulator, extensionManager, canEdit }: Props) {
  const [[status, connection], setStatuses] = useState<[RoomStatus, RoomStatus]>(['live', 'live']);
  // The result of `onStatusChange` becomes the effect's cleanup, and is undefined without a
  // synchronizer.
  useEffect(
    () => simulator.synchronizer()?.onStatusChange((...statuses) => setStatuses(statuses)),
    [simulator],
  );
  // The device of an editor who only looks around saves other people's changes.
  const isEditing = useExtensionMode(extensionManager).extensionMode === ExtensionModes.Edit;
  const [hasEdited, setHasEdited] = useState(isEditing);
  // Setting state while rendering makes React render again at once; the guard ends that after one
  // round. The flag is never reset.
  if (isEditing && !hasEdited) setHasEdited(true);
  // For the pair `unsaved` and `live`, a user who only looked around sees nothing, while one who
  // has edited sees the warning.
  const shown = hasEdited ? status : connection;
  const isUnsaved = shown === 'unsaved';
  useEffect(() => (isUnsaved ? page.confirmLeaving() : undefined), [isUnsaved]);
  // Someone without the right to edit has no changes to keep, so the second sentence is dropped.
  const text = shown === 'reconnecting' && !canEdit ? 'Reconnecting…' : TEXTS[shown];
  if (!text) return null;
  return (
    <KzView style={styles.line}>
      <KzView role="status" style={styles.notice}>
        <KzText>{text}</KzText>
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  line: { position: 'absolute', top: 156, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  notice: {
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.transparentBackground,
  },
});
