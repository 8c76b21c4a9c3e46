// Speaks the lines of a script with espeak-ng. Each says who speaks its language from there on,
// and with which effects of SoX, or gives a line its name, its language and its words:
//
//   speaker en en+m3 pitch -300 echo 0.8 0.88 6 0.4
//   victory en We brought the dawn!
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace vorn {

// A WAV file of one channel for each line, such as "victory_en". They are made in the folder
// `scratch`, which is deleted afterwards. A wrong line throws AssetError, with its number.
std::map<std::string, std::string> MakeSpeech(std::string_view script, const std::string& fileName,
                                              const std::filesystem::path& scratch);

}  // namespace vorn
