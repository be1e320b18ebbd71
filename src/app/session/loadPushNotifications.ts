/** Lazy-loads the notification code, at sign-in or with the home page. Until then, tapped notifications wait. */
export async function loadPushNotifications() {
  const { FirebaseApi } = await import('../../notifications/FirebaseApi')
  FirebaseApi.initNotifications()
  return FirebaseApi
}
