interface Place {
  row: HTMLElement;
  top: number;
  height: number;
  /** How far the row is out of sight; 0 for one that can be seen */
  distance: number;
}

/** Where the rows of a scrolling list are */
export function distances(area: HTMLElement, selector: string): Place[] {
  const { top, bottom } = area.getBoundingClientRect();
  return [...area.querySelectorAll<HTMLElement>(selector)].map((row) => {
    const place = row.getBoundingClientRect();
    const distance = Math.max(top - place.bottom, place.top - bottom, 0);
    return { row, top: place.top, height: place.height, distance };
  });
}

/**
 * Changes the rows of a scrolling list. What the person looks at stays where it is, and what has the focus keeps it.
 * Not every web view does so by itself.
 */
export function keepPlace(area: HTMLElement | null, rows: string, change: () => void): void {
  const focused = document.activeElement;
  const isScrolled = area !== null && area.scrollTop > 0;
  const places = isScrolled ? distances(area, rows).filter(({ distance }) => distance === 0) : [];
  change();
  const moves = places
    .filter(({ row }) => row.isConnected)
    .map(({ row, top }) => row.getBoundingClientRect().top - top);
  // A row may go its own way, to where its new name belongs; the others tell how far the list has moved.
  const move = moves.sort((a, b) => a - b)[Math.floor(moves.length / 2)];
  if (area && move) area.scrollTop += move;
  // A row that is put elsewhere loses the focus on its way.
  const isLost = focused !== document.activeElement && focused?.isConnected;
  if (isLost && focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}
