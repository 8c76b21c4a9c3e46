// An empty folder that ends with its object.
#pragma once

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <system_error>

#include "system/files/folder.h"

namespace vorn {

class TemporaryFolder : public Folder {
 public:
  TemporaryFolder() : Folder(Make()) {}
  ~TemporaryFolder() {
    std::error_code busy;  // a program that was started may still write there
    std::filesystem::remove_all(PathOf(""), busy);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

 private:
  static std::string Make() {
    std::string path = std::filesystem::temp_directory_path() / "ostvale.XXXXXX";
    if (!::mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
    return path;
  }
};

}  // namespace vorn
