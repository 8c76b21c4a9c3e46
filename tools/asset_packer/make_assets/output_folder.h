// A folder that a build step fills anew each time, touching only what differs.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>

namespace vorn {

using Files = std::map<std::string, std::string, std::less<>>;  // the bytes by name

std::set<std::string> FilesBelow(const std::filesystem::path& folder);  // with links to files
std::string DigestOf(const Files& files);
std::string ReadFile(const std::filesystem::path& file);
void WriteIfDifferent(const std::filesystem::path& file, std::string_view bytes);

class OutputFolder {
 public:
  explicit OutputFolder(std::filesystem::path path) : path_(std::move(path)) {}

  // Each name once: a second time throws.
  void Write(const std::string& file, std::string_view bytes);
  void Link(const std::string& file, const std::filesystem::path& target);

  // What earlier builds have left, except in the folder that another step fills.
  void DeleteTheRest(std::string_view sparedFolder = {});

 private:
  std::filesystem::path Claim(const std::string& file);

  std::filesystem::path path_;
  std::set<std::string> claimed_;
};

}  // namespace vorn
