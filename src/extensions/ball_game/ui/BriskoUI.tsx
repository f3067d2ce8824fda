/*
 * Draws whatever the extension's game renders inside a view that has the shared extension style.
 */
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { KzView } from '#/ui/panelKit/KzView';
import type { BriskoExtension } from '../BriskoExtension';

export function BriskoUI({ extension }: { extension: BriskoExtension }) {
  return <KzView style={ViewStyles.extension}>{extension.game.render()}</KzView>;
}
