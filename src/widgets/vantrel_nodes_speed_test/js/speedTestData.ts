import { text } from "../../../runtime/text/translate";

/** What a line is good for. `downloadBandwidth` is the highest download speed of the class, in Mbps. */
const ratings = {
  slow: {
    downloadBandwidth: 3,
    desc: text("If the results stay below what you pay for, contact your ISP."),
  },
  ok: {
    downloadBandwidth: 10,
    desc: text(
      "At this speed, your Wi-Fi can stream HD movies and play online games. If multiple devices are using the internet at the same time, you may run into slow speeds and buffering.",
    ),
  },
  good: {
    downloadBandwidth: 24,
    desc: text(
      "At this speed, your Wi-Fi can stream a few HD videos simultaneously and provide fast web browsing.",
    ),
  },
  fast: {
    downloadBandwidth: 50,
    desc: text(
      "At this speed, your Wi-Fi can handle various internet-based applications on multiple devices and reliably stream HD movies and play online games at the same time.",
    ),
  },
  optimal: {
    downloadBandwidth: 150,
    desc: text(
      "At this speed, you can stream HD videos, hold video conferences, and play online games on multiple devices at the same time.",
    ),
  },
  ultra: {
    downloadBandwidth: Number.POSITIVE_INFINITY,
    desc: text(
      "At this speed, you can stream multiple Ultra HD movies and hold video conferences with multiple users, simultaneously, on different devices.",
    ),
  },
};

export const info = {
  download: text("Download speed measures how quickly internet content is transferred to your home network."),
  upload: text("Upload speed represents how quickly you're able to upload content to the internet."),
};

export const ratingOf = (kilobits: number): string =>
  (Object.values(ratings).find((rating) => kilobits / 1000 <= rating.downloadBandwidth) ?? ratings.ultra)
    .desc;
