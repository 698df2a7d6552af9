import { figures } from "./figures";
import { putAwayPhones } from "./phone";

/** One row of the table. */
export interface Figure {
  what: string;
  /** Text for people, such as "312 ms, 3.1 × empty" */
  value: string;
  budget: string;
  isGood: boolean;
}

/** Measures and prints; answers whether every budget holds. */
export async function bench(only?: string): Promise<boolean> {
  const rows: Figure[] = [];
  for (const [name, measure] of Object.entries(figures)) {
    if (only && !name.includes(only)) continue;
    rows.push(...(await measure()));
  }
  await putAwayPhones();

  const width = (key: "what" | "value" | "budget") => Math.max(...rows.map((row) => row[key].length));
  const widths = { what: width("what"), value: width("value"), budget: width("budget") };
  console.log("");
  for (const { what, value, budget, isGood } of rows) {
    const sign = isGood ? "✓" : "✗";
    console.log(`${sign} ${what.padEnd(widths.what)}  ${value.padStart(widths.value)}  ${budget}`);
  }
  return rows.every(({ isGood }) => isGood);
}
