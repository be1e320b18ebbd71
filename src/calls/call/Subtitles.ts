import { action, makeObservable, observable, observableRef, observableShallow } from 'mobx'
import type { SubtitleWord } from '../../model/call/SubtitleMessage'
import type { Member } from './Member'

const minKeptLines = 5
let lastKey = 0

/** A sentence by one speaker. */
export class Subtitle {
  readonly key = ++lastKey
  content = ''
  /** The sentence is finished. The speaker's next words start a new line. */
  isFinal = false

  constructor(readonly speaker: Member) {
    makeObservable(this, { content: observable, isFinal: observable })
  }
}

/** The latest sentences in a call, in the order in which they started. */
export class Subtitles {
  readonly lines: Subtitle[] = []
  /** The line that was updated last. */
  latestLine: Subtitle | undefined
  /** While the user is reading earlier lines, none are removed. */
  isScrolledBack = false

  constructor() {
    makeObservable(this, { lines: observableShallow, latestLine: observableRef, updateLine: action })
  }

  /** `text` is the whole sentence so far. Each speaker has at most one unfinished line. */
  updateLine(speaker: Member, { text, isFinal }: SubtitleWord, memberCount: number): void {
    let line = this.lines.findLast((line) => line.speaker.rtcUserId === speaker.rtcUserId)
    if (!line || line.isFinal) {
      line = new Subtitle(speaker)
      this.lines.push(line)
      if (!this.isScrolledBack) this.lines.splice(0, this.lines.length - Math.max(minKeptLines, memberCount))
    }
    line.content = text
    line.isFinal = isFinal
    this.latestLine = line
  }
}
