/*
 * Checks which key=value pairs are read out of a free text and added to the fields of a log
 * record.
 */
#include "system/remote_log/message_parameters.h"

#include <gtest/gtest.h>

#include <string>

namespace vorn {
namespace {

TEST(MessageParameters, AreFoundInAnyText) {
  const std::string brackets(100'000, '(');
  const struct {
    std::string message;
    std::string fields;
  } cases[] = {
      {"", ""},
      {"battle=12 base = [a b] x=", R"(,"battle":"12","base":"[a b]")"},
      {"list=[1 2", R"(,"list":"[1")"},
      {"a=(b [c ) d] e) f", R"-(,"a":"(b [c ) d] e)")-"},
      {"a=(b [c ) d] e", R"(,"a":"(b")"},
      {"level=2 a=1 a=2", R"(,"a":"1")"},
      {"player_id: =5 odd_=6 =7 url?q=8", R"(,"id":"5","q":"8")"},
      {"größe=3", R"(,"größe":"3")"},
      {"a=" + brackets, ",\"a\":\"" + brackets + "\""},
  };
  // With level already set, level=2 is ignored, and a=1 wins over a=2. A closed bracket keeps its
  // blanks, as in [a b]; an unclosed one ends at the blank, so [1 2 gives [1.
  for (const auto& c : cases) {
    LogFields fields = {{"level", 1}};
    ExtractExtraParameters(fields, c.message);
    EXPECT_EQ(fields.dump(), R"({"level":1)" + c.fields + "}") << c.message;
  }
}

}  // namespace
}  // namespace vorn
