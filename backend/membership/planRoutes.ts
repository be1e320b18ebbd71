import { readdirSync, readFileSync } from 'node:fs'
import { lookup } from 'mrmime'
import {
  createOrder,
  getActiveSubscription,
  getPlans,
  restorePurchases,
  verifyPurchase,
} from '../../src/model/plan/planEndpoints'
import type { Backend } from '../Backend'
import { sendMedia } from '../files/sendMedia'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { describePlanFeatures } from './features'
import { planByProductId, plans } from './plans'

const folder = new URL('./media/', import.meta.url)

export function planRoutes(backend: Backend): void {
  const { app, subscriptions } = backend
  const media = new Map(readdirSync(folder).map((name) => [name, readFileSync(new URL(name, folder))]))

  app.get<{ Params: { name: string } }>('/files/plans/:name', async ({ params }, reply) => {
    const file = media.get(params.name)
    if (!file) throw new HttpError(404, 'This file doesn’t exist.')
    return sendMedia(reply, file, lookup(params.name)!)
  })

  serve(backend, getPlans, (_, __, { request }) => ({
    plans: plans.map((plan) => ({
      id: plan.id,
      name: plan.name,
      price: String(plan.price),
      levels: plan.level,
      duration: plan.months,
      android_product_id: plan.productId,
      regulation: JSON.stringify(plan.quotas),
      description: describePlanFeatures(
        plan,
        String(request.headers['x-user-language'] ?? ''),
        backend.originOf(request),
      ),
    })),
  }))

  serve(backend, getActiveSubscription, (_, { id }) => {
    const plan = planByProductId(subscriptions.activePurchase(id)?.productId ?? '')
    return {
      plan: plan && { android_product_id: plan.productId, levels: plan.level, duration: plan.months },
    }
  })

  serve(backend, createOrder, ({ plan_id: planId }, { id }) => {
    if (!plans.some((plan) => plan.id === planId))
      throw new HttpError(404, 'This plan is no longer available.')
    return { order_id: subscriptions.createOrder(id) }
  })

  serve(backend, verifyPurchase, ({ purchase_token: token }, { id }) => {
    if (!token || !subscriptions.activatePurchase(id, token))
      throw new HttpError(402, 'The store couldn’t confirm this purchase.')
    return { success: true }
  })

  /** Skips purchases that can't be activated, for example because they belong to another user's plan. */
  serve(backend, restorePurchases, ({ purchases }, { id }) => {
    const activated = purchases.filter(({ purchase_token: token }) =>
      subscriptions.activatePurchase(id, String(token)),
    )
    if (!activated.length) throw new HttpError(402, 'The store couldn’t confirm this purchase.')
    return { success: true }
  })
}
