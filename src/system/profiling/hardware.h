// What the operating system tells of the machine, for reports.
#pragma once

#include <cstdint>
#include <string>

namespace vorn::Hardware {

inline constexpr char kDeviceType[] = "Desktop";
inline constexpr char kPlatform[] = "Linux";

std::string ProcessorType();
int32_t ProcessorFrequency();  // [MHz]; 0 if it isn't told
float BatteryLevel();          // from 0 to 1; -1 without one

}  // namespace vorn::Hardware
