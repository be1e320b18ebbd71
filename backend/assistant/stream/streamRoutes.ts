import { Readable } from 'node:stream'
import type { FastifyReply } from 'fastify'
import { getTaskHistory, resumeTaskStream, sendTaskMessage } from '../../../src/model/task/taskCalls'
import type { Account } from '../../accounts/Accounts'
import type { Backend } from '../../Backend'
import { isMember } from '../../groups/Groups'
import { Refusal } from '../../Refusal'
import { serve } from '../../serve'
import { eventsToHistory } from './eventsToHistory'
import type { ProgressStreams } from './ProgressStreams'

/** How the assistant works, for the members of the group that it works for. */
export function streamRoutes(backend: Backend, works: ProgressStreams): void {
  const workFor = (person: Account, id: string) => {
    const work = works.get(id)
    const group = work && backend.groups.byId(work.groupId)
    if (!group || !isMember(group, person.id)) throw new Refusal(404, 'There is no such task.')
    return work
  }
  const send = (reply: FastifyReply, events: AsyncIterable<string>) => {
    reply.type('text/event-stream').header('Cache-Control', 'no-store')
    return Readable.from(events)
  }

  serve(backend, resumeTaskStream, ({ conversation_id }, person, { reply }) => {
    workFor(person, conversation_id)
    return send(reply, works.streamEvents(conversation_id, person.id))
  })

  /** The work doesn't wait for the go-ahead: often nobody is looking. Given late or twice it changes nothing. */
  serve(backend, sendTaskMessage, ({ conversation_id }, person, { reply }) => {
    workFor(person, conversation_id)
    return send(reply, works.streamEvents(conversation_id, person.id, true))
  })

  /** What is written down for later isn't told before. */
  serve(backend, getTaskHistory, ({ conversation_id }, person) => {
    const { events } = workFor(person, conversation_id)
    return { messages: works.isDone(conversation_id) ? eventsToHistory(events) : [] }
  })
}
