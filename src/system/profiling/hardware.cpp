#include "system/profiling/hardware.h"

#include <cstdlib>
#include <fstream>

#include "foundation/text/split.h"

namespace vorn {
namespace {

// Of the first processor.
std::string ProcessorFact(std::string_view name) {
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);) {
    if (line.starts_with(name)) return std::string(Trim(line.substr(line.find(':') + 1)));
  }
  return {};
}

}  // namespace

std::string Hardware::ProcessorType() {
  return ProcessorFact("model name");
}

int32_t Hardware::ProcessorFrequency() {
  return std::atoi(ProcessorFact("cpu MHz").c_str());
}

float Hardware::BatteryLevel() {
  int percent = 0;
  std::ifstream capacity("/sys/class/power_supply/BAT0/capacity");
  return capacity >> percent ? percent / 100.0f : -1;
}

}  // namespace vorn
