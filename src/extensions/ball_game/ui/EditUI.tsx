/*
 * Shows the editor's controls for sizing, resetting and publishing the game. A held size button
 * scales one of the edit API's proxy entities a little in each frame, and the button below the
 * panel toggles the published state of the scene. The scene itself holds that state: a provider
 * reads it once per frame and hands it to the button through a context, so a press changes the
 * scene first and the label follows. Handlers report their changes through onEdit.
 */
import { createContext, Fragment, type PropsWithChildren, useContext, useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { type Entity, Vector3 } from '#/runtime';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import { Spacer } from '#/ui/panelKit/Spacer';
import { type EditAPI, resetGamePlacement } from '../edit/editAPI';
import { isGamePublished, publishGame, unpublishGame } from '../edit/publishing';
import { DoWhilePressedButton } from './DoWhilePressedButton';
import { SceneCtx, useUIUpdate } from './gameContexts';
import { useScreenLayout } from './layout';

const PANEL_LEFT = 240;
const PANEL_WIDTH = 200;
const MIN_RIGHT_MARGIN = 8;
/** In a lower window the panels shrink, beside the controls at the top of the view. */
const MIN_WINDOW_HEIGHT = 460;

/**
 * The factor goes to the y axis alone, or to x and z together, so vertically(1.02) is (1, 1.02, 1)
 * and horizontally(1.02) is (1.02, 1, 1.02). The 1 leaves an axis as it is.
 */
const vertically = (factor: number) => new Vector3(1, factor, 1);
const horizontally = (factor: number) => new Vector3(factor, 1, factor);

/**
 * The proxy is the name of the EditAPI method that returns the entity to scale, and "as const"
 * keeps it a literal type so that it can index the API. Height and inner width act on the same
 * entity along different axes. The name serves as React key and in the accessibility label, so it
 * must be unique.
 */
const DIMENSIONS = [
  { heading: '--- Surface Height ---', name: 'height', proxy: 'getInnerSurfaceProxy', scale: vertically },
  {
    heading: '---Inner Surface Horizontalness ---',
    name: 'inner width',
    proxy: 'getInnerSurfaceProxy',
    scale: horizontally,
  },
  {
    heading: '---Outer Surface Horizontalness ---',
    name: 'outer width',
    proxy: 'getOuterSurfaceProxy',
    scale: horizontally,
  },
] as const;

/** The scale factors per frame. */
const CHANGES = [
  ['Bigger', 1.02],
  ['Smaller', 0.98],
] as const;

export interface EditUIProps {
  editAPI: EditAPI;
  /** Called when a control changes the scene, with the entity if the control changes an existing one. */
  onEdit(entity?: Entity): void;
}

/**
 * Without a provider the game counts as unpublished.
 */
const PublishedCtx = createContext({ isPublished: false });

/** The panels with which the game is sized and published. */
export function EditUI({ editAPI, onEdit }: EditUIProps) {
  const { xScreen, yScreen } = useScreenLayout();
  // A window 345 high gives 345 / 460 = 0.75, while one of 460 or more keeps the full size.
  const scale = Math.min(1, yScreen(1) / MIN_WINDOW_HEIGHT);
  // The largest left margin that still leaves the right margin free: 400 - 200 - 8 = 192 in a
  // window 400 wide.
  const maxLeft = xScreen(1) - PANEL_WIDTH - MIN_RIGHT_MARGIN;
  // Shrunken panels go to the right edge. Since they scale about their bottom right corner, that
  // edge stays in place. At full size the margin is 240, or less in a window narrower than 448.
  const marginLeft = scale < 1 ? maxLeft : Math.min(PANEL_LEFT, maxLeft);
  return (
    <PublishedCtxProvider>
      <KzView stopEventPropagation style={[styles.panels, { marginLeft, transform: [{ scale }] }]}>
        <PlacementControlPanelUI editAPI={editAPI} onEdit={onEdit} />
        <Spacer />
        <PublishControlPanelUI onEdit={onEdit} />
      </KzView>
    </PublishedCtxProvider>
  );
}

function PublishedCtxProvider({ children }: PropsWithChildren) {
  const { scene } = useContext(SceneCtx);
  // The function form reads the scene only for the first render; later changes are found by the
  // check in each frame.
  const [isPublished, setPublished] = useState(() => isGamePublished(scene));
  useUIUpdate(() => {
    // State is set only on a difference, so frames without a change cause no re-render. Polling
    // also catches a change that was not made with the button.
    if (isGamePublished(scene) !== isPublished) setPublished(!isPublished);
  });
  return <PublishedCtx value={useMemo(() => ({ isPublished }), [isPublished])}>{children}</PublishedCtx>;
}

function PlacementControlPanelUI({ editAPI, onEdit }: EditUIProps) {
  return (
    <KzView pointerEvents="auto" style={styles.panel}>
      {DIMENSIONS.map(({ heading, name, proxy, scale }) => (
        <Fragment key={name}>
          <KzText bold style={styles.heading}>
            {heading}
          </KzText>
          <KzView style={styles.row}>
            {CHANGES.map(([label, factor]) => (
              <Control key={label} label={label}>
                <DoWhilePressedButton
                  aria-label={`${label} ${name}`}
                  style={styles.square}
                  onWhilePressed={() => {
                    // Looked up again in each frame, so that no entity is kept between frames.
                    const entity = editAPI[proxy]();
                    // Runs before the scale changes and gets the entity, whereas reset and publish
                    // call onEdit afterwards and without one.
                    onEdit(entity);
                    // The factors compound while the button is held: ten frames of Bigger give
                    // 1.02 to the tenth power, about 1.22. One frame of each button gives 1.02 *
                    // 0.98 = 0.9996, so they do not cancel out exactly.
                    entity.transform().getMutableState().transform.scale.multiply(scale(factor));
                  }}
                />
              </Control>
            ))}
          </KzView>
          <Spacer size={12} />
        </Fragment>
      ))}
      <Control label="RESET">
        <KzTouchableOpacity
          aria-label="RESET"
          style={styles.square}
          onPress={() => {
            resetGamePlacement(editAPI);
            onEdit();
          }}
        />
      </Control>
    </KzView>
  );
}

function Control({ label, children }: PropsWithChildren<{ label: string }>) {
  return (
    <KzView style={styles.control}>
      <KzText style={styles.label}>{label}</KzText>
      {children}
    </KzView>
  );
}

function PublishControlPanelUI({ onEdit }: Pick<EditUIProps, 'onEdit'>) {
  const { scene } = useContext(SceneCtx);
  const { isPublished } = useContext(PublishedCtx);
  return (
    <KzTouchableOpacity
      style={[styles.publish, isPublished && styles.unpublish]}
      onPress={() => {
        // Uses the state that the label was rendered from, so the press does what the label says.
        (isPublished ? unpublishGame : publishGame)(scene);
        onEdit();
      }}
    >
      <KzText bold>{isPublished ? 'Unpublish Game' : 'Publish Game'}</KzText>
    </KzTouchableOpacity>
  );
}

const styles = StyleSheet.create({
  panels: { width: PANEL_WIDTH, transformOrigin: 'bottom right' },
  panel: {
    paddingVertical: 12,
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.darkOverlay,
  },
  heading: { fontSize: 11, textAlign: 'center', marginBottom: 6, userSelect: 'none' },
  row: { flexDirection: 'row', justifyContent: 'space-evenly' },
  control: { alignItems: 'center', gap: 4, minWidth: 48 },
  label: { fontSize: 12, userSelect: 'none' },
  square: { width: 20, height: 20, borderRadius: 4, backgroundColor: Colors.red },
  publish: {
    width: PANEL_WIDTH,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.green,
  },
  unpublish: { backgroundColor: '#2f6fe0' },
});
