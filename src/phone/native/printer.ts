import { BleClient } from '@capacitor-community/bluetooth-le'
import type { AbstractPrintTask, NiimbotCapacitorBleClient } from '@mmote/niimbluelib'
import type { PrinterDevice, PrinterLink } from '../printer'
import { bluetooth } from './bluetooth'

const searchTime = 3000
/** A printer that has not finished this long after the last label was sent never will. */
const finishTime = 60_000
/** Bluetooth Low Energy, as Android numbers its device types. */
const lowEnergy = 2

const library = () => import('@mmote/niimbluelib')

let connection: { client: NiimbotCapacitorBleClient; onLost: () => void } | undefined
let job: { task: AbstractPrintTask; left: number } | undefined

function connectedClient() {
  if (!connection) throw new Error('no printer is connected')
  return connection.client
}

/** The printer takes no new job before the last one has been ended. */
async function endJob() {
  const task = job?.task
  job = undefined
  await task?.printEnd().catch(() => undefined)
  connection?.client.startHeartbeat()
}

async function lose() {
  const lost = connection
  await link.disconnect().catch(() => undefined)
  lost?.onLost()
}

export const link: PrinterLink = {
  openAdapter: bluetooth.open,

  async search() {
    const found = new Map<string, PrinterDevice>()
    await bluetooth.search(({ deviceId, name }) => {
      if (name) found.set(deviceId, { name, address: deviceId, deviceType: lowEnergy })
    })
    await new Promise((resolve) => setTimeout(resolve, searchTime))
    await bluetooth.stopSearch()
    return [...found.values()]
  },

  async connect({ address }, onLost) {
    await link.disconnect().catch(() => undefined)
    if (!(await bluetooth.open())) throw new Error('Bluetooth is off')
    // iOS connects to a device remembered from an earlier run only after it has been looked up.
    await BleClient.getDevices([address])
    const client = new (await library()).NiimbotCapacitorBleClient()
    try {
      await client.connect({ deviceId: address })
      // A failed handshake doesn't reject; it leaves the model unknown.
      if (!client.getPrintTaskType()) throw new Error('unknown printer')
    } catch (error) {
      client.stopHeartbeat()
      await BleClient.disconnect(address).catch(() => undefined)
      throw error
    }
    connection = { client, onLost }
    client.on('disconnect', () => void (connection?.client === client && lose()))
  },

  async disconnect() {
    const client = connection?.client
    connection = job = undefined
    await client?.disconnect()
  },

  async startJob({ totalCount, density, labelType }) {
    await endJob()
    const client = connectedClient()
    // A heartbeat between two rows would slow the label down.
    client.stopHeartbeat()
    const options = { totalPages: totalCount, density, labelType }
    job = { task: client.abstraction.newPrintTask(client.getPrintTaskType()!, options), left: totalCount }
    try {
      await job.task.printInit()
    } catch (error) {
      await endJob()
      throw error
    }
  },

  async print(bitmap, quantity) {
    const running = job
    if (!running) throw new Error('no job is open')
    let stuck: ReturnType<typeof setTimeout> | undefined
    try {
      const direction = connectedClient().getModelMetadata()?.printDirection
      await running.task.printPage((await library()).ImageEncoder.encodeCanvas(bitmap, direction), quantity)
      await running.task.waitForPageFinished()
      running.left -= quantity
      if (running.left > 0) return
      stuck = setTimeout(lose, finishTime)
      await running.task.waitForFinished()
    } catch (error) {
      await endJob()
      throw error
    } finally {
      clearTimeout(stuck)
    }
    await endJob()
  },
}
