/*
 * Keeps the referral page's records as JSON in the app's storage, and reads them back through the
 * codecs of the endpoints.
 */
import type { Codec } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import {
  InvitationCodeRes,
  InvitationConfigModel,
  InvitationStatRes,
} from '../model/referral/referralEndpoints'

/**
 * Looks the storage up on each call, so a replaced `StorageService` takes effect at once. The
 * codec must have a `write` function, since `write` calls it unchecked.
 */
const storedRecord = <T>(key: string, codec: Codec<T>) => ({
  read: (): T | undefined => locator.find(StorageService).readRecord(key, codec),
  write: (record: T): void =>
    locator.find(StorageService).storage.set(key, JSON.stringify(codec.write!(record))),
})

/** Cached data of the referral page. Removed on sign-out. */
export const storedReferralData = {
  config: storedRecord('kInvitationConfig', InvitationConfigModel),
  code: storedRecord('kInvitationCodeRes', InvitationCodeRes),
  stat: storedRecord('kInvitationStatRes', InvitationStatRes),
}
