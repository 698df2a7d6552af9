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

/** Prints each row as it is measured, since all of them take half an hour; answers whether every budget holds. */
export async function bench(only?: string): Promise<boolean> {
  let isAllGood = true;
  for (const [name, measure] of Object.entries(figures)) {
    if (only && !name.includes(only)) continue;
    for (const { what, value, budget, isGood } of await measure()) {
      console.log(`${isGood ? "✓" : "✗"} ${what.padEnd(58)}  ${value.padStart(21)}  ${budget}`);
      isAllGood &&= isGood;
    }
  }
  await putAwayPhones();
  return isAllGood;
}
