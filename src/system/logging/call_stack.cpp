#include "system/logging/call_stack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>

namespace vorn {

std::string Demangled(const char* symbol) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(symbol, nullptr, nullptr, &status), &std::free);
  return name ? name.get() : symbol;
}

StackTrace CaptureCallStack() {
  std::array<void*, 48> addresses;
  const int count = ::backtrace(addresses.data(), static_cast<int>(addresses.size()));

  StackTrace stack;
  for (int i = 1; i < count; ++i) {  // without this function
    StackFrame& frame = stack.emplace_back();
    const char* address = static_cast<const char*>(addresses[static_cast<size_t>(i)]);
    Dl_info info{};
    if (::dladdr(address, &info) == 0) continue;
    if (info.dli_sname) frame.method = Demangled(info.dli_sname);
    const void* start = info.dli_sname ? info.dli_saddr : info.dli_fbase;
    frame.codeOffset = address - static_cast<const char*>(start);
  }
  return stack;
}

}  // namespace vorn
