/** For a browser that keeps no data of sites: the databases live in memory, until the app closes. */
import 'fake-indexeddb/auto'
