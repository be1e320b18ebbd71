/*
 * Evaluates the polyfills first, then loads the styles and starts the app.
 */
import './platform/polyfills'
import './ui/look/look.css'
import './ui/look/roboto.css'
import { startApp } from './app/startApp'

void startApp()
