import { Component, registerComponent } from '#/runtime';

/** Marks the entity that represents a user to the other users in the room. */
export class AvatarComponent extends Component<{ uri: string }> {
  static readonly className = 'AvatarComponent';

  static create(uri: string): AvatarComponent {
    return new AvatarComponent({ uri });
  }
}

registerComponent(AvatarComponent);
