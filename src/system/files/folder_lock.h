// Keeps other programs out of a folder that two would spoil for one another.
#pragma once

#include <chrono>
#include <filesystem>
#include <string>

#include "system/files/file_descriptor.h"

namespace vorn {

// Held until the descriptor ends, however the program does. Makes the folder if it is missing, for
// its owner's eyes only. Whoever holds it may be about to end, so he gets that long; then it throws
// std::runtime_error with the folder after `otherwise`.
FileDescriptor LockFolder(const std::filesystem::path& folder, const std::string& otherwise,
                          std::chrono::seconds patience = std::chrono::seconds(3));

}  // namespace vorn
