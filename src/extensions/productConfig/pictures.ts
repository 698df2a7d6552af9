import meshRouter from "../../assets/products/mesh-router.svg";
import meshRouterWired from "../../assets/products/mesh-router-wired.svg";
import node from "../../assets/products/node.svg";
import nodeBlack from "../../assets/products/node-black.svg";
import nodePlugIn from "../../assets/products/node-plug-in.svg";
import nodeSmall from "../../assets/products/node-small.svg";
import nodeSmallBlack from "../../assets/products/node-small-black.svg";
import nodeWired from "../../assets/products/node-wired.svg";
import { getColorByModelNumber, getFullSuffixByModelNumber, getSuffixByModelNumber } from "./families";

/** Mesh routers stand among the nodes when they are added to a mesh. */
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

const forMeshRouters = <Pictures>(pictures: Pictures): Record<`_${string}`, Pictures> =>
  Object.fromEntries(
    meshRouters.flatMap((suffix) => [suffix, `${suffix}_blk`]).map((suffix) => [suffix, pictures]),
  );

export const nodePictures = {
  imgProduct: node,
  _p: { imgProduct: nodePlugIn },
  _zu: { imgProduct: nodeSmall },
  _blk: { imgProduct: nodeBlack },
  _zu_blk: { imgProduct: nodeSmallBlack },
  ...forMeshRouters({ imgProduct: meshRouter }),
};
export const meshRouterPictures = { imgProduct: meshRouter };

/** The picture of any node, whichever product the app talks to. */
export function getPictureByModelNumber(modelNumber?: string): string {
  const variants: Partial<Record<`_${string}`, { imgProduct: string }>> = nodePictures;
  const suffixes = [getFullSuffixByModelNumber, getSuffixByModelNumber, getColorByModelNumber].map(
    (suffixOf) => suffixOf(modelNumber),
  );
  return suffixes.map((suffix) => variants[suffix as `_${string}`]).find(Boolean)?.imgProduct ?? node;
}

/** From the internet through the modem to the product: a label fits below each third. */
export const wiredNode = { image: nodeWired, ...forMeshRouters({ image: meshRouterWired }) };
export const wiredMeshRouter = { image: meshRouterWired };
