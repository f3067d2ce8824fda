export { Mapbox } from './Mapbox';
export { MapboxController } from './MapboxController';
export { MapboxSnapshotImage } from './MapboxSnapshotImage';
export { MapConstants } from './MapConstants';
