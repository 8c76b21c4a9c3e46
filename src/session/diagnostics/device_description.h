// The device, as log records and reports describe it.
#pragma once

#include <cstdint>
#include <string>

namespace vorn {

struct DeviceDescription {
  static DeviceDescription Read();

  // Its lines in a report that a person reads.
  std::string Header() const;

  std::string type, platform, model, name, os, processorType;
  std::string graphicsName, graphicsVendor, graphicsVersion;  // empty while nothing is drawn
  int32_t memoryMb = 0;
};

}  // namespace vorn
