/*
 * Checks a player's level, switches and name. Experience gained by the user queues a level-up
 * through the UI port, and running it spends the experience, pays the reward and queues the next
 * one. Switches are gathered and sent through the actions port after a short delay. The tests put
 * their own UI and actions into these ports to see what arrives and when.
 */
#include "model/profile/player_info.h"

#include <gtest/gtest.h>

#include "config/language/translator.h"
#include "config/language/written_texts.h"
#include "foundation/random/qv_random.h"
#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/player_name.h"

namespace vorn {
namespace {

using config::ResourceType;

model::PlayerTO AtLevel(int32_t level) {
  model::PlayerTO to;
  to.profile.Ensure().level = level;
  return to;
}

// Keeps what is to run outside battles until the test runs it.
struct BattleUi : PlayerUi {
  // Holds a reference, so the list has to outlive the player that owns this UI. The test therefore
  // declares the list first.
  explicit BattleUi(std::vector<std::function<void()>>& waiting) : waiting_(waiting) {}
  void QueueNonBattle(std::function<void()> callback, std::string_view, Priority) override {
    waiting_.push_back(std::move(callback));
  }
  std::vector<std::function<void()>>& waiting_;
};

// The demo's level 2 takes 100, level 3 takes 200.
TEST(PlayerInfo, LevelsUpOneByOneAndNotDuringABattle) {
  std::vector<std::function<void()>> waiting;
  DemoPlayer player;
  player.context.ports.ui = std::make_unique<BattleUi>(waiting);
  player.user.PopulateFromTO(AtLevel(0), false);
  const PlayerInfo& info = player.user.Info();

  player.user.resources.Add(ResourceType::PlayerXp, 320);
  player.user.resources.Add(ResourceType::PlayerXp, 5);
  // The second gain finds a level-up already waiting and queues no other. The level stays at 1
  // until the callback runs.
  ASSERT_EQ(waiting.size(), 1u);
  EXPECT_EQ(info.Level(), 1);

  waiting.front()();
  EXPECT_EQ(info.Level(), 2);
  // 320 + 5 - 100 for level 2 leaves 225.
  EXPECT_EQ(player.user.resources.Get(ResourceType::PlayerXp), 225);
  EXPECT_EQ(player.user.resources.Get(ResourceType::Premium), 10);  // the level's reward

  // 225 is still enough for level 3, so the first level-up has queued another. That one takes 200
  // and leaves 25.
  ASSERT_GE(waiting.size(), 2u);
  for (size_t i = 1; i < waiting.size(); ++i) waiting[i]();
  EXPECT_EQ(info.Level(), 3);
  EXPECT_EQ(player.user.resources.Get(ResourceType::PlayerXp), 25);
  EXPECT_FLOAT_EQ(info.GetXpAsProportionOfNextLevel(), 25 / 350.f);
  // With true, the experience spent on earlier levels counts too: 100 + 200 + 25 = 325 of 100 +
  // 200 + 350 = 650.
  EXPECT_EQ(info.GetCurrentAndNextXP(true).current, 325);
  EXPECT_EQ(info.GetCurrentAndNextXP(true).next, 650);
}

TEST(PlayerInfo, OthersKeepTheirLevel) {
  DemoPlayer player;
  model::PlayerTO to = AtLevel(1);
  // Enough for several levels, so a level-up would show. Neither an opponent nor a second
  // UserProfile beside the player's own may turn it into levels.
  to.profile->resources.push_back({ResourceType::PlayerXp, 5000});
  PlayerProfile opponent(player.context);
  opponent.PopulateFromTO(to, true);
  UserProfile scoutingCopy(player.context);
  scoutingCopy.PopulateFromTO(to, false);
  EXPECT_EQ(opponent.Info().Level(), 1);
  EXPECT_EQ(scoutingCopy.Info().Level(), 1);
}

TEST(PlayerInfo, HasNothingAheadAtTheTop) {
  DemoPlayer player;
  player.user.PopulateFromTO(AtLevel(10), false);
  EXPECT_EQ(player.user.Info().NextLevel(), nullptr);
  // With no next level there is nothing to divide by, so the share is 0, and -1 stands for the
  // missing goal.
  EXPECT_EQ(player.user.Info().GetXpAsProportionOfNextLevel(), 0);
  EXPECT_EQ(player.user.Info().GetCurrentAndNextXP(false).next, -1);
}

struct RecordingActions : PlayerActions {
  explicit RecordingActions(std::vector<std::vector<std::string>>& sent) : sent_(sent) {}
  // Copies the list as it is at the time of the call, so later changes do not alter what was
  // recorded.
  void UpdateSwitches(UserProfile& user) override { sent_.push_back(user.profileExtra.switches); }
  std::vector<std::vector<std::string>>& sent_;
};

TEST(PlayerInfo, SwitchesGoToTheServerOnceAFrame) {
  using Switches = std::vector<std::string>;
  std::vector<Switches> sent;
  DemoPlayer player;
  player.context.ports.actions = std::make_unique<RecordingActions>(sent);
  player.context.device.appVersion = "2.0.5";
  player.user.profileExtra.switches = {"client-version-1-9", "client-version-beta"};
  PlayerInfo& info = player.user.Info();

  // "2.0.5" becomes "client-version-2-0", without the last part. It replaces the switch of the
  // older version, while "client-version-beta", which names no number, stays.
  info.SetVersionSwitch();
  EXPECT_TRUE(info.SetSwitch("tutorialfinished", true, true));
  // The result tells whether anything changed, so setting the same value again gives false.
  EXPECT_FALSE(info.SetSwitch("tutorialfinished", true, true));
  EXPECT_TRUE(sent.empty());
  player.context.delayed.Advance(0.1);
  EXPECT_EQ(
      sent,
      (std::vector<Switches>{{"client-version-beta", "client-version-2-0", "tutorialfinished"}}));

  info.SetVersionSwitch();  // nothing new
  player.context.delayed.Advance(0.1);
  EXPECT_EQ(sent.size(), 1u);
}

TEST(PlayerName, HasALengthInCharacters) {
  config::Globals globals;
  globals.minPlayerName = 3;
  globals.maxPlayerName = 6;
  // "Zoë" has 3 characters in 4 bytes and "Żółwik" 6 in 9, so counting bytes would refuse the
  // second.
  EXPECT_TRUE(IsNameValid(globals, "Zoë"));
  EXPECT_TRUE(IsNameValid(globals, "Żółwik"));
  EXPECT_FALSE(IsNameValid(globals, "Zo "));
  EXPECT_FALSE(IsNameValid(globals, "Ambers "));  // the blank makes it too long
  EXPECT_FALSE(IsNameValid(globals, "Zoë!"));
  // The blanks in front go before the cut to 6. Otherwise they would take two places and leave
  // "Żółw".
  EXPECT_EQ(CropName(globals, "  Żółwików "), "Żółwik");
  EXPECT_EQ(CropName(globals, "Amber🤖"), "Amber");  // no half of a character
}

// The game's own texts have it in them, and a server may know others than this game's.
TEST(PlayerName, BringsNoTagsIntoOtherTexts) {
  EXPECT_EQ(ShownName("[url=a][ff0000]Ada[-]"), "Ada");
  EXPECT_EQ(ShownName("[b]"), ShownName(""));
}

TEST(PlayerName, IsMadeUpOfTheLanguagesParts) {
  QVRandom random;
  // No translator exists yet, so there are no parts to build from and the name is empty.
  EXPECT_EQ(MakeName(random), "");
  const Translator translator(WrittenTexts({{"namegen-prefix-0", "Iron"},
                                            {"namegen-prefix-2", "Unreached"},  // behind a gap
                                            {"namegen-suffix-0", "Fang"}}));
  for (int i = 0; i < 30; ++i) {
    const std::string name = MakeName(random);
    // One prefix and one suffix make 8 characters, and two more follow. The parts are numbered
    // from 0 and the search ends at the first missing number, so prefix 2 is never drawn.
    EXPECT_TRUE(name.starts_with("IronFang") && name.size() == 10) << name;
  }
}

}  // namespace
}  // namespace vorn
