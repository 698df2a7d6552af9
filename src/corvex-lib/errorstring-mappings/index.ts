/** Codes that support staff know, by error text. They stand under the message of an error alert. */
const codes: Readonly<Record<string, number>> = {
  ErrorUnexpected: 2000,
  ErrorInvalidInput: 2001,
  ErrorInvalidOutput: 2002,
  ErrorUnknownAction: 2003,
  ErrorNotReady: 2004,
  ErrorUnauthorized: 2100,
  ErrorInvalidAdminPassword: 2101,
  ErrorPasswordCheckDelayed: 2102,
  ErrorDeviceNotInMasterMode: 2200,
  ErrorRulesOverlap: 2300,
  ErrorReservationsOverlap: 2301,
  timeout: 2400,
};

export const errorCodeOf = (errorText: string): number | undefined =>
  Object.hasOwn(codes, errorText) ? codes[errorText] : undefined;
