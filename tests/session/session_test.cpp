#include "session/session.h"

#include <gtest/gtest.h>

#include "model/profile/player_info.h"
#include "session/context/context_tracking.h"
#include "session/support/session_scene.h"

namespace vorn {
namespace {

using Lines = std::vector<std::string>;

TEST(Session, EndsWhatHangsOnItLastFirstAndMakesRoomForTheNext) {
  struct Kept {
    ~Kept() { ended.push_back(name); }
    Lines& ended;
    std::string name;
  };
  struct Another : Kept {
    Another(Lines& lines, std::string called) : Kept{lines, called} {}
  };
  struct One : Another {
    using Another::Another;
  };
  Lines ended;
  SessionScene scene;
  scene.session->Keep<One>(ended, "one");
  scene.session->Keep<Another>(ended, "another");
  scene.session->Listen(scene.session->stopped, [&] { ended.push_back("stopped"); });
  EXPECT_EQ(scene.session->Get<One>()->name, "one");

  scene.session->Stop();
  scene.session->Destroy();
  EXPECT_EQ(Session::Find(), nullptr);
  EXPECT_THROW(Session::Begin(), std::logic_error);
  scene.RunFrames();
  EXPECT_EQ(ended, (Lines{"stopped", "another", "one"}));
  EXPECT_EQ(Session::Begin().Get<One>(), nullptr);
}

// Scripts that say their switches aloud, and wait at each WaitAction until they are moved on.
class Scripts : public testing::Test, public SessionScene {
 protected:
  Scripts()
      : SessionScene({.moreConfig = R"(
          requirements { id: "in-dialog" [com.tavrin.vorn.config.contextRequirement] { context { [com.tavrin.vorn.config.dialogTypeContext] { dialogClass: "Shop" } } } }
          requirements { id: "in-hub" [com.tavrin.vorn.config.contextRequirement] { context { [com.tavrin.vorn.config.dialogTypeContext] { dialogClass: "Hub" } } } }
          actionGroups { id: "3-hub" requirement_id: "in-hub"
                         actionItems { actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "leave" } } } }
          actionGroups { id: "10-late" requirement_id: "in-dialog"
                         actionItems { actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "late" } } } }
          actionGroups { id: "1-rival" requireFaction_id: "vorthane"
                         actionItems { actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "rival" } } } }
          actionGroups { id: "1-others" requirement_id: "in-dialog" abGroups: 9
                         actionItems { actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "others" } } } }
          actionGroups { id: "2-early" requirement_id: "in-dialog" requireFaction_id: "lumarch"
            actionItems { requirement_id: "never" actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "never" } } }
            actionItems { requirement_id: "never" negateRequirement: true
              actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "a" } }
              actions { [com.tavrin.vorn.config.waitAction] {} }
              actions { [com.tavrin.vorn.config.worldGameEventAction] {} }
              actions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "b" } } } })"}) {
    shop.dialogClass = "Shop";
    session->Actions().Register<config::SetSwitchAction>(
        [this](const auto& action) { said.push_back(action.key_id); });
    session->Actions().RegisterBlocking<config::WaitAction>(
        [this](const auto&, SequencePtr sequence) { waiting = std::move(sequence); });
    RunFrames(3);
  }

  SessionClientContext& context = session->Context();
  config::DialogTypeContext shop;
  Lines said;
  SequencePtr waiting;
};

TEST_F(Scripts, TheOneForThePlaceRunsOnceAndPassesOverWhatNobodyKnows) {
  bool covered = true;
  session->ports.curtainCovers = [&] { return covered; };
  context.PushContext(shop);
  RunFrames(5);
  covered = false;
  RunFrames();
  EXPECT_EQ(said, Lines());
  RunFrames();
  EXPECT_EQ(said, Lines{"a"});

  EXPECT_EQ(context.ReevaluateContext(), waiting);
  waiting->Next();
  EXPECT_EQ(said, (Lines{"a", "b"}));
  EXPECT_TRUE(waiting->Ended());
  EXPECT_TRUE(Logged("Failed to find action runner for WorldGameEventAction"));

  context.RemoveContext(shop);
  EXPECT_EQ(context.ReevaluateContext(), nullptr);
  const ScopedContext again(shop);
  context.ReevaluateContext();
  EXPECT_EQ(said, (Lines{"a", "b", "a"}));
}

// Such as one that begins a travel, before which another has its say.
TEST_F(Scripts, OneThatLeadsElsewhereBeginsTheScriptOfThatPlaceOnce) {
  SequencePtr ofTheShop;
  session->Actions().Register<config::SetSwitchAction>([&](const auto& action) {
    said.push_back(action.key_id);
    if (action.key_id != "leave") return;
    context.PushContext(shop);
    ofTheShop = context.ReevaluateContext();
  });
  config::DialogTypeContext hub;
  hub.dialogClass = "Hub";
  const ScopedContext inHub(hub);
  RunFrames(6);
  EXPECT_EQ(said, (Lines{"leave", "a"}));
  EXPECT_EQ(waiting, ofTheShop);
  EXPECT_TRUE(context.MayStillEnd(ofTheShop, shop));
}

TEST_F(Scripts, NoneGoesOnAfterTheSession) {
  const ScopedContext inShop(shop);
  RunFrames(2);
  session->Destroy();
  RunFrames();
  waiting->Next();
  EXPECT_EQ(said, Lines{"a"});
}

TEST_F(Scripts, OnlyAChangeOfTheTopCounts) {
  config::InBattleContext battle;
  battle.raid = true;
  battle.inBattleStage = config::BattleDirectorStage::Started;
  context.PushContext(shop);
  context.PushContext(battle);
  RunFrames(2);
  context.RemoveContext(shop);
  EXPECT_TRUE(context.IsContextValid());
  EXPECT_EQ(context.GetContextTrackingString(), "InBattleContext_raid_Started");
  context.RemoveContext(battle);
  EXPECT_FALSE(context.IsContextValid());
}

}  // namespace
}  // namespace vorn
