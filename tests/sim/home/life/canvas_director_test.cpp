/*
 * Drives a shown home base and checks what its CanvasDirector does: the context it pushes to the
 * scripts, the stores it fills, and the shuttle that carries the squad. DirectedHome supplies a
 * battle host that remembers the pushed context, and Show and Hide to bring the base on and off
 * the screen. The last test mixes flights, congas and edits at random and checks that the squad
 * comes back each time.
 */
#include "sim/home/life/canvas_director.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>

#include "foundation/collections/lists.h"
#include "model/army/squads/player_squads.h"
#include "sim/home/life/lively_home.h"
#include "sim/host/battle_host.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"

namespace vorn {
namespace {

struct DirectedHome : testing::Test, LivelyHome {
  // Keeps the pointer it was handed without copying, so the tests read the director's live context
  // and see later changes in it.
  struct Scripts : BattleHost {
    void PushContext(const config::ClientContext& pushed) override {
      context = veskel::As<config::MyCanvasContext>(&pushed);
    }
    void RemoveContext(const config::ClientContext&) override { context = nullptr; }
    const config::MyCanvasContext* context = nullptr;
  };

  DirectedHome() {
    // Pushed casts the battle host to Scripts, so this one has to be in place before the base is
    // loaded.
    host.SetBattle(std::make_unique<Scripts>());
    LogIn(Standing(1, "hangar-1", 4, 20) + Standing(2, "vault-2", 20, 20),
          R"(levels { troopId: "lum-beacon-1" } levels { troopId: "lum-mender-1" })");
  }

  const config::MyCanvasContext* Pushed() { return static_cast<Scripts&>(host.Battle()).context; }
  CanvasDirector& Director() { return *World().FindComponent<CanvasDirector>(); }
  // The tick gives the director a chance to act on the change before anything is checked. Hide has
  // none, so a Show may follow it at once.
  void Show() {
    Director().HandleVisibilityChange(true);
    World().OnPromotedToPrimaryWorld();
    Tick();
  }
  void Hide() {
    Director().HandleVisibilityChange(false);
    World().OnDemotedFromPrimaryWorld();
  }
};

TEST_F(DirectedHome, ScriptsKnowOfTheOneSelectedBuildingWhileTheBaseIsShown) {
  Tick();
  EXPECT_FALSE(Pushed());
  Show();
  ASSERT_TRUE(Pushed());

  Editor().StartEditMode();
  Editor().Selection().Select(&Building(2).Entity());
  EXPECT_TRUE(Pushed()->editMode);
  EXPECT_EQ(Pushed()->selected, config::BooleanOrDontCare::True);
  EXPECT_EQ(Pushed()->buildingSelectedTest->upgradePath()->id, "vault");
  EXPECT_EQ(Pushed()->buildingSelectedTest->levelRange->max, 2);

  Editor().Selection().AddSelection(&Building(1).Entity());
  // Two selected buildings count as none, since a script can be told of one building at most.
  EXPECT_EQ(Pushed()->selected, config::BooleanOrDontCare::False);
  EXPECT_FALSE(Pushed()->buildingSelectedTest);

  Hide();
  // Leaving edit mode changes the state once more, and a hidden base must not push its context
  // again because of it.
  Editor().CancelEditMode();
  EXPECT_FALSE(Pushed());
}

TEST_F(DirectedHome, TheStoresShowWhatThePlayerHas) {
  Show();
  user.resources.Add(config::ResourceType::Gold, 123);
  Tick();
  EXPECT_EQ(All<EntityResourceStorage>().at(0)->resources.Get(config::ResourceType::Gold), 123);
}

TEST_F(DirectedHome, TheShuttleStandsOnItsHangarOrFliesInWithTheSquadAfterABattle) {
  using State = ShuttleNavigation::State;
  const auto hidden = [this] {
    // Counts the troops that are out of sight because they are aboard.
    return std::ranges::count_if(Troops().Strollers(), &CanvasTroopNav::IsDisappearedForShuttle);
  };
  Show();
  EXPECT_EQ(All<ShuttleNavigation>().at(0)->CenterPosition(), Building(1).CenterPosition());
  TroopShuttle& squad = *user.Squads().GetActiveShuttle();
  squad.ClearTroops();
  // Two troops live on the base but only this one flies, which is why a single troop is hidden
  // below.
  squad.AddTroop(*data->GetTroopById("lum-beacon-1"), &user);

  Hide();
  // Set between Hide and Show, as the director picks the shuttle's state when the base appears.
  host.Battle().SetReturningFromBattleMap();
  Show();
  ASSERT_EQ(All<ShuttleNavigation>().size(), 1u);
  EXPECT_EQ(All<ShuttleNavigation>()[0]->CurrentState(), State::ReturningFromBattle);
  EXPECT_EQ(hidden(), 1);
  EXPECT_TRUE(TickUntil([&] { return hidden() == 0; }));

  Hide();
  Show();
  // The return from battle was used up by the Show before, so this time the shuttle simply stands
  // on its pad.
  EXPECT_EQ(All<ShuttleNavigation>().at(0)->CurrentState(), State::LandedAtHome);
}

// The player comes and goes in the midst of a flight, a conga or an edit.
TEST_F(DirectedHome, WhateverHappensMeanwhileTheSquadIsBackOnTheBase) {
  using State = ShuttleNavigation::State;
  SetFeature(ClientFeatureType::Conga, true);
  LogIn(Standing(1, "hangar-1", 4, 20) + Standing(2, "castle-1", 20, 20),
        R"(levels { troopId: "lum-beacon-1" } levels { troopId: "lum-kestrel-1" }
           levels { troopId: "lum-vanguard-1" } levels { troopId: "lum-mender-1" })");
  TroopShuttle& squad = *user.Squads().GetActiveShuttle();
  squad.ClearTroops();
  for (const char* id : {"lum-beacon-1", "lum-kestrel-1", "lum-vanguard-1"}) {
    squad.AddTroop(*data->GetTroopById(id), &user);
  }
  // A troop is away if it is hidden for the shuttle or has been put far outside the map.
  const auto isAway = [](const CanvasTroopNav* stroller) {
    return stroller->IsDisappearedForShuttle() || Magnitude(stroller->CenterPosition()) > 1000;
  };

  // The seed is fixed and the standard fixes the engine's output, so a failing round can be
  // repeated. The remainder is taken by hand because the results of the library's distributions
  // may differ between implementations.
  std::mt19937 chance(38);
  const auto draw = [&chance](int sides) { return static_cast<int>(chance() % sides); };
  const std::function<void()> events[] = {
      [&] { host.Battle().SetReturningFromBattleMap(), Hide(), Show(); },
      [&] { Hide(), Show(); },
      [&] { All<ShuttleNavigation>().at(0)->SetState(State::LeavingForBattle); },
      [&] { All<ShuttleNavigation>().at(0)->SetState(State::ReturningFromBattle); },
      [&] { Troops().StartConga(); },
      [&] { Editor().StartEditMode(); },
      [&] { Editor().CancelEditMode(); },
  };
  Show();
  for (int round = 0; round < 60; ++round) {
    SCOPED_TRACE(round);
    for (int i = 1 + draw(5); i > 0; --i) {
      events[draw(std::size(events))]();
      Tick(1 + draw(80));
    }
    // Whatever the draws left behind, the round ends from a known point: no edit mode, then a
    // departure and a return in one go.
    Editor().CancelEditMode();
    All<ShuttleNavigation>().at(0)->SetState(State::LeavingForBattle);
    All<ShuttleNavigation>().at(0)->SetState(State::ReturningFromBattle);
    const auto& strollers = Troops().Strollers();
    const auto ofSquad = [&](const CanvasTroopNav* stroller) {
      return Contains(squad.TroopTemplates(), stroller->Entity().TemplateAsTroop());
    };
    Tick(10);
    // Ten ticks on, the squad and nobody else must be away. A troop of the squad that stayed, or
    // the mender gone missing, fails here.
    EXPECT_TRUE(std::ranges::all_of(strollers, [&](auto* s) { return isAway(s) == ofSquad(s); }));
    Tick(150);
    // 150 more ticks are 15 seconds, enough for the landing, after which nobody may still be away.
    EXPECT_EQ(std::ranges::count_if(strollers, isAway), 0);
  }
}

}  // namespace
}  // namespace vorn
