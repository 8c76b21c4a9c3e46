/*
 * Checks that ProtobufPersistence keeps each environment's records apart in a folder, and that a
 * failed load or save ends in a warning instead of an exception.
 */
#include "records/item_store.h"

#include <gtest/gtest.h>

#include "foundation/codec/hex_bytes.h"
#include "foundation/logging/captured_log.h"
#include "records/config/values.h"
#include "records/record.h"
#include "system/files/temporary_folder.h"

namespace veskel {
namespace {

using vorn::config::Resource;
using vorn::config::ResourceType;

TEST(ProtobufPersistence, KeepsRecordsOfEachEnvironment) {
  vorn::TemporaryFolder folder;
  vorn::CapturedLog log;
  ProtobufPersistence live(folder, "live");
  // A file that doesn't exist is no failure: the log is still empty at the end of the test.
  EXPECT_EQ(live.Load<Resource>("Gold.bytes"), std::nullopt);
  live.Save(Resource{ResourceType::Gold, 5}, "Gold.bytes");

  EXPECT_EQ(ProtobufPersistence(folder, "test").Load<Resource>("Gold.bytes"), std::nullopt);
  // A new object has to find the record on disk, not in the memory of the one that saved it.
  const auto stored = ProtobufPersistence(folder, "live").Load<Resource>("Gold.bytes");
  ASSERT_TRUE(stored);
  EXPECT_TRUE(Equal(*stored, Resource{ResourceType::Gold, 5}));
  live.Delete("Gold.bytes");
  EXPECT_FALSE(live.HasFile("Gold.bytes"));
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

TEST(ProtobufPersistence, LogsWhatFails) {
  vorn::TemporaryFolder folder;
  vorn::CapturedLog log;
  ProtobufPersistence store(folder, "live");
  const std::string load = "Warn persist: Failed to load Resource from " +
                           folder.PathOf("live/Gold.bytes").string() + " : ";
  // The first has a text where field 1 must be a number. The second begins with a good field, then
  // an unknown text claims five bytes and has one; the part already read is not returned.
  for (const char* damaged : {"0A 01 01", "08 01 1A 05 61"}) {
    folder.Write("live/Gold.bytes", FromHex(damaged));
    EXPECT_EQ(store.Load<Resource>("Gold.bytes"), std::nullopt);
  }
  // A plain file now stands where the save below needs a folder.
  folder.Write("live/Gold.bytes", "");
  store.Save(Resource(), "Gold.bytes/below");
  const auto lines = log.Lines();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(lines[0], load + "bad wire");
  EXPECT_EQ(lines[1], load + "end of data");
  // The rest of the line is left open, as only the beginning is fixed here.
  EXPECT_TRUE(lines[2].starts_with("Warn persist: Failed to save Resource to Gold.bytes/below : "));
}

}  // namespace
}  // namespace veskel
