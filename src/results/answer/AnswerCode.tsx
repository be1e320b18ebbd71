import { parseJson } from '../../core/json/Codec'
import { CodeBlock } from '../../ui/markdown/CodeBlock'
import { jsonBlockLayout } from '../jsonBlockLayout'
import { JsonPPtLay } from './JsonPPtLay'
import { RecommendLay } from './RecommendLay'

interface Props {
  code: string
  language: string
  layoutType: number
}

/** Shows code, or an outline or web search from JSON. Incomplete JSON, which is still streaming, is hidden. */
export function AnswerCode({ code, language, layoutType }: Props) {
  if (language !== 'json') {
    const containsJsonBlock = code.includes('```json')
    return containsJsonBlock ? null : <CodeBlock code={code} language={language} />
  }
  const data = parseJson(code)
  if (layoutType === jsonBlockLayout.slideOutline) return <JsonPPtLay data={data} />
  if (layoutType === jsonBlockLayout.toolCall) return <RecommendLay data={data} />
  return null
}
