// For a program whose many threads each allocate a little. The C library would give every one of
// them a heap of its own, in which what is freed serves nobody else: some 100 MB in the game.
#pragma once

namespace vorn {

void ShareFreedMemory();  // once, at the program's start

// To the system, from between what is still used. It takes tens of milliseconds.
void ReturnFreedMemory();

}  // namespace vorn
