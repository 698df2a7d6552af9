import { render } from "lit-html";
import { afterEach, expect, test } from "vitest";
import meshRouter from "../../assets/products/mesh-router.svg";
import node from "../../assets/products/node.svg";
import nodeBlack from "../../assets/products/node-black.svg";
import nodeSmall from "../../assets/products/node-small.svg";
import nodeSmallBlack from "../../assets/products/node-small-black.svg";
import router from "../../assets/products/router.svg";
import { setupMachine } from "../../shared/machines/setupMachine";
import { getPictureByModelNumber } from "./pictures";
import { ProductConfig } from "./productConfig";
import { getSeriesModel, getTemplateVars } from "./templateVars";

function productOf(modelNumber?: string): ProductConfig {
  const product = new ProductConfig();
  product.init(modelNumber);
  return product;
}

afterEach(() => {
  Object.assign(setupMachine.context, { isChild: undefined });
});

test.each([
  [undefined, "QX300", "nimbra", "", ""],
  ["QX100", "QX100", "nimbra", "_zu", ""],
  ["QX100B", "QX100B", "nimbra", "_zu", "_blk"],
  ["QX100P", "QX100P", "nimbra", "_p", ""],
  ["QX30001", "QX300", "nimbra", "", ""],
  ["TR40s", "TR410", "nimbra", "_cendra", ""],
  ["TR999", "TR999", "nimbra", "_plovix", ""],
  ["TS910", "TS910", "nimbra", "_sprax", ""],
  ["TP999", "TP999", "nimbra", "", ""],
  ["RK5500", "RK5500", "mesh", "_tandrel", ""],
  ["rk7700", "rk7700", "mesh", "_wistro", ""],
  ["RV7150", "RV7150", "mesh", "_hestrol", ""],
  ["RV7350", "RV7350", "router", "", ""],
  ["router", "router", "router", "", ""],
])("the model %s", (given, modelNumber, modelType, suffix, color) => {
  expect(productOf(given)).toMatchObject({ modelNumber, modelType, suffix, color, hardwareVersion: "1" });
});

test.each([
  ["QX300", node],
  ["QX300B", nodeBlack],
  ["QX100", nodeSmall],
  ["QX100B", nodeSmallBlack],
  ["RK5500", meshRouter],
])("%s is shown as it looks", (model, picture) => {
  expect(getTemplateVars({ screenId: "SET_109" }, productOf(model)).imgProduct).toBe(picture);
});

test("no two housings share a picture, alone or at the modem", () => {
  const models = ["QX300", "QX300B", "QX100", "QX100B", "TR230", "TS900", "TP200", "RK5500"];
  const wired = models.map((model) => getTemplateVars({ screenId: "SET_131" }, productOf(model)).image);
  expect(new Set([...models.map(getPictureByModelNumber), ...wired]).size).toBe(2 * models.length);
});

test("a model in lower case has its own picture too", () => {
  expect(getPictureByModelNumber("qx300b")).toBe(nodeBlack);
});

test.each(["RV7350", "RV6100B"])("%s belongs to no mesh and is not drawn as a node", (model) => {
  expect(getPictureByModelNumber(model)).toBe(router);
});

test("each kind of product has its own words", () => {
  const reboot = (model: string) =>
    getTemplateVars({ screenId: "DIALOG_REBOOT" }, productOf(model)).txtReboot;
  expect(reboot("QX300")).toContain("Your nodes will restart");
  expect(reboot("RK5500")).toContain("Your router will restart");
  expect(reboot("RV7350")).toContain("Your router will restart");
  const setup = getTemplateVars({ screenId: "SET_124" }, productOf("RV7350"));
  expect([setup.txtHeader, setup.isRouter]).toEqual([undefined, true]);
});

test("a mesh of a model that is newer than the app has texts too", () => {
  const newer = productOf("ZX900");
  expect(getTemplateVars({ screenId: "ADM_102" }, newer).txtScreenInfo).toContain("your router");
  expect(getTemplateVars({ screenId: "CNO_010" }, newer).txtWaiting).toBe("Waiting for node");
});

test("a mesh router that joins a mesh is spoken of as a node, and looks like itself", () => {
  Object.assign(setupMachine.context, { isChild: true });
  const texts = getTemplateVars({ screenId: "SET_127" }, productOf("RK5500"));
  expect(texts.txtHeaderNth).toBe("Is the node that you're adding blinking purple?");
  expect(texts).toMatchObject({ isNth: true, isMesh: true, isNimbra: false });
  expect(getTemplateVars({ screenId: "SET_109" }, productOf("RK5500B")).imgProduct).toBe(meshRouter);
});

test("nested texts come along, and markup becomes markup", () => {
  const { red } = getTemplateVars({ screenId: "SET_455" }, productOf("RK5500"));
  expect(red?.content?.txtLine2).toBe("Log in to manage my WiFi");
  const page = document.createElement("p");
  render(getTemplateVars({ screenId: "SET_129" }, productOf()).txtBody, page);
  expect(page.querySelector("span")?.textContent).toBe("Internet");
});

test("while the product is unknown there are only flags, those of a node", () => {
  const el = document.createElement("div");
  const vars = getTemplateVars({ screenId: "SET_124", el }, new ProductConfig());
  expect(vars).toMatchObject({ isNimbra: true, modelType: "nimbra", modelNumber: undefined });
  expect(vars).not.toHaveProperty("txtHeader");
  expect(vars).not.toHaveProperty("modelNumberLowerCase");
  getTemplateVars({ screenId: "SET_124", el }, productOf("QX100"));
  expect(el.className).toBe("QX100 nimbra");
});

test.each([
  ["QX300B", "QX300 Series"],
  ["TR410-CA", "TR410 Series"],
  ["RV7350", undefined],
])("the series of %s", (model, series) => expect(getSeriesModel(model)).toBe(series));
