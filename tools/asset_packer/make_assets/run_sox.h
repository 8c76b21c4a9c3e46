// Runs the programs that make sounds.
#pragma once

#include <string>
#include <vector>

namespace vorn {

class Folder;

// Both throw a Mistake with what the program has said, if it fails. `scratch` is for that text.
void RunProgram(const std::vector<std::string>& command, const Folder& scratch);
// Clipping counts as a failure.
void RunSox(const std::vector<std::string>& arguments, const Folder& scratch);

}  // namespace vorn
