#include "records/record.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "foundation/codec/hex_bytes.h"
#include "foundation/codec/proto_output.h"
#include "foundation/codec/wire_error.h"
#include "records/all_types.h"
#include "records/config/game.h"
#include "records/net/envelope.h"
#include "records/net/user.h"

namespace veskel {
namespace {

using namespace vorn::config;

const RecordType& FindType(std::string_view name) {
  return **std::ranges::find(AllRecordTypes(), name, &RecordType::name);
}

// Reads the bytes as a record of that type, or of the kind that they hold.
struct Reading {
  std::string json;   // or the error
  std::string bytes;  // as written again

  Reading(std::string_view typeName, std::string_view hex) {
    const std::string input = FromHex(hex);
    try {
      const RecordType& named = FindType(typeName);
      const RecordType& type = named.IsFamily() ? ChooseKind(named, input) : named;
      void* const record = CreateRecord(type);
      const auto destroy = [&](void* it) { DestroyRecord(type, it); };
      const std::unique_ptr<void, decltype(destroy)> owner(record, destroy);
      bool truncated = false;
      ReadRecord(type, record, input, &truncated);
      json = RecordToJson(type, record);
      if (truncated) json += " truncated";
      bytes = ToHex(WriteRecord(type, record));
    } catch (const WireError& error) {
      json = error.what();
    }
  }
};

TEST(Record, ReadsOrSaysWhyNot) {
  struct Case {
    const char* type;
    const char* bytes;
    const char* json;
    const char* written = nullptr;  // when it differs from what was read
  };
  const Case cases[] = {
      // Defaults, and what is written in spite of them.
      {"Resource", "", "{}"},
      {"Resource", "08 00 10 00", "{}", ""},
      {"Duration", "", "{}", "08 00 10 00"},
      {"CombinerLevelTemplate", "", "{}", "0A 00 12 00"},
      {"TroopStoryElement", "0A 00 28 00", R"({"allowAlternateFaction":false})"},
      {"TroopStoryElement", "0A 00 28 01", "{}", "0A 00"},
      {"MavelAsset", "", "{}", "1A 05 65 78 74 72 61"},
      {"MavelAsset", "1A 00", R"({"bundle_id":""})", ""},
      {"DodgeProjectileEffect", "", "{}"},
      {"DodgeProjectileEffect", "1A 00", R"({"animation":""})"},
      {"FloatRange", "0D 00 00 00 80", "{}", ""},

      // Numbers.
      {"Resource", "08 03 10 03", R"({"type":"Stones","amount":-2})"},
      {"Resource", "08 E7 07", R"({"type":999})"},
      {"Resource", "08 FF FF FF FF FF FF FF FF FF 01", "number overflow"},
      {"Resource", "10 01 10 04", R"({"amount":2})", "10 04"},
      {"Resource", "0A 01 01", "bad wire"},
      {"TroopStoryElement", "28 02", "Unexpected boolean value"},

      // Lists: one run, each element in its own width; never packed; a later run counts.
      {"VillagerPathNode", "0A 00 32 01 61 32 00 32 01 62", R"({"links_id":["a","","b"]})"},
      {"VillagerPathNode", "32 01 61 0A 00 32 01 62", R"({"links_id":["b"]})", "0A 00 32 01 62"},
      {"ActionGroup", "20 01 25 02 00 00 00 20 03", R"({"abGroups":[1,2,3]})",
       "0A 00 20 01 20 02 20 03"},
      {"ActionGroup", "22 03 01 02 03", "bad wire"},

      // Nested records: the last one counts. Absent fields and unknown ones do no harm.
      {"ResourceRequirement", "2A 06 0A 04 08 01 10 04",
       R"({"_type":"ResourceRequirement","resource":{"type":"Platinum","amount":2}})"},
      {"ResourceRequirement", "2A 08 0A 02 08 01 0A 02 10 04",
       R"({"_type":"ResourceRequirement","resource":{"amount":2}})", "2A 04 0A 02 10 04"},
      {"Resource",
       "08 01 1B 23 2A 01 61 24 1C 35 00 00 00 00 10 04 3A 01 61 41 01 02 03 04 05 06 07 08",
       R"({"type":"Platinum","amount":2})", "08 01 10 04"},
      {"PlayerLevel", "23 0D 00 00 80 3F 24",
       R"({"levelupRewards":[{"_type":"BaseReward","weight":1}]})", "22 05 0D 00 00 80 3F"},

      // The fields of a base have numbers of their own; several blocks add up.
      {"BuildingTemplate", "0A 01 61 12 02 28 02 28 04", R"({"id":"a","level":1,"height":2})",
       "0A 01 61 12 02 28 02 28 04 A2 01 07 64 65 66 61 75 6C 74"},
      {"CombinerLevelTemplate", "12 02 28 02 12 02 08 02", R"({"hp":1,"level":1})",
       "0A 00 12 04 08 02 28 02"},

      // Kinds: the first one's number decides, wherever it stands.
      {"FlightPathTemplate", "0A 01 61", R"({"_type":"FlightPathTemplate","id":"a"})"},
      {"FlightPathTemplate", "0A 01 61 8A 05 00", R"({"_type":"FlightPathRocket","id":"a"})"},
      {"FlightPathTemplate", "8A 05 05 0D 00 00 80 3F 0A 01 61",
       R"({"_type":"FlightPathRocket","id":"a","peakHeight":1})",
       "0A 01 61 8A 05 05 0D 00 00 80 3F"},
      // The block of a second kind is read by the numbers of the base.
      {"DragPoint", "0A 00 12 00", R"({"_type":"UIHighlightDragPoint"})", "0A 00"},
      {"RequirementTemplate", "22 00 2A 03 0A 01 61",
       R"({"_type":"CastleLevelRequirement","id":"a"})", "0A 01 61 22 00"},

      // Data that ends early. Only an unknown text at the top level leaves what came before it.
      {"Resource", "08 01 1A 05 61", R"({"type":"Platinum"} truncated)", "08 01"},
      {"ResourceRequirement", "2A 05 0A 03 1A 05 61", "Sub-message not read correctly"},
      {"ResourceRequirement", "2A 7F 0A 00", "Sub-message not read correctly"},
      {"ResourceRequirement", "2A FF FF FF FF 0F 0A 00", "Sub-message not read correctly"},
      {"PlayerLevel", "22 00 22 05 0D 00", "Sub-message not read correctly"},
      {"PlayerLevel", "23 0D 00 00 80 3F", "Sub-message not read correctly"},
      {"VillagerPathNode", "32 01 61 32 05", "end of data"},
  };
  for (const Case& test : cases) {
    const Reading reading(test.type, test.bytes);
    EXPECT_EQ(reading.json, test.json) << test.type << " " << test.bytes;
    if (reading.json.starts_with("{")) {
      EXPECT_EQ(reading.bytes, test.written ? test.written : test.bytes) << test.type;
    }
  }
}

// Every record of this type can hold more of its own.
std::string Nested(int depth) {
  ProtoOutput out;
  for (int i = 0; i < depth; ++i) out.CloseBlock(8, 0);
  return out.GetBytes();
}

TEST(Record, NestsOnlySoDeep) {
  const std::string deepest = Nested(ProtoInput::kMaxDepth + 1);  // of which the last is empty
  EXPECT_EQ(ToBytes(FromBytes<EntityStat>(deepest)), deepest);
  EXPECT_EQ(ToBytes(FromBytes<EntityStat>(Nested(ProtoInput::kMaxDepth + 5))), deepest);
  // Unknown groups count as well, wherever they begin.
  const std::string groups(60, '\x63');
  EXPECT_THROW(FromBytes<EntityStat>(groups + std::string(60, '\x63')), WireError);
}

// A number stands where a record's first field was the text "x".
std::string WithDamagedX(std::string bytes) {
  const std::string id = "\x0A\x01x", number = "\x08\x80\x01";
  for (size_t at = 0; (at = bytes.find(id, at)) != std::string::npos;) bytes.replace(at, 3, number);
  return bytes;
}

std::set<std::string> ReadReplyInPart(vorn::commands::BatchResp& reply, std::string_view bytes) {
  return ReadRecordInPart(vorn::commands::BatchResp::kType, &reply, bytes,
                          /*isNeeded=*/[](std::string_view place) { return place.empty(); });
}

// A database with a gap would be taken for the whole one.
TEST(Record, IsReadWithoutTheRecordsThatAreDamagedAndTheirDatabases) {
  vorn::commands::BatchResp reply;
  for (const char* id : {"a", "x", "c"}) reply.onlineNotifications.emplace_back().id = id;
  reply.liveConfig.Ensure().pointsEvents.emplace_back().id = "x";
  const std::string bytes = WithDamagedX(ToBytes(reply));
  EXPECT_THROW(FromBytes<vorn::commands::BatchResp>(bytes), WireError);

  vorn::commands::BatchResp read;
  const std::set<std::string> leftOut = ReadReplyInPart(read, bytes);
  EXPECT_EQ(leftOut, (std::set<std::string>{"liveConfig.", "onlineNotifications."}));
  ASSERT_EQ(read.onlineNotifications.size(), 2u);
  EXPECT_EQ(read.onlineNotifications[1].id, "c");
  EXPECT_FALSE(read.liveConfig);
}

// To leave out each by itself would take long. But the reply around it is also somebody else's.
TEST(Record, WithVeryMuchDamageIsLeftOutAsAWhole) {
  constexpr int kVeryMany = 2000;
  vorn::commands::BatchResp reply;
  for (const int damaged : {2, kVeryMany}) {
    ShowReplayAction action;
    action.attackerClide = "x";
    reply.onlineNotifications.emplace_back().chat.Ensure().actions.assign(damaged, action);
  }
  for (int i = 0; i < kVeryMany; ++i) reply.onlineNotifications.emplace_back().id = "x";
  reply.onlineNotifications.emplace_back().id = "whole";

  WorldWaitAction part;  // each with little damage
  part.actions = {reply.onlineNotifications[0].chat->actions[0]};
  reply.onlineNotifications.emplace_back().chat.Ensure().actions.assign(kVeryMany, part);

  vorn::commands::BatchResp read;
  ReadReplyInPart(read, WithDamagedX(ToBytes(reply)));
  ASSERT_EQ(read.onlineNotifications.size(), 4u);
  EXPECT_TRUE(read.onlineNotifications[0].chat);
  EXPECT_FALSE(read.onlineNotifications[1].chat);
  EXPECT_EQ(read.onlineNotifications[2].id, "whole");
  EXPECT_FALSE(read.onlineNotifications[3].chat);
}

// Each two bytes ask for a record of more than a thousand.
TEST(Record, TakesNoMemoryOutOfProportion) {
  std::string bytes;
  for (int i = 0; i < 100'000; ++i) bytes += FromHex("1A 00");
  EXPECT_THROW(FromBytes<GameConfig>(bytes), WireError);
}

TEST(Record, WritesAnEmptyBoxAsAnEmptyRecord) {
  PlayerLevel level;
  level.levelupRewards.resize(1);
  EXPECT_EQ(ToJson(level), R"({"levelupRewards":[null]})");
  EXPECT_EQ(ToHex(ToBytes(level)), "22 00");
}

TEST(Record, ShowsNoSecrets) {
  vorn::userservice::ReqLogin login;
  login.key = "a-token";
  login.pelno = "a-password";
  login.os = "linux";
  EXPECT_EQ(ToJson(login), R"({"os":"linux"})");
}

// A reward of each storage: in a box, in a list, and with texts too long to lie in the record.
PlayerLevel LevelWithRewards() {
  CurrencyReward reward;
  reward.message = "a text that is longer than any string holds in place";
  reward.resource = Resource{ResourceType::Platinum, 5};
  PlayerLevel level;
  level.id = "1";
  level.levelupRewards = {reward, BaseReward()};
  level.extensions = {{"key", "value"}};
  return level;
}

TEST(Record, CopiesDeeply) {
  const PlayerLevel level = LevelWithRewards();
  const std::string before = ToBytes(level);
  PlayerLevel copy = level;
  EXPECT_TRUE(Equal(copy, level));
  auto* reward = As<CurrencyReward>(copy.levelupRewards[0].get());
  ASSERT_TRUE(reward);
  reward->message.back() = '!';
  reward->resource->amount = 6;
  copy.levelupRewards.pop_back();
  copy.extensions[0].value = "other";
  EXPECT_EQ(ToBytes(level), before);
  EXPECT_FALSE(Equal(copy, level));
}

}  // namespace
}  // namespace veskel
