import { action, makeObservable, observable, observableRef, observableShallow } from 'mobx'
import type { SubtitleWord } from '../../model/call/SubtitleMessage'
import type { Member } from './Member'

let lastKey = 0

/** What one person has said without a break. */
export class Subtitle {
  readonly key = ++lastKey
  content = ''
  /** Never changes any more: the next words begin a new one. */
  isFinal = false

  constructor(readonly speaker: Member) {
    makeObservable(this, { content: observable, isFinal: observable })
  }
}

/** The last things said in a call, in the order in which they were begun. */
export class Subtitles {
  readonly lines: Subtitle[] = []
  /** The one that has just been begun or gone on. */
  latestLine: Subtitle | undefined
  /** Somebody reads the earlier ones: none of them goes meanwhile. */
  isScrolledBack = false

  constructor() {
    makeObservable(this, { lines: observableShallow, latestLine: observableRef, updateLine: action })
  }

  /** Each word is the whole sentence until now. One open line for each speaker. */
  updateLine(speaker: Member, { text, isFinal }: SubtitleWord, memberCount: number): void {
    let line = this.lines.findLast((line) => line.speaker.rtcUserId === speaker.rtcUserId)
    if (!line || line.isFinal) {
      line = new Subtitle(speaker)
      this.lines.push(line)
      if (!this.isScrolledBack) this.lines.splice(0, this.lines.length - Math.max(5, memberCount))
    }
    line.content = text
    line.isFinal = isFinal
    this.latestLine = line
  }
}
