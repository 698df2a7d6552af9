import type { Emitter } from "../../runtime/emitter";

/** A push message as the phone delivers it. It is outside input: nothing about its content is certain. */
export interface PushMessage {
  additionalData?: unknown;
}

/** A button of a notification on an iPhone */
interface PushButton {
  /** The handle's event for a tap, or the dotted name of a global function */
  callback: string;
  title: string;
  /** The tap opens the app. */
  foreground: boolean;
  destructive: boolean;
}

export interface PushOptions {
  android: { priority: number; icon?: string; iconColor?: string };
  ios: {
    alert: boolean;
    badge: boolean;
    sound: boolean;
    categories: Record<string, { yes: PushButton; no?: PushButton }>;
  };
}

export interface PushChannel {
  id: string;
  description: string;
  importance: number;
  vibration: boolean;
}

export interface PushEvents {
  registration: [{ registrationId?: string }];
  error: [{ message: string }];
  /** It arrived with the app in front, or was tapped on an Android phone. */
  notification: [PushMessage];
  /** It was tapped on an iPhone. */
  "com.apple.UNNotificationDefaultActionIdentifier": [PushMessage];
  reboot: [PushMessage];
  reboot_later: [PushMessage];
  turnOffMotionAlerts: [PushMessage];
}

export type PushHandle = Emitter<PushEvents>;

export interface PushPlugin {
  readonly isPresent: boolean;
  /** Asks for a push token. Only the newest handle gets events. */
  init(options: PushOptions): PushHandle;
  hasPermission(): Promise<{ isEnabled?: boolean }>;
  /** Tells iOS that a push message has been processed. */
  finish(): Promise<void>;
  /** From Android 8 on */
  createChannel(channel: PushChannel): Promise<void>;
}
