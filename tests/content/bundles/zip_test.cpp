/*
 * Packs files in memory, unpacks them within limits on bytes and files, and then checks that
 * damaged or forged archives raise ZipError. The two helpers forge archives by overwriting bytes
 * in place, which leaves the rest of the layout intact.
 */
#include "content/bundles/zip.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

// In the file's own header and in the directory, so that they agree in the lie.
std::string WithStatedSize(std::string archive, uint32_t size) {
  // The unpacked size is at byte 22 of a local header and at byte 24 of a directory entry, low
  // byte first: 900 becomes 84 03 00 00 in hex.
  for (const auto& [mark, offset] : {std::pair{"PK\3\4", 22}, {"PK\1\2", 24}}) {
    for (int i = 0; i < 4; ++i) archive[archive.find(mark) + offset + i] = char(size >> 8 * i);
  }
  return archive;
}

std::string WithAll(std::string archive, std::string_view from, std::string_view to) {
  // Both texts must be equally long, or the offsets in the archive would shift, and the new one
  // must not contain the old, or the loop would not end.
  for (size_t at; (at = archive.find(from)) != std::string::npos;)
    archive.replace(at, to.size(), to);
  return archive;
}

TEST(Zip, GivesBackWhatWasPacked) {
  const ZipFiles files = {{"a/b.xml", std::string(5000, 'x')}, {"empty", ""}, {"ä", {"\0", 1}}};
  // The limits equal the content exactly, 5000 + 0 + 1 bytes in three files, so reaching a limit
  // is still allowed.
  EXPECT_EQ(Unzip(Zip(files), {.maxBytes = 5001, .maxFiles = 3}), files);
  EXPECT_EQ(Unzip(Zip({})), ZipFiles());
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
}

TEST(Zip, RefusesAHostileArchive) {
  const std::string sound = Zip({{"file", std::string(500, 'x')}});
  const std::pair<const char*, std::string> cases[] = {
      {"nothing", ""},
      {"no archive", "<html>Not found</html>"},
      {"cut off", sound.substr(0, sound.size() - 1)},
      {"changed", WithAll(Zip({{"file", "secret"}}), "secret", "public")},
      {"leads up", Zip({{"a/../../x", ""}})},
      {"absolute", Zip({{"/etc/x", ""}})},
      {"backslash", Zip({{"..\\x", ""}})},
      {"twice", WithAll(Zip({{"name1", ""}, {"name2", ""}}), "name2", "name1")},
      {"too large", Zip({{"a", std::string(600, 'x')}, {"b", std::string(401, 'x')}})},
      {"too many", Zip({{"a", ""}, {"b", ""}, {"c", ""}})},
      {"larger than it says", WithStatedSize(sound, 10)},
      {"smaller than it says", WithStatedSize(sound, 900)},
      {"says it is huge", WithStatedSize(sound, 0xfffffff0)},
  };
  for (const auto& [what, archive] : cases) {
    // The byte limit holds for the sum: 600 + 401 is one too many, though either file alone would
    // fit.
    EXPECT_THROW(Unzip(archive, {.maxBytes = 1000, .maxFiles = 2}), ZipError) << what;
  }
}

}  // namespace
}  // namespace vorn
