import { getPlanAndCredits, getUsageLogs } from '../../src/model/plan/planCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { requestLanguage, translate } from '../translate'
import type { CreditTransaction } from './Credits'

/** The plan and the credits of whoever asks. */
export function creditRoutes(backend: Backend): void {
  const { accounts, credits } = backend

  serve(backend, getPlanAndCredits, (_, { id }) => {
    const { daily, monthly, permanent } = credits.balance(id)
    const news = credits.announceDailyCredits(id)
    const plan = backend.subscriptions.activePlan(id)?.plan
    return {
      daily_credits_deposited_today: news !== undefined,
      daily_credits_amount: news ?? daily,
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

  serve(backend, getUsageLogs, ({ page, size, type }, { id }, { request }) => {
    const language = requestLanguage(request.headers)
    const wanted = credits
      .accountOf(id)
      .movements.filter((movement) => type === 'all' || (type === 'deduction') === movement.credits < 0)
    const first = Number(page) * Number(size)
    /** A task has the title that the person gave it; what else happens to credits is said in their language. */
    const titleOf = ({ title, conversationId, name = '', friendId }: CreditTransaction) => {
      if (conversationId) return title
      if (!friendId) return translate(language, title, name)
      const friend = accounts.byId(friendId)
      return friend
        ? translate(language, title, friend.username)
        : translate(language, 'A friend’s invitation')
    }
    return {
      count: wanted.length,
      logs: wanted.slice(first, first + Number(size)).map((movement) => ({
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
