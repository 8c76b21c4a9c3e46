// MD5, by which two sides tell whether they have the same data. It proves nothing against a cheat.
#pragma once

#include <string>
#include <string_view>

namespace vorn {

// 32 lower-case hexadecimal digits.
std::string Md5Hex(std::string_view bytes);

}  // namespace vorn
