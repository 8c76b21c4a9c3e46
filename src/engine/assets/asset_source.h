// Where the files of assets come from: a folder, a bundle, a test's texts.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "system/files/folder.h"

namespace vorn {

class AssetSource {
 public:
  virtual ~AssetSource() = default;

  // "ui/parts/button.xml"; nothing if it has no such file.
  virtual std::optional<std::string> Read(std::string_view file) const = 0;
};

class AssetFolder : public AssetSource {
 public:
  explicit AssetFolder(Folder folder) : folder_(std::move(folder)) {}

  std::optional<std::string> Read(std::string_view file) const override {
    return folder_.Read(file);
  }

 private:
  Folder folder_;
};

}  // namespace vorn
