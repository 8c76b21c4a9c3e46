// Many pictures at a glance.
#pragma once

#include <filesystem>

namespace vorn {

// Writes FOLDER-1.png and so on beside the folder, with the pictures in and below it by their
// names.
void WriteContactSheets(const std::filesystem::path& folder);

}  // namespace vorn
