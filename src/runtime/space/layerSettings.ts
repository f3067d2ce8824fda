/** User and environment settings passed to a layer. */
export interface LayerSettings {
  /** Comma-separated names of extensions that the editor loads in addition to those enabled by flags. */
  extensions: string;
  /** The user is signed in and has a user name. */
  isAuthenticated: boolean;
  /** The user may change this space. Nothing is stored otherwise. */
  canEdit: boolean;
  /** The editor starts in Edit mode. */
  editMode: boolean;
  isOwnSpace: boolean;
  /** Height at the bottom of the screen that the layer's UI keeps clear. */
  bottomSafeAreaInset: number;
  ignoreCropSavePolling: boolean;
  isEmployee: boolean;
  /** URL of the room relay. If empty, rooms use Photon. */
  relayNetworkTransportIP: string;
  useSecureRelayNetworkTransportIP?: boolean;
}

export function createLayerSettings(overrides: Partial<LayerSettings> = {}): LayerSettings {
  return {
    extensions: '',
    isAuthenticated: false,
    canEdit: false,
    editMode: false,
    isOwnSpace: false,
    bottomSafeAreaInset: 0,
    ignoreCropSavePolling: false,
    isEmployee: false,
    relayNetworkTransportIP: '',
    ...overrides,
  };
}
