/*
 * Checks that the bundle cache stays within its size by deleting what was used least recently, and
 * that names shaped like paths and different versions are told apart.
 */
#include "content/bundles/bundle_files.h"

#include <gtest/gtest.h>

#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

TEST(BundleFiles, MakeRoomByDeletingWhatWasNotUsedForLongest) {
  const TemporaryFolder folder;
  BundleFiles files(folder, /*maxBytes=*/10);
  files.Write("https://host/../../old", 2, "1234");
  files.Write("used", 2, "5678");
  for (const std::string& name : folder.Names()) {
    const auto path = folder.PathOf(name);
    // Moved back an hour so that the read below clearly makes "used" the newer one; 8 bytes and 3
    // more exceed the limit of 10.
    last_write_time(path, last_write_time(path) - std::chrono::hours(1));
  }
  EXPECT_EQ(files.Read("used", 2), "5678");
  EXPECT_FALSE(files.Has("used", 3));

  files.Write("new", 2, "901");
  EXPECT_FALSE(files.Has("https://host/../../old", 2));
  EXPECT_TRUE(files.Has("used", 2));
  EXPECT_TRUE(files.Has("new", 2));
}

}  // namespace
}  // namespace vorn
