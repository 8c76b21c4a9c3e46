/*
 * Brings a folder on disk in line with what a build step produces and leaves unchanged files
 * untouched. OutputFolder notes a name in `claimed_` whenever Write or Link takes it.
 * DeleteTheRest then removes what nobody has claimed, so it has to come after the last of them.
 */
#include "asset_packer/make_assets/output_folder.h"

#include <fmt/format.h>

#include <stdexcept>

#include "system/digest/md5.h"
#include "system/files/folder.h"

namespace vorn {

namespace fs = std::filesystem;

std::set<std::string> FilesBelow(const fs::path& folder) {
  std::set<std::string> files;
  // A folder that isn't there yet counts as empty, so a first build needs no special case.
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_directory()) files.insert(entry.path().lexically_relative(folder));
  }
  return files;
}

std::string DigestOf(const Files& files) {
  std::string all;
  // The map is sorted by name, so the digest doesn't depend on the order in which files were
  // added.
  for (const auto& [name, bytes] : files) all += fmt::format("{} {}\n", Md5Hex(bytes), name);
  return Md5Hex(all);
}

std::string ReadFile(const fs::path& file) {
  return Folder(fs::absolute(file).parent_path()).ReadRequired(file.filename().string());
}

void WriteIfDifferent(const fs::path& file, std::string_view bytes) {
  Folder folder(fs::absolute(file).parent_path());
  const std::string name = file.filename();
  // A link is written anew even if the bytes behind it are the same.
  if (!fs::is_symlink(file) && folder.Read(name) == bytes) return;
  folder.Write(name, bytes);
  // Whoever builds the game needn't be the one who plays it.
  fs::permissions(file, fs::perms::group_read | fs::perms::others_read, fs::perm_options::add);
}

fs::path OutputFolder::Claim(const std::string& file) {
  if (!claimed_.insert(file).second) throw std::runtime_error(file + ": two files have this name");
  return Folder(path_).PathOf(file);
}

void OutputFolder::Write(const std::string& file, std::string_view bytes) {
  WriteIfDifferent(Claim(file), bytes);
}

void OutputFolder::Link(const std::string& file, const fs::path& target) {
  const fs::path link = Claim(file);
  if (fs::is_symlink(link) && fs::read_symlink(link) == fs::absolute(target)) return;
  fs::create_directories(link.parent_path());
  // create_symlink fails if the name is taken; remove does nothing if it is free.
  fs::remove(link);
  fs::create_symlink(fs::absolute(target), link);
}

void OutputFolder::DeleteTheRest(std::string_view sparedFolder) {
  for (const std::string& file : FilesBelow(path_)) {
    if (claimed_.contains(file) || *fs::path(file).begin() == sparedFolder) continue;
    fs::remove(path_ / file);
    // After "a/b/c.xml" this tries "a/b", then "a", and stops at the first folder that still holds
    // something.
    for (fs::path folder = fs::path(file).parent_path();
         !folder.empty() && fs::is_empty(path_ / folder); folder = folder.parent_path()) {
      fs::remove(path_ / folder);
    }
  }
}

}  // namespace vorn
