import { getCreditTransactions, getPlanAndCredits } from '../../src/model/plan/planEndpoints'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { languageFromHeaders, translate } from '../translate'
import type { CreditTransaction } from './Credits'

export function creditRoutes(backend: Backend): void {
  const { accounts, credits } = backend

  serve(backend, getPlanAndCredits, (_, { id }) => {
    const { daily, monthly, permanent } = credits.balance(id)
    const newDailyCredits = credits.consumeDailyCreditsNotice(id)
    const plan = backend.subscriptions.activePlan(id)?.plan
    return {
      daily_credits_deposited_today: newDailyCredits !== undefined,
      daily_credits_amount: newDailyCredits ?? daily,
      user_plan: plan && {
        name: plan.name,
        levels: plan.level,
        purchased_app_id: 'rilk',
        purchased_platform: 'android',
      },
      remaining: {
        credits: daily + monthly + permanent,
        monthly_credits: monthly,
        daily_credits: daily,
        add_credits: permanent,
      },
    }
  })

  serve(backend, getCreditTransactions, ({ page, size, type }, { id }, { request }) => {
    const language = languageFromHeaders(request.headers)
    const transactions = credits
      .refreshAccount(id)
      .movements.filter((movement) => type === 'all' || (type === 'deduction') === movement.credits < 0)
    const offset = Number(page) * Number(size)
    /** Task titles are shown as the user wrote them, all others are translated. */
    const titleOf = ({ title, conversationId, name = '', friendId }: CreditTransaction) => {
      if (conversationId) return title
      if (!friendId) return translate(language, title, name)
      const friend = accounts.byId(friendId)
      return friend
        ? translate(language, title, friend.username)
        : translate(language, 'A friend’s invitation')
    }
    return {
      count: transactions.length,
      logs: transactions.slice(offset, offset + Number(size)).map((movement) => ({
        conversation_id: movement.conversationId,
        conversation_title: titleOf(movement),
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
