/*
 * Answers three requests about the current account: its features, its time zone and its location.
 * Both updates check their input before they write, so a refused request changes nothing. The time
 * zone becomes part of the account itself, while coordinates go into a separate collection under
 * the account's id.
 */
import { getFeatureAccess, setTimezone, setUserLocation } from '../../src/model/person/ownEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'

const featureCodes = ['audio_chat', 'ai_chat_v2', 'ppt_generation', 'group_chat']

/** Stores the location and time zone that the app reports, and lists the features that the user has. */
export function locationAndFeatureRoutes(backend: Backend): void {
  const { accounts, store } = backend
  const locations = store.collection<{ latitude: number; longitude: number }>('places')

  serve(backend, getFeatureAccess, (_, { id, createdAt }) => ({
    features: featureCodes.map((code) => ({
      feature_code: code,
      feature_name: code,
      expires_at: null,
      granted_at: createdAt,
      granted_by: null,
    })),
    total: featureCodes.length,
    user_id: id,
  }))

  serve(backend, setTimezone, ({ timezone }, account) => {
    if (!isTimeZone(timezone)) throw new HttpError(400, `There is no time zone called ${timezone}.`)
    accounts.save({ ...account, timezone })
    return { success: true }
  })

  serve(backend, setUserLocation, ({ latitude, longitude }, { id }) => {
    // The limits themselves are valid: a latitude of 90 passes, 90.5 gets a 400.
    if (Math.abs(latitude) > 90 || Math.abs(longitude) > 180) {
      throw new HttpError(400, 'These coordinates aren’t valid.')
    }
    locations.put(id, { latitude, longitude })
    return { success: true }
  })
}

function isTimeZone(name: string): boolean {
  try {
    // Only the side effect counts: creating the formatter throws a RangeError if the zone name is
    // unknown.
    Intl.DateTimeFormat('en', { timeZone: name })
    return true
  } catch {
    return false
  }
}
