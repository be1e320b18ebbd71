import { getRemaining, getUsageLogs } from '../../src/model/plan/planCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** The plan and the credits of whoever asks. Nobody has bought a plan here yet. */
export function creditRoutes(backend: Backend): void {
  const { credits } = backend

  serve(backend, getRemaining, (_, { id }) => {
    const { purse, isNewDay } = credits.open(id)
    const { daily, permanent } = purse
    return {
      daily_credits_deposited_today: isNewDay,
      daily_credits_amount: daily,
      user_plan: null,
      remaining: {
        credits: daily + permanent,
        monthly_credits: 0,
        daily_credits: daily,
        add_credits: permanent,
      },
    }
  })

  serve(backend, getUsageLogs, ({ page, size, type }, { id }) => {
    const wanted = credits
      .open(id)
      .purse.movements.filter((movement) => type === 'all' || (type === 'deduction') === movement.credits < 0)
    const first = Number(page) * Number(size)
    return {
      count: wanted.length,
      logs: wanted.slice(first, first + Number(size)).map((movement) => ({
        conversation_id: movement.conversationId,
        conversation_title: movement.title,
        log_date: movement.date,
        log_type: movement.credits < 0 ? 'deduction' : 'deposit',
        info: [
          {
            usage_kind: movement.kind,
            usage_value: 1,
            credits_consumed: Math.abs(movement.credits),
            credits_display: `${movement.credits > 0 ? '+' : ''}${movement.credits}`,
          },
        ],
      })),
    }
  })
}
