// Where the tests find files that aren't packaged with the programs.
#pragma once

#include <filesystem>

namespace vorn {

std::filesystem::path SourceTree();        // the repository's top folder
std::filesystem::path ProtobufIncludes();  // has the .proto files that our options import

}  // namespace vorn
