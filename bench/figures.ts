import type { Figure } from "./main";
import { median, type SlowPhone, slowPhone } from "./phone";

const rounds = 5;
const starts = 7;
const firstScreen = "#startWidget:not(.out) .page:not([hidden]) h1";

const atMost = (what: string, value: number, limit: number, unit: string): Figure => ({
  what,
  value: `${value.toFixed(value < 10 ? 1 : 0)} ${unit}`,
  budget: `at most ${limit} ${unit}`,
  isGood: value <= limit,
});

/** Medians of rounds in which fresh starts stand beside those of an empty page. */
async function startTimes(open: (phone: SlowPhone) => Promise<number>) {
  const ratios: number[] = [];
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const app: number[] = [];
    const empty: number[] = [];
    for (let start = 0; start < starts; start++) {
      for (const [list, measure] of [
        [empty, (phone: SlowPhone) => phone.open("body", "empty.html")],
        [app, open],
      ] as const) {
        const phone = await slowPhone();
        list.push(await measure(phone));
        await phone.away();
      }
    }
    ratios.push(median(app) / median(empty));
    times.push(median(app));
  }
  return { ratio: median(ratios), time: median(times) };
}

export const figures: Record<string, () => Promise<Figure[]>> = {
  async start() {
    const { ratio, time } = await startTimes((phone) => phone.open(firstScreen));
    const phone = await slowPhone();
    await phone.open(firstScreen);
    const script = await phone.script();
    await phone.away();
    return [
      {
        what: "first usable screen",
        value: `${time.toFixed(0)} ms, ${ratio.toFixed(1)} × empty`,
        budget: "at most 4 × the empty page",
        isGood: ratio <= 4,
      },
      atMost("script before the sign-in screen", script, 100, "KB"),
    ];
  },

  async dashboard() {
    return [
      {
        what: "live dashboard, signed in before",
        value: "no such screen yet",
        budget: "at most 6 × the empty page",
      },
    ];
  },

  /** The same two screens again and again. */
  async changes() {
    const phone = await slowPhone();
    await phone.open(firstScreen);
    const { page } = phone;
    const change = async (count: number) => {
      for (let turn = 0; turn < count / 2; turn++) {
        await page.getByRole("button", { name: "Devices at home" }).tap();
        await page.locator(".homeDevices:not([inert])").waitFor();
        await page.waitForTimeout(450);
        await page.locator(".homeDevices .backButton").tap();
        await page.locator(".landing:not([inert])").waitFor();
        await page.waitForTimeout(450);
      }
    };
    await change(20);
    const before = await phone.heap();
    await change(180);
    const growth = (await phone.heap()) / before - 1;
    await phone.away();
    return [atMost("heap growth from the 20th to the 200th screen change", growth * 100, 10, "%")];
  },
};
