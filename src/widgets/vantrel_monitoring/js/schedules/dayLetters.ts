import { text } from "../../../../runtime/text/translate";

export const dayLetters = [text("Su"), text("M"), text("T"), text("W"), text("Th"), text("F"), text("Sa")];
