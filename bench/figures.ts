import { crowdedHome } from "../simulator/home";
import { playScenes } from "../simulator/scenes";
import { World } from "../simulator/world";
import { arrangeWorld } from "../testing/arrange";
import type { Figure } from "./main";
import { openEveryRow } from "./menu";
import { type Memory, median, type PhoneOptions, type SlowPhone, slowPhone } from "./phone";

/** The app as it ships, without the developers' screens */
const released = { dist: "dist" };
const rounds = 5;
const starts = 7;
const firstScreen = "#startWidget:not(.out) .page:not([hidden]) h1";
/** The last known state of the home with its tiles, ready to be tapped */
const dashboard = "#startWidget:not(.out) .homescreen .tiles";
/** The same with the router's own answers */
const liveDashboard = ".homescreen.live";

const atMost = (what: string, value: number, limit: number, unit: string): Figure => ({
  what,
  value: `${value.toFixed(value < 10 ? 1 : 0)} ${unit}`,
  budget: `at most ${limit} ${unit}`,
  isGood: value <= limit,
});

const timesEmpty = (
  what: string,
  { time, ratio }: { time: number; ratio: number },
  limit: number,
): Figure => ({
  what,
  value: `${time.toFixed(0)} ms, ${ratio.toFixed(1)} × empty`,
  budget: `at most ${limit} × the empty page`,
  isGood: ratio <= limit,
});

/**
 * Medians of rounds in which fresh starts stand beside those of an empty page. The app's times contain the simulated
 * phone, of which the empty page has nothing: its script of 5 KB, and each call's way over a web socket.
 */
async function startTimes(open: (phone: SlowPhone) => Promise<number>, found: PhoneOptions = {}) {
  const ratios: number[] = [];
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const app: number[] = [];
    const empty: number[] = [];
    for (let start = 0; start < starts; start++) {
      for (const [list, options, measure] of [
        [empty, {}, (phone: SlowPhone) => phone.open("body", "empty.html")],
        [app, released, open],
      ] as const) {
        const phone = await slowPhone({ ...found, ...options });
        list.push(await measure(phone));
        await phone.away();
      }
    }
    ratios.push(median(app) / median(empty));
    times.push(median(app));
  }
  return { ratio: median(ratios), time: median(times) };
}

/** Of a way with several steps: the median of each step's longest task, for the slowest step. */
async function slowestStep(walk: () => Promise<number[]>): Promise<number> {
  const walks: number[][] = [];
  for (let round = 0; round < rounds; round++) walks.push(await walk());
  const [first = []] = walks;
  return Math.max(...first.map((_, step) => median(walks.map((tasks) => tasks[step] ?? 0))));
}

const credentials = { loginType: "local", adminPassword: "Harbour-2026!", serialNumber: "47A1C0003001" };
const credentialsAlone: Memory = {
  storage: [],
  secrets: new Map([["usercredentials", JSON.stringify(credentials)]]),
};

/** The owner's phone after an earlier run with the account, in a home that shows every tile */
async function fullDashboard(): Promise<PhoneOptions & { world: World }> {
  const world = arrangeWorld({ signedIn: "cloud", scene: ["everyService", "motion", "usbDrives"] });
  const phone = await slowPhone({ world });
  await phone.open(dashboard);
  await phone.page.locator(liveDashboard).waitFor();
  // Answers are stored a second after they came.
  await phone.page.waitForTimeout(3000);
  const { storage } = await phone.memory();
  await phone.away();
  // The secrets stay with the world's phone: each start uses up the last one's token.
  return { world, remembers: { storage, secrets: new Map() } };
}

export const figures: Record<string, () => Promise<Figure[]>> = {
  async start() {
    const first = await startTimes((phone) => phone.open(firstScreen));
    const phone = await slowPhone(released);
    await phone.open(firstScreen);
    const script = phone.script();
    await phone.away();
    return [
      timesEmpty("first usable screen", first, 4),
      atMost("script before the sign-in screen", script, 60, "KB"),
    ];
  },

  /** English and German starts take turns, so that both meet the same machine. */
  async language() {
    const times = { "en-US": [] as number[], "de-DE": [] as number[] };
    for (let start = 0; start < rounds * starts; start++) {
      for (const [locale, list] of Object.entries(times)) {
        const phone = await slowPhone({ ...released, locale });
        list.push(await phone.open(`html[lang="${locale}"] ${firstScreen}`));
        await phone.away();
      }
    }
    const more = median(times["de-DE"]) / median(times["en-US"]) - 1;
    return [atMost("a start in German takes longer than in English by", more * 100, 10, "%")];
  },

  async dashboard() {
    const found = await fullDashboard();
    const blocked: number[] = [];
    const lastKnown = await startTimes(async (phone) => {
      const usable = await phone.open(dashboard);
      blocked.push(await phone.blocked());
      return usable;
    }, found);
    const openLive = (phone: SlowPhone) => phone.open(liveDashboard);
    const live = await startTimes(openLive, found);
    const { timing } = found.world.router;
    timing.answer = 100;
    const late = await startTimes(openLive, found);
    timing.answer = 0;

    const phone = await slowPhone({ ...found, ...released });
    await phone.open(dashboard);
    const script = phone.script();
    await phone.page.locator(liveDashboard).waitFor();
    const heap = await phone.heap();
    await phone.away();
    return [
      timesEmpty("dashboard with its last known state", lastKnown, 5.5),
      timesEmpty("dashboard with the router's answers", live, 8),
      atMost("… each 100 ms late", late.time, 1300, "ms"),
      atMost("script before the dashboard", script, 110, "KB"),
      atMost("page blocked until the dashboard", median(blocked), 150, "ms"),
      atMost("heap at the dashboard", heap, 6, "MB"),
    ];
  },

  /** With the owner's account and a router that offers everything, so that the menu has all its rows */
  async menu() {
    const phone = await slowPhone({ world: arrangeWorld({ signedIn: "cloud", scene: "everyService" }) });
    await phone.open(liveDashboard);
    // Everything that loads ahead of its use is there.
    await phone.page.waitForTimeout(8000);
    const tasks = await openEveryRow(phone);
    const heap = await phone.heap();
    await phone.away();
    const longest = Math.max(...tasks.values());
    const slow = [...tasks].filter(([, task]) => task > 100);
    return [
      atMost(`longest task while one of the menu's ${tasks.size} rows first opens`, longest, 100, "ms"),
      ...slow.map(([path, task]) => atMost(`… ${path}`, task, 100, "ms")),
      atMost("heap after every row of the menu", heap, 16, "MB"),
    ];
  },

  /** The way to a list of 300, from its top to its end, and back to it from another screen */
  async devices() {
    const longest = { opening: [] as number[], scrolling: [] as number[], returning: [] as number[] };
    for (let round = 0; round < rounds; round++) {
      const phone = await slowPhone({ remembers: credentialsAlone, world: new World(crowdedHome(300)) });
      await phone.open(dashboard);
      const { page, cdp } = phone;
      await page.locator(liveDashboard).waitFor();
      // Everything that loads ahead of its use is there.
      await page.waitForTimeout(8000);
      longest.opening.push(await phone.tap(phone.button("Devices")));

      for (const yDistance of [-25_000, 12_000]) {
        const gesture = { x: 195, y: 420, yDistance, speed: 4000, gestureSourceType: "touch" } as const;
        await cdp.send("Input.synthesizeScrollGesture", gesture);
      }
      longest.scrolling.push(await phone.longestTask());

      const rows = phone.button(/ \d+/);
      const seen = await rows.evaluateAll((all) =>
        all.findIndex((row) => row.getBoundingClientRect().top > 200),
      );
      await phone.tap(rows.nth(seen));
      longest.returning.push(await phone.tap(phone.button("Back")));
      await phone.away();
    }
    return [
      atMost("longest task while a list of 300 devices opens", median(longest.opening), 50, "ms"),
      atMost("… while it scrolls from end to end", median(longest.scrolling), 50, "ms"),
      atMost("… when one comes back to it", median(longest.returning), 50, "ms"),
    ];
  },

  /** The way to the content filter, to a preset, and into every group until all 70 categories show */
  async filter() {
    const task = await slowestStep(async () => {
      const world = new World();
      playScenes(world, ["contentFilter", "bedtime"]);
      const phone = await slowPhone({ remembers: credentialsAlone, world });
      await phone.open(liveDashboard);
      const { page } = phone;
      // Everything that loads ahead of its use is there.
      await page.waitForTimeout(8000);
      for (const name of ["Leo's tablet", "Block by Category"]) await phone.tap(phone.button(name));
      const tasks = [await phone.tap(phone.button("Got it")), await phone.tap(phone.button("Next"))];
      for (const group of await phone.button(/All Allowed|Some Allowed|All Blocked/).all()) {
        await group.evaluate((row) => row.scrollIntoView({ block: "center" }));
        tasks.push(await phone.tap(group, 500));
      }
      tasks.push(await phone.tap(phone.button("Next")));
      await phone.away();
      return tasks;
    });
    return [atMost("longest task while the content filter's 70 rows open", task, 50, "ms")];
  },

  /** From the dashboard's tile to the list of 50 devices with a schedule each */
  async controlledDevices() {
    const opening: number[] = [];
    for (let round = 0; round < rounds; round++) {
      const world = new World();
      playScenes(world, "fiftyControlled");
      const phone = await slowPhone({ remembers: credentialsAlone, world });
      await phone.open(liveDashboard);
      await phone.page.waitForTimeout(8000);
      opening.push(await phone.tap(phone.button("Parental Controls")));
      await phone.away();
    }
    return [atMost("longest task while 50 controlled devices open", median(opening), 50, "ms")];
  },

  async portRules() {
    const longest = { opening: [] as number[], scrolling: [] as number[] };
    for (let round = 0; round < rounds; round++) {
      const world = arrangeWorld({ scene: "fiftyPortRules" });
      const phone = await slowPhone({ remembers: credentialsAlone, world });
      await phone.open(liveDashboard);
      const { page, cdp } = phone;
      await page.evaluate(() => void window.sandbox?.globalEvent.emit("navigate", "vantrel_port_settings"));
      await page.waitForTimeout(8000);
      longest.opening.push(await phone.tap(phone.button("Single Port Forwarding")));
      const gesture = { x: 195, y: 420, yDistance: -3000, speed: 4000, gestureSourceType: "touch" } as const;
      await cdp.send("Input.synthesizeScrollGesture", gesture);
      longest.scrolling.push(await phone.longestTask());
      await phone.away();
    }
    return [
      atMost("longest task while a list of 50 port rules opens", median(longest.opening), 50, "ms"),
      atMost("… while it scrolls from end to end", median(longest.scrolling), 50, "ms"),
    ];
  },

  /** A whole week of motion history, after the day and the current week */
  async motionHistory() {
    const task = await slowestStep(async () => {
      const phone = await slowPhone({ world: arrangeWorld({ signedIn: "cloud", scene: "motionBusy" }) });
      await phone.open(liveDashboard);
      const { page } = phone;
      await page.evaluate(
        () => void window.sandbox?.globalEvent.emit("navigate", "vantrel_monitoring/historical"),
      );
      await page.locator(".chartHistory").waitFor();
      const tasks = [];
      for (const name of ["Week", "Previous"])
        tasks.push(await phone.tap(page.getByRole("button", { name, exact: true })));
      await phone.away();
      return tasks;
    });
    return [atMost("longest task while a week of 2,000 motion events opens", task, 100, "ms")];
  },

  /** In a form of 40 fields that all have rules: good and bad values, from field to field */
  async typing() {
    const phone = await slowPhone();
    await phone.open(firstScreen);
    const { page } = phone;
    await page.evaluate(() => void window.sandbox?.globalEvent.emit("navigate", "vantrel_parts/longForm"));
    await page.waitForTimeout(4000);
    const { x, y, height } = (await page.locator(".longForm .field").first().boundingBox()) as DOMRect;
    const typing: number[] = [];
    for (const [index, typed] of ["2345", "2x", "77", "none", "8"].entries()) {
      await page.touchscreen.tap(x + 40, y + (index + 0.6) * height);
      // The simulated phone brings its keyboard, which takes longer than anything in the form.
      await page.waitForTimeout(1000);
      await phone.longestTask();
      await page.keyboard.type(typed, { delay: 120 });
      // A second after the last letter the field is checked.
      await page.waitForTimeout(1500);
      typing.push(await phone.longestTask());
    }
    await phone.away();
    return [atMost("longest task while one types in a form of 40 fields", Math.max(...typing), 50, "ms")];
  },

  /** An hour on the dashboard of a crowded home, in which a device comes or goes before every look at the list */
  async polling() {
    const world = new World(crowdedHome(300));
    const { router } = world;
    router.settings.singlePorts.rules = Array.from({ length: 50 }, (_, index) => ({
      isEnabled: true,
      description: `Game ${index}`,
      protocol: "Both",
      internalServerIPAddress: `192.168.0.${index + 10}`,
      externalPort: 27_000 + index,
      internalPort: 27_000 + index,
    }));
    const phone = await slowPhone({ remembers: credentialsAlone, world });
    const { page } = phone;
    await page.clock.install();
    await phone.open(dashboard);
    await page.locator(liveDashboard).waitFor();
    await page.waitForTimeout(8000);

    const tasks: number[] = [];
    const poll = async (count: number) => {
      for (let look = 0; look < count; look++) {
        router.devices.setPresent("smart-speaker 22", look % 2 === 1);
        world.clock.advance(120_000);
        await phone.longestTask();
        await page.clock.fastForward(120_000);
        await page.waitForTimeout(3000);
        tasks.push(await phone.longestTask());
      }
    };
    // By then the engine has compiled what runs again and again.
    await poll(15);
    const before = await phone.heap();
    await poll(30);
    const growth = (await phone.heap()) / before - 1;
    await phone.away();
    // The polls are dealt out in turn, so that every round has its share of the first, cold ones.
    const longest = Array.from({ length: rounds }, (_, round) =>
      Math.max(...tasks.filter((_task, look) => look % rounds === round)),
    );
    return [
      atMost("longest task while 300 devices are looked at", median(longest), 50, "ms"),
      atMost("heap growth in an hour of them", growth * 100, 5, "%"),
    ];
  },

  /** Ten minutes of the family's waves: the first for tasks and frames, the others for the heap. */
  async liveView() {
    const world = arrangeWorld({ signedIn: "cloud", scene: "motion" });
    const storage = [
      { name: "lastLoginType", value: "cloud" },
      { name: "isVigilWelcomePopupShowed", value: "true" },
    ];
    const phone = await slowPhone({ ...released, world, remembers: { storage, secrets: new Map() } });
    const { page } = phone;
    await phone.open(liveDashboard);
    await phone.tap(phone.button("Vantrel Vigil"), 8000);
    await page.locator(".wave.active").first().waitFor();
    await phone.longestTask();

    const frames = await page.evaluate(async () => {
      let count = 0;
      for (const end = performance.now() + 60_000; performance.now() < end; count++)
        await new Promise(requestAnimationFrame);
      return count / 60;
    });
    const task = await phone.longestTask();
    const before = await phone.heap();
    await page.waitForTimeout(540_000);
    const growth = (await phone.heap()) / before - 1;
    await phone.away();
    return [
      atMost("longest task in a minute of live motion", task, 50, "ms"),
      {
        what: "frames a second in it",
        value: frames.toFixed(0),
        budget: "at least 50",
        isGood: frames >= 50,
      },
      atMost("heap growth in ten minutes of it", growth * 100, 5, "%"),
    ];
  },

  /** The same two screens again and again. */
  async changes() {
    const phone = await slowPhone({ ...released, remembers: credentialsAlone });
    await phone.open(liveDashboard);
    const { page } = phone;
    const change = async (count: number) => {
      for (let turn = 0; turn < count / 2; turn++) {
        for (const name of ["Devices", "Back"]) {
          await phone.button(name).tap();
          await page.waitForTimeout(450);
        }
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
