// The app as the tests use it: with one page more, on which the page framework itself can be tried.
import './playground'
import './toasts'
import '../../src/main'
