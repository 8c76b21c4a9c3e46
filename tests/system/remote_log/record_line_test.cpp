/*
 * Checks the JSON line made of a message and its fields, with strings in the fields cut to a
 * limit.
 */
#include "system/remote_log/record_line.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(RecordLine, CutsLongFieldsByUtf16Units) {
  const LogFields fields = {{"exact", "abcd"},
                            {"long", "abcde"},
                            {"wide", "ab\U0001F600"},
                            {"split", "abc\U0001F600"},
                            {"inner", {{"long", "äöüßé"}, {"number", 12345}}},
                            {"none", nullptr}};
  // The emoji takes two units: after "ab" it just fits into 4, after "abc" it would be split and
  // is dropped whole.
  EXPECT_EQ(
      MakeRecordLine("long message\n\xff", fields, 4),
      "{\"@message\":\"long message\\n\uFFFD\",\"@fields\":{\"exact\":\"abcd\",\"long\":\"abcd\","
      "\"wide\":\"ab\U0001F600\",\"split\":\"abc\",\"inner\":{\"long\":\"äöüß\",\"number\":12345},"
      "\"none\":null}}\n");
}

}  // namespace
}  // namespace vorn
