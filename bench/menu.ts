import type { SlowPhone } from "./phone";

/** Rows that open no screen of their own */
const skipped = ["vantrel_homescreen", "showSubMenu", "local_logout"];

/** Opens every row of the menu once, from the dashboard. Returns the longest task of each, by view path. */
export async function openEveryRow(phone: SlowPhone): Promise<Map<string, number>> {
  const { page, home } = phone;
  const menu = page.getByRole("navigation", { name: "Menu" });
  const rows = menu.getByRole("button", { disabled: false });
  const openMenu = async () => {
    await phone.tap(phone.button("Menu"), 1000);
    const subMenu = menu.getByRole("button", { expanded: false });
    if ((await subMenu.count()) > 0) await phone.tap(subMenu, 500);
  };

  await openMenu();
  const paths = await rows.evaluateAll((all) => all.map((row) => row.getAttribute("data-path") ?? ""));
  const tasks = new Map<string, number>();
  for (const path of paths.filter((path) => !skipped.includes(path))) {
    if (tasks.size > 0) await openMenu();
    tasks.set(path, await phone.tap(rows.and(page.locator(`[data-path="${path}"]`))));

    // A row may have opened a web page or a dialog.
    home.world.phone.closeBrowser();
    if ((await page.locator("dialog[open]").count()) > 0) home.world.phone.pressBack();
    await page.evaluate(() => void window.sandbox?.globalEvent.emit("navigate", "vantrel_homescreen"));
    await page.waitForTimeout(1000);
  }
  return tasks;
}
