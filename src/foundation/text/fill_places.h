// For the texts whose marks are numbers instead of names: "{0} of {1}".
#pragma once

#include <string>
#include <vector>

namespace vorn {

// The first value takes the place of "{0}", and so on.
std::string FillPlaces(std::string text, const std::vector<std::string>& values);

}  // namespace vorn
