export type PermissionName = 'camera' | 'location' | 'photo' | 'contacts' | 'notification';

/** "undetermined": not asked yet. "restricted": the device does not let the user decide. */
export type PermissionStatus = 'authorized' | 'undetermined' | 'denied' | 'restricted';

export interface Permissions {
  check(name: PermissionName): Promise<PermissionStatus>;
  /** Prompts the user if that is still possible. */
  request(name: PermissionName, rationale?: { title: string; message: string }): Promise<PermissionStatus>;
}
