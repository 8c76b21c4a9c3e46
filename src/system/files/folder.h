// A folder on disk whose files are read and replaced whole: the player's persistent data, the
// resources packaged with the program (a const folder), caches and spools below them.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vorn {

// Names are case-sensitive and may lead into folders below, never out of this one. A bad name and
// whatever the system refuses throw std::system_error.
class Folder {
 public:
  explicit Folder(std::filesystem::path path) : path_(std::move(path)) {}

  std::filesystem::path PathOf(std::string_view name) const;
  Folder Below(std::string_view name) const { return Folder(PathOf(name)); }

  std::optional<std::string> Read(std::string_view name) const;  // none when there is no such file
  std::string ReadRequired(std::string_view name) const;         // a missing file throws as well
  bool Has(std::string_view name) const;
  std::vector<std::string> Names() const;  // of the files right in this folder, sorted

  // Makes missing folders. Whoever reads meanwhile, or after a crash of the program, finds the old
  // bytes or the new ones.
  void Write(std::string_view name, std::string_view bytes);
  // The same also after a power cut. It waits for the disk, some milliseconds.
  void WriteDurably(std::string_view name, std::string_view bytes);

  void Delete(std::string_view name);  // a missing file is fine
  // Renames a file that makes no sense, so that the next one isn't written over it. One that the
  // system doesn't let us read may well make sense, and stays.
  void SetAside(std::string_view name);

 private:
  void Replace(std::string_view name, std::string_view bytes, bool durably);

  std::filesystem::path path_;
};

}  // namespace vorn
