export const checkMotionAlertDisabled = async () => false;
