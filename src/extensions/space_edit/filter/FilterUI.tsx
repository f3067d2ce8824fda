import { AtmosphericsThumbnailUrls } from '#/editor/atmospherics/AtmosphericsCatalog';
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { KzView } from '#/ui/panelKit/KzView';
import { PanelShade } from '../PanelShade';
import type { FilterExtension } from './FilterExtension';
import { FilterPicker } from './FilterPicker';

export function FilterUI({ extension }: { extension: FilterExtension }) {
  return (
    <KzView style={ViewStyles.extension}>
      <PanelShade height={240} />
      <FilterPicker thumbnailUrls={AtmosphericsThumbnailUrls} extension={extension} />
    </KzView>
  );
}
