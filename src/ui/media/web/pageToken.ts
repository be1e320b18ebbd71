/** The product's pages look for the user's token in their storage, which is the app's. It lies there in the clear. */
export const pageToken = {
  lend: (token: string) => localStorage.setItem('token', token),
  takeBack: () => localStorage.removeItem('token'),
}
