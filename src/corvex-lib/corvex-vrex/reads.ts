import { baseUrl, type TransactionMember, transactionPath } from "./actions";

export const pathOf = (member: TransactionMember): string => member.action.replace(baseUrl, "");

/** The actions that a request carries out: one, or a transaction's. */
export const pathsOf = (action: string, request: unknown): string[] =>
  action === transactionPath ? (request as TransactionMember[]).map(pathOf) : [action];

/** Changes nothing on the router, so one answer serves everybody who asks at that moment. */
export const isRead = (action: string, request: unknown): boolean =>
  pathsOf(action, request).every((path) => /\/(Get|BTGet|Is)[A-Z]\w*$/.test(path));

/** Counts attempts, or ends the validity of the password that it travels with. */
export const holdsPassword = (action: string, request: unknown): boolean =>
  pathsOf(action, request).some((path) =>
    /\/(CheckAdminPassword|VerifyRouterResetCode|SetAdminPassword)$/.test(path),
  );

/** Writing the same settings twice leaves the router as writing them once does. */
export const isRepeatable = (action: string, request: unknown): boolean =>
  pathsOf(action, request).every((path) => /\/(Get|BTGet|Is|Set)[A-Z]\w*$/.test(path)) &&
  !holdsPassword(action, request);
