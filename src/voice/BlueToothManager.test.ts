/*
 * Tests BlueToothManager against a stubbed navigator.bluetooth, from the device picker to the
 * button press. The fake headset is built from plain event targets, so a test triggers presses and
 * disconnections by dispatching the browser's own event names. Further tests check which picker
 * failures lead to a toast.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { snackBar } from '../core/feedback/SnackBar'
import { S } from '../l10n/S'
import { BlueToothManager } from './BlueToothManager'

// Keeps the fake navigator of one test out of the next.
afterEach(() => void vi.unstubAllGlobals())

/** A nearby headset with a button to press. */
function createFakeHeadset() {
  const characteristic = Object.assign(new EventTarget(), {
    // A valid frame, which means a double click.
    value: new DataView(Uint8Array.of(0xff, 2, 1, 0, 5, 0x5e, 0xc1).buffer),
    writeValueWithResponse: async () => {},
    startNotifications: async () => {},
  })
  const service = { getCharacteristic: async () => characteristic }
  const gatt = { connect: async () => ({ getPrimaryService: async () => service }) }
  const accessory = Object.assign(new EventTarget(), {
    gatt,
    // Never settles, so no advertisement is ever reported for this headset.
    watchAdvertisements: () => new Promise(() => {}),
  })
  return { accessory, press: () => characteristic.dispatchEvent(new Event('characteristicvaluechanged')) }
}

test('connects a headset when it is picked, and reports its double clicks until it disconnects', async () => {
  const { accessory, press } = createFakeHeadset()
  const requestDevice = vi.fn(async () => accessory)
  // With no remembered devices, registering the handler below connects nothing, so the connection
  // has to come from the pick.
  vi.stubGlobal('navigator', { bluetooth: { requestDevice, getDevices: async () => [] } })
  const manager = new BlueToothManager()
  const onDoubleClick = vi.fn()
  manager.onDoubleClick(onDoubleClick)

  await manager.pickHeadset()
  // pickHeadset returns without waiting for the connection, so the state has to be polled.
  await vi.waitFor(() => expect(manager.isConnected).toBe(true))
  press()
  expect(onDoubleClick).toHaveBeenCalledOnce()
  accessory.dispatchEvent(new Event('gattserverdisconnected'))
  await vi.waitFor(() => expect(manager.isConnected).toBe(false))

  // Only offers headsets of this brand, whatever else they advertise.
  const anyBytes = Array(10).fill(0)
  // A mask byte of 0 accepts any value and 255 demands an exact match. The first ten bytes are
  // therefore free, and the last three must be 0, 0, 1.
  expect(requestDevice).toHaveBeenCalledWith({
    filters: [
      {
        manufacturerData: [
          {
            companyIdentifier: 0x22ee,
            dataPrefix: Uint8Array.of(...anyBytes, 0, 0, 1),
            mask: Uint8Array.of(...anyBytes, 255, 255, 255),
          },
        ],
      },
    ],
    optionalServices: [0xff01],
  })
})

// Both failures are a NotFoundError, so only the message tells them apart. The last column is the
// expected number of toasts.
test.each([
  ['shows no error if the user closes the device picker', 'User cancelled the requestDevice() chooser.', 0],
  ['shows an error if there is no Bluetooth', 'Bluetooth adapter not available.', 1],
])('%s', async (_, message, toasts) => {
  await S.load('en')
  const requestDevice = async () => {
    throw new DOMException(message, 'NotFoundError')
  }
  vi.stubGlobal('navigator', { bluetooth: { requestDevice } })
  const show = vi.spyOn(snackBar, 'show').mockReset()
  await new BlueToothManager().pickHeadset()
  expect(show).toHaveBeenCalledTimes(toasts)
})
