import { text } from "../../../runtime/text/translate";

/** What the light on a node or a mesh router means, and what to do about it. */
export const lights = {
  SET_007: {
    nimbra: {
      txtHeader: text("What color is the light on your node?"),
      txtFooter: text("Your node is starting up. Wait up to 2 minutes and check the light again."),
    },
    mesh: {
      txtHeader: text("What color is the light on your router?"),
      txtFooter: text("Your router is starting up. Wait up to 2 minutes and check the light again."),
    },
  },
  SET_451: {
    nimbra: { txtHeader: text("What color is the light on your node?") },
    mesh: { txtHeader: text("What color is the light on your router?") },
  },
  SET_455: {
    nimbra: {
      blue: {
        txtHeader: text("Blinking blue"),
        content: {
          txtSubheader: text("Your node is starting up"),
          txtLine1: text(
            "It takes a couple of minutes for it to fully start up, so give it a little more time and then check the color again.",
          ),
        },
      },
      purple: {
        txtHeader: text("Blinking purple"),
        content: {
          txtSubheader: text("Your node is in pairing mode for setup"),
          txtLine1: text(
            "It shouldn't be in this state. It is either being set up by another device, or is confused and needs to be reset.",
          ),
          txtLine2: text("Show me how to factory reset my node"),
        },
      },
      red: {
        txtHeader: text("Blinking red"),
        content: {
          txtSubheader: text("Your node is already set up, but is not connected to a modem"),
          txtLine1: text(
            "If you want to manage your existing WiFi, log in and make sure your node is firmly connected to the modem.",
          ),
          txtLine2: text("Log in to manage my WiFi"),
          txtLine3: text("If you're trying to start fresh and set up this node again, factory reset it."),
          txtLine4: text("Show me how to factory reset my node"),
        },
      },
    },
    mesh: {
      blue: {
        txtHeader: text("Blinking blue"),
        content: {
          txtSubheader: text("Your router is starting up"),
          txtLine1: text(
            "It takes a couple of minutes for it to fully start up, so give it a little more time and then check the color again.",
          ),
        },
      },
      purple: {
        txtHeader: text("Blinking purple"),
        content: {
          txtSubheader: text("Your router is in pairing mode for setup"),
          txtLine1: text(
            "It shouldn't be in this state. It is either being set up by another device, or is confused and needs to be reset.",
          ),
          txtLine2: text("Show me how to factory reset my router"),
        },
      },
      red: {
        txtHeader: text("Blinking red"),
        content: {
          txtSubheader: text("Your router is already set up, but is not connected to a modem"),
          txtLine1: text(
            "If you want to manage your existing WiFi, log in and make sure your router is firmly connected to the modem.",
          ),
          txtLine2: text("Log in to manage my WiFi"),
          txtLine3: text("If you're trying to start fresh and set up this router again, factory reset it."),
          txtLine4: text("Show me how to factory reset my router"),
        },
      },
    },
  },
  SET_456: {
    nimbra: {
      blue: {
        txtHeader: text("Solid blue"),
        content1: {
          txtSubheader: text("1. Your node is still starting up"),
          txtLine1: text("It should blink blue soon and then turn solid."),
          txtLine2: text("Return to previous screen"),
        },
        content2: {
          txtSubheader: text("2. It's set up, online and working"),
          txtLine1: text("To add it to a different mesh system, factory reset it."),
          txtLine2: text("Show me how to factory reset my node"),
          txtLine3: text("To view or change its settings, log in below."),
          txtLine4: text("Log in to manage my WiFi"),
        },
      },
      purple: {
        txtHeader: text("Solid purple"),
        content: {
          txtSubheader: text("Everything is good to go"),
          txtLine1: text("Make sure you are near your node and try again."),
        },
      },
      red: {
        txtHeader: text("Solid red"),
        content: {
          txtSubheader: text("Your node is already set up, but doesn't have an internet connection"),
          txtLine1: text(
            "If you want to manage your existing WiFi, log in and make sure your node is firmly connected to the modem.",
          ),
          txtLine2: text("Log in to manage my WiFi"),
          txtLine3: text("If you're trying to start fresh and set up this node again, factory reset it."),
          txtLine4: text("Show me how to factory reset my node"),
        },
      },
      yellow: {
        txtHeader: text("Solid yellow"),
        content: {
          txtSubheader: text("Your node is already set up, but a little too far from another node"),
          txtLine1: text("You can log in to manage your WiFi."),
          txtLine2: text("Log in"),
          txtLine3: text("Or, if you're trying to start fresh and set up this node again, factory reset it."),
          txtLine4: text("Show me how to factory reset my node"),
        },
      },
    },
    mesh: {
      blue: {
        txtHeader: text("Solid blue"),
        content1: {
          txtSubheader: text("1. Your router is still starting up"),
          txtLine1: text("It should blink blue soon and then turn solid."),
          txtLine2: text("Return to previous screen"),
        },
        content2: {
          txtSubheader: text("2. It's set up, online and working"),
          txtLine1: text("To add it to a different mesh system, factory reset it."),
          txtLine2: text("Show me how to factory reset my router"),
          txtLine3: text("To view or change its settings, log in below."),
          txtLine4: text("Log in to manage my WiFi"),
        },
      },
      purple: {
        txtHeader: text("Solid purple"),
        content: {
          txtSubheader: text("Everything is good to go"),
          txtLine1: text("Make sure you are near your router and try again."),
        },
      },
      red: {
        txtHeader: text("Solid red"),
        content: {
          txtSubheader: text("Your router is already set up, but doesn't have an internet connection"),
          txtLine1: text(
            "If you want to manage your existing WiFi, log in and make sure your router is firmly connected to the modem.",
          ),
          txtLine2: text("Log in to manage my WiFi"),
          txtLine3: text("If you're trying to start fresh and set up this router again, factory reset it."),
          txtLine4: text("Show me how to factory reset my router"),
        },
      },
    },
  },
};
