export { ImageButtonPresets, TextButtonPresets } from './buttonPresets';
export { DualLabelSwitch } from './DualLabelSwitch';
export { ViewStyles } from './ViewStyles';
