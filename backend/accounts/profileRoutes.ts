/*
 * Connects the endpoints for a person's own profile and game avatar to the account and the
 * gameProfiles collection. The serve helper passes each handler the parsed input and the caller's
 * account, so handlers act on that account alone. Both avatar endpoints go through ownFileUrl,
 * which accepts only files the caller owns.
 */
import type { FastifyRequest } from 'fastify'
import { getGameAvatar, updateGameAvatar } from '../../src/model/game/gameEndpoints'
import {
  createGameCharacterIfMissing,
  deleteOwnAccount,
  getOwnProfile,
  setAvatarUrl,
  updateUserInfo,
  updateUserName,
} from '../../src/model/person/ownEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { validateName } from '../validateName'
import type { Account } from './Accounts'
import { deleteAccountAndData } from './deleteAccountAndData'

const maxNameLength = 200
const genders = ['Male', 'Female', 'Non-binary']

/**
 * Stored under the account id; avatarUrl is missing until the person sets one.
 */
interface GameProfile {
  createdAt: string
  /** Avatar in games. */
  avatarUrl?: string
}

export function profileRoutes(backend: Backend): void {
  const { accounts, store } = backend
  const gameProfiles = store.collection<GameProfile>('gameProfiles')

  serve(backend, getOwnProfile, (_, account) => userRecord(account))

  serve(backend, deleteOwnAccount, (_, account) => {
    deleteAccountAndData(backend, account)
    return { success: true }
  })

  serve(backend, updateUserName, ({ new_name }, account) => {
    const username = validateName(new_name)
    // Measures the name that validateName returns, which is also the one saved, so 200 characters
    // pass and 201 don't.
    if (username.length > maxNameLength) {
      throw new HttpError(400, 'That name is too long. Please choose a shorter one.')
    }
    accounts.save({ ...account, username })
    return { success: true }
  })

  serve(backend, updateUserInfo, ({ birth_date, gender }, account) => {
    // Missing, null and empty values count as valid; anything else must be a listed gender or a
    // real date.
    const isValid = (!gender || genders.includes(gender)) && (!birth_date || isDate(birth_date))
    if (!isValid) throw new HttpError(400, 'This gender or date of birth isn’t valid.')
    // Only null and undefined fall back to the stored value, so an empty string replaces it.
    accounts.save({
      ...account,
      birthDate: birth_date ?? account.birthDate,
      gender: gender ?? account.gender,
    })
    return { success: true }
  })

  /** Idempotent, because the app calls it more than once. */
  serve(backend, createGameCharacterIfMissing, (_, { id }) => {
    if (!gameProfiles.get(id)) gameProfiles.put(id, { createdAt: new Date().toISOString() })
    return { success: true }
  })

  serve(backend, getGameAvatar, (_, { id, avatarUrl }) => {
    const avatar_url = gameProfiles.get(id)?.avatarUrl ?? ''
    // The flag goes by the account's avatar, not the game avatar: it's true when no file is found
    // for that URL.
    return { success: true, data: { avatar_url, is_default_avatar: !backend.files.byPath(avatarUrl) } }
  })

  /** Returns the URL of a file that the user has uploaded. Rejects all others, because members' phones load it. */
  const ownFileUrl = (url: string, { id }: Account, request: FastifyRequest) => {
    const file = backend.files.byPath(url)
    // An unknown URL gives no file, hence no owner, and is refused like someone else's file.
    if (file?.ownerId !== id) throw new HttpError(400, 'You can only use images that you’ve uploaded.')
    // Rebuilt from the file found, so the text the client sent is never what gets stored.
    return backend.originOf(request) + backend.files.pathOf(file)
  }

  serve(backend, updateGameAvatar, ({ profile_url: url }, account, { request }) => {
    // Covers people who set an avatar before their game profile exists.
    const profile = gameProfiles.get(account.id) ?? { createdAt: new Date().toISOString() }
    // Sending an empty or unchanged URL succeeds without a write or an ownership check.
    if (url && url !== profile.avatarUrl) {
      gameProfiles.put(account.id, { ...profile, avatarUrl: ownFileUrl(url, account, request) })
    }
    return { success: true }
  })

  serve(backend, setAvatarUrl, ({ file_url }, account, { request }) => {
    accounts.save({ ...account, avatarUrl: ownFileUrl(file_url, account, request) })
    return { success: true }
  })
}

/**
 * The pattern fixes the format, as Date.parse alone accepts others too; parsing then rejects
 * values such as 2023-13-01.
 */
const isDate = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(Date.parse(text))

/**
 * Fills in null for optional fields so that each key is present in the JSON.
 */
const userRecord = (account: Account) => ({
  id: account.id,
  username: account.username,
  email: account.email,
  user_phone: account.phone ?? null,
  avatar_url: account.avatarUrl,
  is_active: true,
  created_at: account.createdAt,
  auth_type: 'email',
  authentication: true,
  registration_credential: account.email,
  stealth: false,
  birth_date: account.birthDate ?? null,
  gender: account.gender ?? null,
})
