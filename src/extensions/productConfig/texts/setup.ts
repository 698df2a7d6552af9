/*
 * Supplies the wording, labels and pictures of the setup screens as plain data, keyed by screen
 * and then by product. Most screens have only a nimbra and a mesh branch; SET_400 and SET_600 add
 * one for a single router. Wording that contains span tags goes through markupText and the rest
 * through text, so a sentence that gains a tag must change function as well. Pictures are spread
 * in first and a screen's own texts follow, which lets a later key override a shared one. The mesh
 * branch says router for the device being set up but still says node for the additional ones, as
 * in SET_110 and SET_125.
 */
import alert from "../../../assets/products/alert.svg";
import check from "../../../assets/products/check.svg";
import modem from "../../../assets/products/modem.svg";
import phone from "../../../assets/products/phone.svg";
import router from "../../../assets/products/router.svg";
import { markupText, text } from "../../../runtime/text/translate";
import { meshRouterPictures, nodePictures, wiredMeshRouter, wiredNode } from "../pictures";

/**
 * Captions for the pictures that show the way from the internet through the modem to the device.
 * SET_150, SET_276 and SET_278 use this object as their imageLabels for nimbra, so a new caption
 * here reaches all three screens at once. SET_129 is separate: it writes out its own imageLabels
 * with nothing but txtDevice, and has to be edited by itself. The key txtDevice stays the same for
 * each product and only its wording differs, so whatever reads the labels needs no case for the
 * product.
 */
const nodeLabels = { txtComms: text("Internet"), txtProvider: text("Modem"), txtDevice: text("Node") };
/**
 * The order matters: the spread brings in all three captions, and the txtDevice after it replaces
 * "Node". The result reads "Internet", "Modem" and "Router". With the spread last, "Node" would
 * win and the mesh screens would name the wrong device. Captions added to nodeLabels arrive here
 * by themselves, so one that mentions a node needs its own override on this line. The copy is a
 * separate object, and replacing a caption in it leaves nodeLabels as it was.
 */
const routerLabels = { ...nodeLabels, txtDevice: text("Router") };
/**
 * For screens that differ between products in their pictures alone. SET_470, SET_515 and SNP_007
 * all refer to this very object, so changing a property in place through one screen would change
 * the other two as well. A screen that needs a text or picture of its own should get its own
 * object with the pictures spread into it, as SET_109 does. There is no router branch, so a lookup
 * for a single router finds undefined on these three screens.
 */
const productPictures = { nimbra: nodePictures, mesh: meshRouterPictures };
/**
 * Pictures for SET_160, which tells the user that the device was plugged into a router instead of
 * a modem. Both branches spread them, since the modem and the other router look the same whichever
 * product is being set up. In the mesh branch imgRouter is therefore the router in the way, not
 * the user's mesh router, whose pictures come from meshRouterPictures. These keys are spread after
 * the product pictures and would replace any of the same name, so a key added here must not repeat
 * one of theirs.
 */
const cabling = { imgYellowCircle: alert, imgGreenCircle: check, imgModem: modem, imgRouter: router };

/** Screens on which a node or a mesh router is set up. */
export const setup = {
  SET_106: {
    nimbra: { txtHeader: text("Where is this node?") },
    mesh: { txtHeader: text("Where is this router?") },
  },
  SET_107: {
    nimbra: { txtHeader: text("Where is this node?") },
    mesh: { txtHeader: text("Where is this router?") },
  },
  SET_109: {
    nimbra: {
      ...nodePictures,
      txtHeader: text("You set up a node."),
      txtBody: text("A solid blue light on your node means it is online and working properly."),
    },
    mesh: {
      ...meshRouterPictures,
      txtHeader: text("You set up a router."),
      txtBody: text("A solid blue light on your router means it is online and working properly."),
    },
  },
  SET_110: {
    nimbra: {
      txtHeader: text("Add a node?"),
      txtBody: text("Would you like to set up a new node in another room?"),
      txtSkipButton: text("That's it for Now"),
      txtAddButton: text("Add a Node"),
    },
    mesh: {
      txtHeader: text("Expand your WiFi"),
      txtBody: text(
        "You can add additional nodes to your router to increase coverage in your home. This can also be done later.",
      ),
      txtSkipButton: text("Skip this step"),
      txtAddButton: text("Add a Node"),
    },
  },
  SET_124: {
    nimbra: { txtHeader: text("Plug in a node") },
    mesh: { txtHeader: text("Plug in a router") },
  },
  SET_125: {
    nimbra: { txtHeader: text("If you have more nodes, plug them into power nearby.") },
    mesh: { txtHeader: text("If you have more nodes, plug them into power nearby.") },
  },
  SET_125a: {
    nimbra: {
      imgBackground: nodePictures.imgProduct,
      txtHeader: text("Nodes take a few minutes to fully start up"),
      txtBody: markupText(
        "Wait while the light is <span>blinking blue</span>. Once it is <span>solid purple</span>, tap the button.",
      ),
    },
    mesh: {
      imgBackground: meshRouterPictures.imgProduct,
      txtHeader: text("Your router takes a few minutes to fully start up"),
      txtBody: markupText(
        "Wait while the light is <span>blinking blue</span>. Once it is <span>solid purple</span>, tap the button.",
      ),
    },
  },
  SET_125b: {
    nimbra: { ...nodePictures, txtHeader: text("Reset your node.") },
    mesh: { ...meshRouterPictures, txtHeader: text("Reset your router.") },
  },
  SET_126b: {
    nimbra: {
      ...nodePictures,
      txtBody: text(
        "On the node you're currently setting up, press and hold the reset button for 10 seconds.",
      ),
    },
    mesh: {
      ...meshRouterPictures,
      txtBody: text(
        "On the router you're currently setting up, press and hold the reset button for 10 seconds.",
      ),
    },
  },
  SET_127: {
    nimbra: {
      txtHeader: text("Is the node that's connected to your modem blinking purple?"),
      txtSubHeader: text(
        "The parent node delivers the internet to other nodes you might have, so we'll set up that one first.",
      ),
      txtHeaderNth: text("Is the node that you're adding blinking purple?"),
      txtSubHeaderNth: text(
        "The blinking purple light helps us make sure we're working with the right node.",
      ),
    },
    mesh: {
      txtHeader: text("Is the router that's connected to your modem blinking purple?"),
      txtSubHeader: text(
        "The parent router delivers the internet to other nodes you might have, so we'll set up that one first.",
      ),
    },
  },
  SET_129: {
    nimbra: {
      txtHeader: text("Connect your node to your modem or source of internet"),
      txtBody: markupText(
        "If your node has a port labeled <span>Internet</span>, use that one. If not, any port will work.",
      ),
      imageLabels: { txtDevice: text("Node") },
    },
    mesh: {
      txtHeader: text("Connect your router to your modem or source of internet"),
      txtBody: markupText(
        "If your router has a port labeled <span>Internet</span>, use that one. If not, any port will work.",
      ),
      imageLabels: { txtDevice: text("Router") },
    },
  },
  SET_131: { nimbra: wiredNode, mesh: wiredMeshRouter },
  SET_132: { nimbra: wiredNode, mesh: wiredMeshRouter },
  SET_141: {
    nimbra: {
      txtHeader: text("Hmm. We didn't find your node"),
      txtSubHeader: text("Tap the boxes as you complete these steps."),
      txtStep1: text("Keep your phone near the node you're setting up."),
      txtStep2: markupText("Make sure the node's light is solid purple. <span>It's not purple?</span>"),
      txtStep3: text(
        "Turn your phone's Bluetooth off and then on again. (We use Bluetooth to find your node).",
      ),
      txtButton: text("Done! Find My Node"),
    },
    mesh: {
      txtHeader: text("Hmm. We didn't find your router"),
      txtSubHeader: text("Tap the boxes as you complete these steps."),
      txtStep1: text("Keep your phone near the router you're setting up."),
      txtStep2: markupText("Make sure the router's light is solid purple. <span>It's not purple?</span>"),
      txtStep3: text(
        "Turn your phone's Bluetooth off and then on again. (We use Bluetooth to find your router).",
      ),
      txtButton: text("Done! Find My Router"),
    },
  },
  SET_150: {
    nimbra: {
      txtHeader: text("Your node and your modem are having trouble talking"),
      txtBody: text(
        "Make sure one end of the ethernet cable is securely plugged into your node and the other into your modem or internet source. Also, make sure your modem has power.",
      ),
      imageLabels: nodeLabels,
    },
    mesh: {
      txtHeader: text("Your router and your modem are having trouble talking"),
      txtBody: text(
        "Make sure one end of the ethernet cable is securely plugged into your router and the other into your modem or internet source. Also, make sure your modem has power.",
      ),
      imageLabels: routerLabels,
    },
  },
  SET_160: {
    nimbra: {
      ...nodePictures,
      ...cabling,
      txtHeader: text("Looks like you plugged your node into a router."),
      txtBody: text("Your node is happiest when it's connected to a modem. Go ahead and connect them."),
    },
    mesh: {
      ...meshRouterPictures,
      ...cabling,
      txtHeader: text("Looks like you plugged your mesh router into another router."),
      txtBody: text("Your router is happiest when it's connected to a modem. Go ahead and connect them."),
    },
  },
  SET_276: { nimbra: { imageLabels: nodeLabels }, mesh: { imageLabels: routerLabels } },
  SET_278: {
    nimbra: {
      txtEthernetCable: markupText(
        "Is the ethernet cable between your node and modem connected? Any open port on the modem should work. If your node has a port labeled <span>Internet</span>, use that one.",
      ),
      imageLabels: nodeLabels,
    },
    mesh: {
      txtEthernetCable: markupText(
        "Is the ethernet cable between your router and modem connected? Any open port on the modem should work. If your router has a port labeled <span>Internet</span>, use that one.",
      ),
      imageLabels: routerLabels,
    },
  },
  SET_321: {
    nimbra: {
      imgProduct: phone,
      txtHeader: text("Connect to node's setup WiFi"),
      txtBody: text("Your node broadcasts its own WiFi signal for setup purposes."),
      txtStep1: text("Find the WiFi name and password on the label under your node"),
    },
    mesh: {
      imgProduct: phone,
      txtHeader: text("Connect to your router's setup WiFi"),
      txtBody: text("Your router broadcasts its own WiFi signal for setup purposes."),
      txtStep1: text("Find the WiFi name and password on the label under your router"),
    },
  },
  SET_343: {
    nimbra: {
      ...nodePictures,
      txtBody: text(
        "Check that your modem is the only thing connected to your node. Please remove other ethernet cables until we're done with setup.",
      ),
    },
    mesh: {
      ...meshRouterPictures,
      txtBody: text(
        "Check that your modem is the only thing connected to your router. Please remove other ethernet cables until we're done with setup.",
      ),
    },
  },
  SET_400: {
    nimbra: { configuredAsset: check },
    mesh: { configuredAsset: check },
    router: { configuredAsset: router },
  },
  SET_470: productPictures,
  SET_515: productPictures,
  SNP_007: productPictures,
  SET_600: {
    nimbra: { txtHeader: text("Setting up your node"), txtCreated: text("Your node's Wi-Fi is ready") },
    mesh: { txtHeader: text("Setting up your router"), txtCreated: text("Your router's Wi-Fi is ready") },
    router: { txtHeader: text("Setting up your router"), txtCreated: text("Your router's Wi-Fi is ready") },
  },
};
