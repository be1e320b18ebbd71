import { firstSentences } from './firstSentences'
import type { ProductContent } from './Product'

/** Writes a report in Markdown. */
export function writeReport(content: ProductContent): string {
  const { leadText, findings, sections, sources, subject, video, product } = content
  const { options, shares, steps } = subject
  const sectionTexts = sections.map(
    ({ heading, text, picture }) =>
      `## ${heading}\n\n${text}\n\n![${heading}](${picture.url} "${picture.caption}")`,
  )
  const quotes = sources.map(
    ({ quote, title, site, url }) =>
      `> ${content.addQuotationMarks(quote)}\n>\n> [${title}](${url}), *${site}*`,
  )
  const outline = {
    slides: [
      { index: 1, title: product.title, subtitle: product.title, presenter: 'Zorvi' },
      ...sections.slice(0, 3).map(({ heading, text }, index) => ({
        index: index + 2,
        title: heading,
        sections: text.split('\n\n').map((paragraph) => firstSentences(paragraph)),
      })),
    ],
  }
  return [
    `*${content.translate('sample')}*`,
    leadText,
    `## ${content.translate('inShort')}\n\n${findings
      .slice(0, 3)
      .map((finding) => `- ${finding}`)
      .join('\n')}`,
    sectionTexts[0],
    quotes[0],
    sectionTexts[1],
    `## ${content.translate('ways')}\n\n${markdownTable(options.head, options.rows)}`,
    sectionTexts[2],
    quotes[1],
    `## ${shares.question}\n\n${shares.answers.map(([answer, percent]) => `- **${content.formatPercent(percent)}** ${answer}`).join('\n')}`,
    `![Video](${video.url} "${video.caption}")`,
    sectionTexts[3],
    `## ${content.translate('next')}\n\n${steps.map(([when, what]) => `- **${when}**: ${what}`).join('\n')}`,
    `## ${content.translate('fourSlides')}\n\n\`\`\`json\n${JSON.stringify(outline)}\n\`\`\``,
    `## ${content.translate('sources')}\n\n${sources.map(({ title, url, site }) => `- [${title}](${url}), ${site}`).join('\n')}`,
  ].join('\n\n')
}

/** Removes the outline of slides and its heading, for views that can't display it. */
export const removeSlideOutline = (report: string) => report.replace(/## [^\n]*\n\n```json.*?```\n\n/s, '')

const markdownTable = (head: string[], rows: string[][]) =>
  [head, head.map(() => '---'), ...rows].map((cells) => `| ${cells.join(' | ')} |`).join('\n')
