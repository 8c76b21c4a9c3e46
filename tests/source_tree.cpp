#include "source_tree.h"

namespace vorn {

std::filesystem::path SourceTree() {
  return SOURCE_DIR;
}

std::filesystem::path ProtobufIncludes() {
  return PROTOBUF_INCLUDE_DIR;
}

}  // namespace vorn
