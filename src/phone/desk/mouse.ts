// Swipes are heard from fingers only; with this the mouse passes for one.
import '@vant/touch-emulator'
