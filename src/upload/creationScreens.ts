// One chunk: the progress screen must be loaded before the upload that it follows has ended.
export { NameSpaceScreenComponent } from './naming/NameSpaceScreenComponent';
export { SelectPOIScreenComponent } from './naming/SelectPOIScreenComponent';
export { SpaceProcessingScreenComponent } from './progress/SpaceProcessingScreenComponent';
export { SpaceUploadProgressScreenComponent } from './progress/SpaceUploadProgressScreenComponent';
export { SpaceUploadScreenComponent } from './start/SpaceUploadScreenComponent';
