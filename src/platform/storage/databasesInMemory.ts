/** Replaces IndexedDB with an in-memory version, for browsers that block site data. */
import 'fake-indexeddb/auto'
