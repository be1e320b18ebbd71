import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { TeenModeLogic } from '../../user/TeenModeLogic'

/**
 * Services that only a signed-in user needs. Loaded with the home page's code and registered before its first render.
 */
export function registerUserServices(): void {
  locator.put(DBManager, () => new DBManager(openDatabaseErrorDialog))
  locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  locator.put(MineInfoLogic, () => new MineInfoLogic())
  // Has to be ready before any restricted content is shown.
  locator.put(TeenModeLogic, () => new TeenModeLogic())
}
