// For a program that builds and drops worlds all the time. The C library would hand a world's
// megabytes back to the system at its end, and the next one would wait for each page anew.
#pragma once

namespace vorn {

// Once, at the program's start. Each thread then keeps up to some tens of megabytes.
void KeepFreedMemory();

}  // namespace vorn
