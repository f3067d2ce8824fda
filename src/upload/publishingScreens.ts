// The screens for spaces that exist on the service, as one chunk.
export { SpaceEditScreenComponent } from './edit/SpaceEditScreenComponent';
export { UpdateSpaceNameScreenComponent } from './naming/UpdateSpaceNameScreenComponent';
export { UpdateSpacePOIScreenComponent } from './naming/UpdateSpacePOIScreenComponent';
export {
  RemixTrailerProcessingScreenComponent,
  TrailerProcessingScreenComponent,
} from './publish/RemixTrailerProcessingScreenComponent';
export { SpacePublishScreenComponent } from './publish/SpacePublishScreenComponent';
export { RemixCollectionScreenComponent } from './remix/RemixCollectionScreenComponent';
