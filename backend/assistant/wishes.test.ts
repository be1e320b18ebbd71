import { expect, test } from 'vitest'
import en from './languages/en.json'
import { languageOf, languages, speechIn } from './languages/speech'
import { castIn } from './pictures/Cast'
import { wishIn } from './wishes'

test.each([
  ['Could you make us a 10 page presentation for school about volcanoes?', 'slides', 'volcanoes'],
  ['We need a deck about the Roman Empire for Monday please', 'slides', 'the Roman Empire'],
  ['make a birthday video for Chloe', 'film', 'birthday video for Chloe'],
  ['a picture of the four of us', 'picture', 'the four of us'],
  ['find us a restaurant in Lisbon', 'search', 'a restaurant in Lisbon'],
  ['research why diets fail', 'research', 'why diets fail'],
  ['research whether coffee is healthy', 'research', 'whether coffee is healthy'],
  ['Draw my dog. He is brown', 'picture', 'my dog. He is brown'],
  ['Slides please', 'slides', ''],
  ['Thanks! Now draw a dog who plays the piano', 'picture', 'a dog who plays the piano'],
  ['Let’s make a short film about the sea', 'film', 'the sea'],
  ['¿Puedes hacer un vídeo de un perro?', 'film', 'un perro'],
  ['Dessine-moi un mouton', 'picture', 'un mouton'],
  ['Faites une présentation sur les volcans', 'slides', 'les volcans'],
  ['Dessinez-nous un chat', 'picture', 'un chat'],
  ['Zeichnen Sie uns bitte eine Katze', 'picture', 'eine Katze'],
  ['Male ein Bild von uns vier am Strand', 'picture', 'uns vier am Strand'],
  ['buatkan presentasi tentang gunung berapi', 'slides', 'gunung berapi'],
  ['làm bài thuyết trình về núi lửa', 'slides', 'núi lửa'],
  ['火山についてのスライドを作って', 'slides', '火山'],
  ['고양이 그림 그려줘', 'picture', '고양이'],
  ['帮我做一个关于火山的幻灯片', 'slides', '火山'],
  ['能做一个关于火山的幻灯片吗？', 'slides', '火山'],
  ['帮我找一家酒吧', 'search', '一家酒吧'],
  ['วาดรูปแมว', 'picture', 'แมว'],
])('"%s" wishes for %s about "%s"', (text, kind, topic = '') => {
  expect(wishIn(text, languageOf(text))).toEqual({ kind, topic })
})

test.each([
  'Yesterday we had to paint the kitchen',
  'I will make slides tomorrow',
  'The research was hard',
  'Research, as always, was hard',
  'Research shows that coffee is healthy',
  'Video of the wedding is online',
  'No research today',
  'Great research, Ben',
  'Make sure the video works',
  'Do you know a good film for tonight?',
  'I need a picture for my passport',
  'I can’t find my keys',
  'Le design est moche',
  'Dibuja muy bien',
  'Ich muss einen Bericht über Tee schreiben',
  'Gumawa ako ng slides kahapon',
  'Vẽ đẹp quá',
  '友達が絵を描いてくれた',
  '동생이 그림을 잘 그려',
  '昨天我画了一只猫',
])('"%s" orders nothing', (text) => {
  expect(wishIn(text, languageOf(text))).toBeUndefined()
})

test('what the assistant says that one can say is understood', () => {
  const offered = languages.flatMap((language) => {
    const { able, remark } = speechIn(language).answers
    const words = [able, ...remark].join('\n').matchAll(/(?<!\*)\*[“„«「 ]*([^*]+?)[”“»」 ]*\*(?!\*)/g)
    return [...words].map(([, words]) => [language, words!] as const)
  })
  expect(offered.length).toBeGreaterThan(4 * languages.length - 1)
  expect(offered.filter(([language, words]) => !wishIn(words, language))).toEqual([])
})

test('people and things of a title come into its picture', () => {
  expect(castIn('The four of us at the beach with a dog', 'en', 9)).toEqual({ people: 4, things: ['dog'] })
  expect(castIn('All of us', 'en', 3)).toEqual({ people: 3, things: [] })
  expect(castIn('白い犬と猫', 'ja', 3)).toEqual({ people: 0, things: ['dog', 'cat'] })
})

test('every language has words for everything', () => {
  const places = (text: string) => text.match(/\{\w+\}/g)
  for (const language of languages) {
    const { words } = speechIn(language)
    expect(Object.entries(words).map(([name, text]) => [name, places(text)])).toEqual(
      Object.entries(en.words).map(([name, text]) => [name, places(text)]),
    )
  }
})
