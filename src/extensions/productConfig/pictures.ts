import meshRouter from "../../assets/products/mesh-router.svg";
import meshRouterWired from "../../assets/products/mesh-router-wired.svg";
import node from "../../assets/products/node.svg";
import nodeBlack from "../../assets/products/node-black.svg";
import nodeBlackWired from "../../assets/products/node-black-wired.svg";
import nodePlugIn from "../../assets/products/node-plug-in.svg";
import nodeRound from "../../assets/products/node-round.svg";
import nodeRoundWired from "../../assets/products/node-round-wired.svg";
import nodeSmall from "../../assets/products/node-small.svg";
import nodeSmallBlack from "../../assets/products/node-small-black.svg";
import nodeSmallBlackWired from "../../assets/products/node-small-black-wired.svg";
import nodeSmallWired from "../../assets/products/node-small-wired.svg";
import nodeTower from "../../assets/products/node-tower.svg";
import nodeTowerWired from "../../assets/products/node-tower-wired.svg";
import nodeWide from "../../assets/products/node-wide.svg";
import nodeWideWired from "../../assets/products/node-wide-wired.svg";
import nodeWired from "../../assets/products/node-wired.svg";
import router from "../../assets/products/router.svg";
import {
  getColorByModelNumber,
  getFullSuffixByModelNumber,
  getModelTypeByModelNumber,
  getSuffixByModelNumber,
} from "./families";

/** The variants that share a housing. Mesh routers stand among the nodes when they are added to a mesh. */
const meshRouters = [
  "_tandrel",
  "_wistro",
  "_hestrol",
  "_runnet",
  "_pexil",
  "_morsket",
  "_korvath",
  "_dulmar",
];
const towers = ["_plovix", "_olvast", "_yurmix", "_frelany", "_gastov", "_mevrik"];
const roundNodes = ["_cendra", "_sprax", "_quendel"];
const wideNodes = ["_brivo", "_lindrax"];

/** Overlays that give these variants the same pictures in either colour */
const overlays = <Pictures>(
  variants: readonly string[],
  pictures: Pictures,
): Record<`_${string}`, Pictures> =>
  Object.fromEntries(
    variants.flatMap((suffix) => [suffix, `${suffix}_blk`]).map((suffix) => [suffix, pictures]),
  );

export const nodePictures = {
  imgProduct: node,
  _p: { imgProduct: nodePlugIn },
  _zu: { imgProduct: nodeSmall },
  _blk: { imgProduct: nodeBlack },
  _zu_blk: { imgProduct: nodeSmallBlack },
  ...overlays(meshRouters, { imgProduct: meshRouter }),
  ...overlays(towers, { imgProduct: nodeTower }),
  ...overlays(roundNodes, { imgProduct: nodeRound }),
  ...overlays(wideNodes, { imgProduct: nodeWide }),
};
export const meshRouterPictures = { imgProduct: meshRouter };

/**
 * The picture of any node or router, whichever product the app talks to. A node's light is blue, and with `#redLight`
 * after the address it is red.
 */
export function getPictureByModelNumber(modelNumber?: string): string {
  if (getModelTypeByModelNumber(modelNumber) === "router") return router;
  const variants: Partial<Record<`_${string}`, { imgProduct: string }>> = nodePictures;
  // The wizards write it in lower case.
  const model = modelNumber?.toUpperCase();
  const suffixes = [getFullSuffixByModelNumber, getSuffixByModelNumber, getColorByModelNumber].map(
    (suffixOf) => suffixOf(model),
  );
  return suffixes.map((suffix) => variants[suffix as `_${string}`]).find(Boolean)?.imgProduct ?? node;
}

/** From the internet through the modem to the product: a label fits below each third. */
export const wiredNode = {
  image: nodeWired,
  _zu: { image: nodeSmallWired },
  _blk: { image: nodeBlackWired },
  _zu_blk: { image: nodeSmallBlackWired },
  ...overlays(meshRouters, { image: meshRouterWired }),
  ...overlays(towers, { image: nodeTowerWired }),
  ...overlays(roundNodes, { image: nodeRoundWired }),
  ...overlays(wideNodes, { image: nodeWideWired }),
};
export const wiredMeshRouter = { image: meshRouterWired };
