// Takes texts apart that people wrote: white space around the parts is no part of them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace vorn {

// Without the white space at both ends, that of any script included.
std::string_view Trim(std::string_view text);

// "a , b,,c" as "a", "b", "", "c". An empty text has no parts.
std::vector<std::string> SplitByComma(std::string_view text);

}  // namespace vorn
