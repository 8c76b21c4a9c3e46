// Counts what a benchmark takes from the heap. It replaces operator new, so a program includes it
// once.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

inline thread_local size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}
