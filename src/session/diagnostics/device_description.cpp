/*
 * Gathers what is known of the hardware, the system and the graphics into one plain record, and
 * formats part of it for reports. Read takes a snapshot, so graphics facts that become available
 * later need another call.
 */
#include "session/diagnostics/device_description.h"

#include <fmt/format.h>

#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"
#include "system/device/device_info.h"
#include "system/memory/system_memory.h"
#include "system/profiling/hardware.h"

namespace vorn {

DeviceDescription DeviceDescription::Read() {
  const Gpu* gpu = Service<Drawing>().Device();
  // Without a graphics device, default facts stand in, and the fields below need no test of their
  // own.
  const Gpu::Facts graphics = gpu ? gpu->Describe() : Gpu::Facts();
  // The name is what the login calls the device: the host's own would tell who the player is.
  return {.type = Hardware::kDeviceType,
          .platform = Hardware::kPlatform,
          .model = DeviceModel(),
          .name = OperatingSystem(),
          .os = OperatingSystem(),
          .processorType = Hardware::ProcessorType(),
          .graphicsName = graphics.name,
          .graphicsVendor = graphics.vendor,
          .graphicsVersion = graphics.version,
          .memoryMb = SystemMemory::TotalMemory()};
}

std::string DeviceDescription::Header() const {
  // Each line ends in a line break, so a report can append its next text directly. After Read, the
  // name and OS lines show the same value.
  return fmt::format("Device Type: {}\nDevice Model: {}\nDevice Name: {}\nDevice OS: {}\n", type,
                     model, name, os);
}

}  // namespace vorn
