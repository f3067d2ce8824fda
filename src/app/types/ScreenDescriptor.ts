/** Names a registered screen. Every further field is a prop of that screen. */
export interface ScreenDescriptor {
  name: string;
  [prop: string]: unknown;
}
