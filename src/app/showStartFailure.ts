/*
 * Replaces whatever the root element holds with a message and a reload button, built with plain
 * DOM calls so that it doesn't depend on React.
 */
import styles from './showStartFailure.module.css'

/** In English: what failed may have been the languages. */
export function showStartFailure(): void {
  const page = document.createElement('main')
  page.className = styles.failure!
  const text = document.createElement('p')
  text.textContent = 'Zorvi could not start. Check your connection and try again.'
  const button = document.createElement('button')
  button.textContent = 'Try again'
  button.onclick = () => location.reload()
  page.append(text, button)
  document.getElementById('root')!.replaceChildren(page)
}
