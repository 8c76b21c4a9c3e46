// For a developer who wants to see a crash reported.
#pragma once

namespace vorn::CrashReportTrigger {

// Ends the process for lack of memory, without taking any from the others on the machine.
[[noreturn]] void CrashApp() noexcept;

}  // namespace vorn::CrashReportTrigger
