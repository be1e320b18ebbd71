/** Comes with the first sign-in or the home page: until then nobody is told of anything, and what is tapped waits. */
export async function loadNotifications() {
  const { FirebaseApi } = await import('../../notifications/FirebaseApi')
  FirebaseApi.initNotifications()
  return FirebaseApi
}
