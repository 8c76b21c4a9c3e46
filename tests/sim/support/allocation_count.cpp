/*
 * Replaces the global operator new and delete with versions on malloc and free that count
 * allocations for each thread, so a test can compare two readings.
 */
#include "sim/support/allocation_count.h"

#include <cstdlib>
#include <new>

namespace {

thread_local size_t allocations = 0;

}  // namespace

size_t vorn::AllocationCount() {
  return allocations;
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
void* operator new(size_t size) {
  // The nothrow form does the counting, so a call counts once.
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}
