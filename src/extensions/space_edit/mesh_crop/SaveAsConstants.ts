import { assetUrl } from '#/core/config/assetUrl';

export const TEXTURE_LEVELS = { SMALL: 512, MEDIUM: 1024, LARGE: 2048 } as const;

export const SaveAsConstants = {
  MAX_CHARACTERS: 1000,
  DEFAULT_CAPTURE_ASSET_NAME_TEXT: 'Name',
  DEFAULT_VERTEX_BUDGET: 6000,
  DEFAULT_VERTEX_BUDGET_TEXT: '6.0k',
  EDITABLE_TEXT_SIZE: 14,
  BACK_ICON_SRC: assetUrl('mesh-crop/icons/back_arrow.png'),
  TYPE_OBJECT_ICON_SRC: assetUrl('mesh-crop/icons/type_object.png'),
} as const;

export const UITestIDs = {
  EditableTextName: 'save-as-editable-name',
  EditableTextVertexBudget: 'save-as-editable-vertex',
} as const;

export const getPanelWidth = (windowWidth: number): number => Math.min(windowWidth - 52, 328);
