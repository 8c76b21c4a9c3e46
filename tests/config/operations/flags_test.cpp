/*
 * Checks that flags and avatars are drawn repeatably: a seed or player id leads to a fixed row of
 * the config tables. Two builders make small configs, GameData takes them over, and the tests
 * compare the drawn ids with values worked out by hand. The order of the builders' rows matters,
 * since the draws count through them.
 */
#include "config/operations/flags.h"

#include <gtest/gtest.h>

#include "config/game_data.h"

namespace vorn {
namespace {

config::GameConfig ConfigWithFlags(int emblems, int colours) {
  config::GameConfig config;
  config.emblems.resize(emblems);
  config.flagColours.resize(colours);
  for (int i = 0; i < emblems; ++i) config.emblems[i].id = "emblem" + std::to_string(i);
  for (int i = 0; i < colours; ++i) config.flagColours[i].id = "colour" + std::to_string(i);
  return config;
}

// The seed is used up like a number with mixed digits: 123 % 4 gives emblem 3 and leaves 30, 30 %
// 10 gives background 0 and leaves 3 for the foreground. The sign doesn't count, even for
// INT32_MIN, whose magnitude of 2147483648 doesn't fit an int32_t: it gives 0, then 2, then 1.
TEST(Flags, DrawsAllianceFlagFromTheSeed) {
  const GameData data(ConfigWithFlags(4, 10));
  struct Case {
    int32_t seed;
    const char *emblem, *background, *foreground;
  };
  for (const Case& c :
       {Case{123, "emblem3", "colour0", "colour3"}, Case{-123, "emblem3", "colour0", "colour3"},
        Case{INT32_MIN, "emblem0", "colour2", "colour1"}}) {
    const config::AllianceFlag flag = RandomAllianceFlag(data, c.seed);
    EXPECT_EQ(flag.emblem_id, c.emblem);
    EXPECT_EQ(flag.background_id, c.background);
    EXPECT_EQ(flag.foreground_id, c.foreground);
    EXPECT_EQ(flag.emblem(), data.GetEmblemById(c.emblem));
  }
  // A table of one takes nothing from the seed.
  EXPECT_EQ(RandomAllianceFlag(GameData(ConfigWithFlags(1, 10)), 7).background_id, "colour7");
  EXPECT_EQ(RandomAllianceFlag(GameData(), 7).emblem_id, "");
}

config::GameConfig ConfigWithAvatars() {
  config::GameConfig config;
  config.factionConfigs.resize(2);
  config.factionConfigs[0].id = "sun";
  config.factionConfigs[1].id = "moon";
  config.troopIdentities.resize(1);
  config.troopIdentities[0].id = "knight";
  struct Row {
    const char *id, *faction;
    bool hidden, female;
  };
  for (const Row& row :
       {Row{"hidden", "sun", true, false}, Row{"neutral", "", false, false},
        Row{"sun-1", "sun", false, true}, Row{"moon-1", "moon", false, false},
        Row{"sun-earned", "sun", false, false}, Row{"sun-2", "sun", false, false}}) {
    config::AvatarTemplate& avatar = config.avatars.emplace_back();
    avatar.id = row.id;
    avatar.faction_id = row.faction;
    avatar.hidden = row.hidden;
    avatar.female = row.female;
    avatar.troopIdentity_id = "knight";
  }
  // Index 4 is sun-earned. The requirement keeps it out of the free draw, but it still counts
  // among the visible ones.
  config.avatars[4].requirements_id = {"level-10"};
  return config;
}

// The magnitude of the hash modulo the five visible rows is the pick: 3105 % 5 = 0 is neutral,
// 493567632 % 5 = 2 is moon-1.
TEST(Flags, DrawsAvatarFromThePlayerId) {
  const GameData data(ConfigWithAvatars());
  // Five are not hidden. "ab" hashes to 3105, "player1" to -493567632 and the smiley, which is two
  // UTF-16 units, to 1772899.
  EXPECT_EQ(RandomPersonalFlag(data, 1).avatar_id, "sun-1");
  EXPECT_EQ(RandomAvatarId(data, "ab"), "neutral");
  EXPECT_EQ(RandomAvatarId(data, "player1"), "moon-1");
  EXPECT_EQ(RandomAvatarId(data, "\U0001F600"), "sun-2");
  EXPECT_NE(RandomAvatarId(data, ""), "");
  EXPECT_EQ(RandomAvatarId(GameData(), "ab"), "");
}

// Just sun-1 and sun-2 are free and of this faction, so 97 % 2 = 1 gives sun-2 and 98 % 2 = 0
// gives sun-1.
TEST(Flags, DrawsFreeAvatarOfTheFaction) {
  const GameData data(ConfigWithAvatars());
  const config::FactionConfig& sun = data.factionConfigs[0];
  // "a" hashes to 97, "b" to 98.
  EXPECT_EQ(RandomPersonalFlagForFaction(data, "a", sun).avatar_id, "sun-2");
  EXPECT_EQ(RandomPersonalFlagForFaction(data, "b", sun).avatar_id, "sun-1");
  // The last argument decides whether an avatar of no faction will do.
  EXPECT_TRUE(IsAvatarAvailable(*data.GetAvatarById("neutral"), sun, true));
  EXPECT_FALSE(IsAvatarAvailable(*data.GetAvatarById("neutral"), sun, false));
  EXPECT_FALSE(IsAvatarAvailable(*data.GetAvatarById("moon-1"), sun, true));
  EXPECT_FALSE(IsAvatarAvailable(*data.GetAvatarById("hidden"), sun, true));
}

TEST(Flags, AvatarTellsTheGender) {
  const GameData data(ConfigWithAvatars());
  config::PersonalFlag flag;
  EXPECT_FALSE(IsFemale(data, nullptr, ""));
  EXPECT_TRUE(IsFemale(data, nullptr, "e")) << "101 picks sun-1";
  // A flag without an avatar id counts like no flag: the player id decides again.
  EXPECT_TRUE(IsFemale(data, &flag, "e"));
  flag.avatar_id = "moon-1";
  EXPECT_FALSE(IsFemale(data, &flag, "e")) << "the chosen avatar counts first";
  flag.avatar_id = "sun-1";
  EXPECT_TRUE(IsFemale(data, &flag, ""));
}

}  // namespace
}  // namespace vorn
