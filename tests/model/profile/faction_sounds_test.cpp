/*
 * Checks which sounds follow from a player's faction: the home ambiance, heard through the start
 * and stop events, and the lists of sound banks and voices. The second test builds its own small
 * configuration and takes one player from having no faction to having an unlocked troop of the
 * rival.
 */
#include "model/profile/faction_sounds.h"

#include <gtest/gtest.h>

#include "config/entities/small_config.h"
#include "model/army/troops/demo_army.h"
#include "model/profile/player_env.h"

namespace vorn {
namespace {

TEST(FactionSounds, TheAmbianceIsThatOfTheUsersFaction) {
  DemoArmy army;
  std::string heard;
  const Subscription starts =
      army.context.events.sound.Subscribe([&](const std::string& id) { heard += "+" + id; });
  const Subscription stops =
      army.context.events.soundStop.Subscribe([&](const std::string& id) { heard += "-" + id; });
  StartAmbiance(army.context);
  StopAmbiance(army.context);
  // Without a user there is no faction to go by, so the next start falls back to the plain
  // "amb_home".
  army.context.user = nullptr;
  StartAmbiance(army.context);
  EXPECT_EQ(heard, "+lum_amb_home-lum_amb_home+amb_home");
}

TEST(FactionSounds, TheRivalsVoicesComeWithItsFirstUnlockedTroop) {
  config::GameConfig game;
  config::FactionConfig& own = Add(game.factionConfigs, "own");
  own.rivalFaction_id = "rival";
  own.sfxConfig_id = "sfx";
  Add(game.factionConfigs, "rival");
  AddTroopLine(game, "foe", "rival");
  for (const int32_t level : {0, 1}) AddTroop(game, "foe", level);
  for (const char* id : {"bank", "cheer", "jeer"}) Add(game.mavelAssets, id);
  const auto voice = [](const char* id) {
    config::FactionSFXEntry entry;
    entry.key = id;
    entry.sfx.emplace_back().key = "en";
    entry.sfx.back().value_id = id;
    return entry;
  };
  config::FactionSFXConfig& sfx = Add(game.factionSFXConfigs, "sfx");
  sfx.canvas_id = "bank";
  sfx.sfx = {voice("cheer")};
  sfx.altFactionSfx = {voice("jeer")};
  const GameData data(std::move(game));
  DemoPlayer player(data);

  const auto soundsWith = [&](const char* troop) {
    model::TroopLevelsTO to;
    to.levels.emplace_back().troopId = troop;
    to.levels.back().techniqueLevel = 1;
    player.user.Troops().PopulateFromTroopsTO(to);
    std::string text;
    for (const auto get : {GetFactionSounds, GetAltFactionSounds}) {
      for (const FactionSound& sound : get(GetQueryEnv(player.user), player.user)) {
        // The "!" marks a voice, so "bank cheer! " means the bank first and then one voice.
        text += sound.asset->id + (sound.isVoice ? "! " : " ");
      }
    }
    return text;
  };
  EXPECT_EQ(soundsWith("foe-1"), "");  // no faction yet
  player.user.Faction().SetFaction(&data.factionConfigs[0]);
  // A troop of level 0 does not count as unlocked, so the jeers stay out. With "foe-1" they join,
  // and the bank is still listed just once.
  EXPECT_EQ(soundsWith("foe-0"), "bank cheer! ");
  EXPECT_EQ(soundsWith("foe-1"), "bank cheer! jeer! ");
}

}  // namespace
}  // namespace vorn
