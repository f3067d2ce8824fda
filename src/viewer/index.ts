/** Starts the space viewer if the page's URL names it, and returns whether it did. A phone has no such page. */
export function startViewer(): boolean {
  return false;
}
