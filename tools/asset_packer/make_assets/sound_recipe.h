// Makes a sound from its recipe. Each line is a voice: the effects of SoX that make it out of
// silence. The voices are mixed, and a line that begins with "all" works on the mix.
//
//   synth 0.12 sine C5 fade h 0.005 -0 0.1 vol 0.4
//   synth 0.2 sine G5 fade h 0.005 -0 0.18 vol 0.3 pad 0.08   # a little later
//   all lowpass 6000
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace vorn {

// A WAV file of one channel. It is made in the folder `scratch`, which is deleted afterwards.
// A recipe that SoX refuses or that clips throws AssetError, with its line.
std::string MakeSound(std::string_view recipe, const std::string& fileName,
                      const std::filesystem::path& scratch);

}  // namespace vorn
