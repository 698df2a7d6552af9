/**
 * Changes the rows of a scrolling list. What the person looks at stays where it is, and what has the focus keeps it.
 * Not every web view does so by itself.
 */
export function keepPlace(area: HTMLElement | null, rows: string, change: () => void): void {
  const focused = document.activeElement;
  const places = area && area.scrollTop > 0 ? placesInSight(area, rows) : [];
  change();
  const moves = places.filter(([row]) => row.isConnected).map(([row, top]) => topOf(row) - top);
  // A row may go its own way, to where its new name belongs; the others tell how far the list has moved.
  const move = moves.sort((a, b) => a - b)[Math.floor(moves.length / 2)];
  if (area && move) area.scrollTop += move;
  // A row that is put elsewhere loses the focus on its way.
  const isLost = focused !== document.activeElement && focused?.isConnected;
  if (isLost && focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}

const topOf = (element: Element): number => element.getBoundingClientRect().top;

function placesInSight(area: HTMLElement, selector: string): [row: Element, top: number][] {
  const { top, bottom } = area.getBoundingClientRect();
  const rows = [...area.querySelectorAll(selector)].map((row): [Element, number] => [row, topOf(row)]);
  return rows.filter(([, place]) => place > top && place < bottom);
}
