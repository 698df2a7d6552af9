/** The maker's products by their model numbers. A mesh is made of nodes of either line, or headed by a mesh router. */
const nimbraNode = /^Q[VXZ]\d/i;
const ardentNode = /^T[PRS]\d/i;
const meshRouter = /^(?:RK\d|RV7150)/i;

/** Numbers under which a node may report itself. */
const otherNumbers: readonly [RegExp, string][] = [
  [/^QX3000\d$/i, "QX300"],
  [/^TR40s$/i, "TR410"],
];

export const isArdentMesh = (modelNumber = ""): boolean => ardentNode.test(modelNumber);
export const isNodeModel = (modelNumber = ""): boolean =>
  nimbraNode.test(modelNumber) || isArdentMesh(modelNumber);
/** Sits in the socket itself, and has set itself up before the app asks. */
export const isPlugNPlayModel = (modelNumber = ""): boolean =>
  isNodeModel(modelNumber) && /P$/i.test(modelNumber);
export const isMeshRouter = (modelNumber = ""): boolean => meshRouter.test(modelNumber);

/** The node as which the app shows a model, mostly itself. Nothing for what is no node. */
export function treatAsModel(modelNumber = ""): string | undefined {
  if (!isNodeModel(modelNumber)) return undefined;
  return otherNumbers.find(([reported]) => reported.test(modelNumber))?.[1] ?? modelNumber;
}

/** The models that can be children, whatever the parent's line */
export const childModels: readonly string[] =
  "QX100 QX300 QV100 QZ10 TP200 TP220 TP240 TR120 TR230 TR410 TR570 TR3300 TR3400 TS900 TS910".split(" ");

/** "QX300" for every colour and region of it */
export const seriesModel = (modelNumber = ""): string | undefined =>
  modelNumber.match(/^[a-z]+\d+/i)?.[0].toUpperCase();

/** The model whose firmware a node runs. Nothing for what is no node. */
export const baseModel = (modelNumber?: string): string | undefined => seriesModel(treatAsModel(modelNumber));

/** "RK5500", or "RK5500 V2" for later hardware */
export function getRouterModelLabel({
  model,
}: {
  model: { modelNumber?: string | undefined; hardwareVersion?: string | undefined };
}): string {
  const { modelNumber = "", hardwareVersion } = model;
  return Number(hardwareVersion) > 1 ? `${modelNumber} V${hardwareVersion}` : modelNumber;
}
