// The journeys of the tests, as places from which a game at random may go on.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

namespace vorn {

// One of the folder's, of those that suit him, or the file itself.
std::filesystem::path ChooseJourney(const std::filesystem::path& fileOrFolder, uint32_t seed);

// Its steps one after another, with those that are repeated, but without its pictures.
std::vector<std::string> ReadJourney(const std::filesystem::path& file);

}  // namespace vorn
