/*
 * Packs a map of names and bytes into a zip archive in memory, and unpacks one, through libzip.
 * Both ways wrap bytes in a source and open an archive on it. Packing adds the files, closes the
 * archive, which writes it into the source, and reads that back. Unpacking checks the count first,
 * then the name and stated size of each entry before it reads the entry. Most failures of the
 * library come out as ZipError, by way of Require.
 */
#include "content/bundles/zip.h"

#include <fmt/format.h>
#include <zip.h>
#include <zlib.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <memory>

#include "foundation/collections/lists.h"
#include "foundation/text/utf8.h"

namespace vorn {
namespace {

using ZipSource = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using OpenZip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// The source does not copy the bytes, so they must outlive it.
ZipSource SourceOf(std::string_view bytes) {
  ZipSource source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr),
                   zip_source_free);
  if (!source) throw std::bad_alloc();
  return source;
}

OpenZip Open(const ZipSource& source, int flags) {
  zip_error_t error;
  zip_error_init(&error);
  OpenZip zip(zip_open_from_source(source.get(), flags, &error), zip_discard);
  // Copied before the error is cleaned up, since the text may belong to it.
  const std::string reason = zip_error_strerror(&error);
  zip_error_fini(&error);
  if (!zip) throw ZipError(reason);
  zip_source_keep(source.get());  // the archive has taken one hold for itself
  return zip;
}

void Require(bool succeeded, const OpenZip& zip) {
  if (!succeeded) throw ZipError(zip_strerror(zip.get()));
}

// The format keeps local time, so this is the same in the file in every time zone.
time_t FixedLocalTime() {
  // Years count from 1900 and months from 0, so this is noon on 1 January 2000; -1 lets mktime
  // find out whether summer time applies.
  std::tm noon{.tm_hour = 12, .tm_mday = 1, .tm_year = 100, .tm_isdst = -1};
  return std::mktime(&noon);
}

std::string ReadAll(const ZipSource& source) {
  zip_stat_t stat;
  if (zip_source_stat(source.get(), &stat) != 0 || zip_source_open(source.get()) != 0) {
    throw ZipError(zip_error_strerror(zip_source_error(source.get())));
  }
  std::string bytes(stat.size, '\0');
  zip_source_read(source.get(), bytes.data(), bytes.size());
  zip_source_close(source.get());
  return bytes;
}

// Refuses "/a" and "a/../b". A backslash separates folders on some platforms and is a plain
// character on others, so it is refused everywhere.
bool StaysInItsFolder(const std::string& name) {
  const std::filesystem::path path(name);
  return !name.empty() && path.is_relative() && !Contains(path, "..") && !Contains(name, '\\');
}

// Reads on past the stated size: that finds a longer file, and has the library compare the CRC.
std::string ReadEntry(const OpenZip& zip, const zip_stat_t& entry) {
  const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(
      zip_fopen_index(zip.get(), entry.index, 0), zip_fclose);
  Require(file != nullptr, zip);
  std::string bytes(entry.size, '\0');
  char more = 0;
  // The second read must give 0: 1 means that more bytes follow, and -1 is an error such as a
  // wrong CRC.
  if (zip_fread(file.get(), bytes.data(), bytes.size()) != static_cast<zip_int64_t>(bytes.size()) ||
      zip_fread(file.get(), &more, 1) != 0) {
    throw ZipError("Damaged file in the archive: " + WithoutControlCharacters(entry.name));
  }
  return bytes;
}

}  // namespace

// Equal input gives equal bytes because the map yields its files in the order of their names and
// each gets the same time.
std::string Zip(const ZipFiles& files) {
  const ZipSource target = SourceOf({});
  OpenZip zip = Open(target, ZIP_TRUNCATE);
  // The library writes nothing for no files: this is the record that ends an archive.
  if (files.empty()) return std::string("PK\5\6").append(18, '\0');

  for (const auto& [name, bytes] : files) {
    ZipSource source = SourceOf(bytes);
    const zip_int64_t index = zip_file_add(zip.get(), name.c_str(), source.get(), ZIP_FL_ENC_UTF_8);
    Require(index >= 0, zip);
    // A successful zip_file_add has taken the source over. After a failed one it is still ours, so
    // Require comes first.
    source.release();
    Require(zip_file_set_mtime(zip.get(), index, FixedLocalTime(), 0) == 0, zip);
  }
  // The files' bytes are read here, not when they are added. A successful close frees the archive,
  // hence the release; after a failure `zip` still discards it.
  Require(zip_close(zip.get()) == 0, zip);
  zip.release();
  return ReadAll(target);
}

ZipFiles Unzip(std::string_view archive, const ZipLimits& limits) {
  if (archive.empty()) throw ZipError("Not a zip archive");
  const ZipSource source = SourceOf(archive);
  const OpenZip zip = Open(source, ZIP_RDONLY | ZIP_CHECKCONS);
  const auto count = static_cast<size_t>(zip_get_num_entries(zip.get(), 0));
  if (count > limits.maxFiles) throw ZipError(fmt::format("More than {} files", limits.maxFiles));

  ZipFiles files;
  // What is left of the limit. With a limit of 100, a file of 60 leaves 40, and a next one of 50
  // is refused before memory is taken for it. Counting down also keeps the sum from overflowing.
  size_t room = limits.maxBytes;
  for (size_t index = 0; index < count; ++index) {
    zip_stat_t entry;
    Require(zip_stat_index(zip.get(), index, 0, &entry) == 0, zip);
    if (!StaysInItsFolder(entry.name) || files.contains(entry.name)) {
      throw ZipError("Bad name in the archive: " + WithoutControlCharacters(entry.name));
    }
    if (entry.size > room) {
      throw ZipError(fmt::format("Larger than {} bytes when unpacked", limits.maxBytes));
    }
    room -= entry.size;
    files.emplace(entry.name, ReadEntry(zip, entry));
  }
  return files;
}

uint32_t Crc32(std::string_view bytes) {
  return crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
}

}  // namespace vorn
