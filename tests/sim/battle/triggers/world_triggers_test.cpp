/*
 * Checks when scripted and hand-added triggers of a world fire, and how often. Scripted gives a
 * battle one trigger whose action adds 1 to the variable "fired", so the number of firings can be
 * read back from the world. One test plays the same short battle against a table of triggers;
 * others cover analytics, the delayed start of a world, changes to the trigger list while it is
 * being walked, and requirements evaluated without naming a world. Triggers must be in the setup
 * before the world is first asked for.
 */
#include "sim/battle/triggers/world_triggers.h"

#include <gtest/gtest.h>

#include "model/requirements/requirements.h"
#include "sim/battle/live_battle.h"

namespace vorn {
namespace {

// "not-yet" holds until the counting trigger has fired once, since that lifts "fired" above 0.
// "rich" needs 10 to 30 mana, both ends included. "one-troop" wants exactly one troop, whichever
// side owns it.
constexpr char kRequirements[] = R"(
    requirements { id: "not-yet" [com.tavrin.vorn.config.worldVariableRequirement] {
                   key: "fired" range { max: 0 } } }
    requirements { id: "rich" [com.tavrin.vorn.config.manaRequirement] {
                   manaRange { min: 10 max: 30 } } }
    requirements { id: "one-troop" [com.tavrin.vorn.config.worldTroopRequirement] {
                   quantityRequired { min: 1 max: 1 } ownerIsAttacker: BooleanOrDontCare_DontCare } })";

// With one trigger, which counts how often it fires.
template <class Setup = BattleWorldSetup>
struct Scripted : LiveBattle<Setup> {
  // The event text comes first and the name and action are appended, so a trigger may bring
  // several events blocks and requirements of its own. The base class depends on Setup, which is
  // why its members need this->.
  explicit Scripted(const std::string& trigger) : LiveBattle<Setup>(kRequirements) {
    this->setup.triggers.push_back(this->template Script<config::WorldTrigger>(
        trigger + " name: 'count' actions { @worldVariableAction { key: 'fired' value: 1 } }"));
  }
  float Fired() { return this->World().Triggers().GetVariable("fired"); }
};

TEST(WorldTriggers, FireOnceForEachEventThatMatches) {
  const std::string anyDeploy =
      "events { @worldDeployEvent { isSpell: BooleanOrDontCare_DontCare } }";
  // The battle below has three deployments: vanguard, beacon and the sunfall boost. Two clauses
  // that match the same deployment still count once, so the doubled case also gives 3. Two deaths
  // follow, beacon and shed. An unknown requirement is ignored: 'rich' with 'unknown' gives 2, as
  // the boost comes after mana was spent.
  const std::pair<std::string, float> cases[] = {
      {"events { @worldGameEvent { type: WorldGameEventType_Init } }", 1},
      {"events { @worldGameEvent { type: WorldGameEventType_BattleInProgress } } "
       "events { @worldGameEvent { type: WorldGameEventType_BattleFinished } }",
       2},
      {"events { @worldTickEvent {} }", 1},  // the second would come in the 102nd tick
      {anyDeploy, 3},
      {anyDeploy + " events { @worldDeployEvent {} }", 3},
      {"events { @worldDeployEvent { isSpell: BooleanOrDontCare_True } }", 1},
      {"events { @worldDeployEvent { deployId: 'lum-beacon-1' } }", 1},
      {"events { @worldDeployEvent { worldBound: true } }", 0},
      {"events { @worldEntityEvent { type: EntityEventType_Killed } }", 2},
      {"events { @worldEntityEvent { selector { templateId: 'shed' } } }", 1},
      {"events { @worldEntityEvent { type: EntityEventType_Selected } }", 0},
      // Nobody is signed in, and the world is not on the screen.
      {anyDeploy + " requirement_id: 'not-yet'", 1},
      {anyDeploy + " requirementList_id: ['rich', 'unknown']", 2},
      {anyDeploy + " requirementList_id: ['rich', 'one-troop']", 1},
      {anyDeploy + " requirement_id: 'ten-victories'", 0},
  };
  for (const auto& [trigger, fired] : cases) {
    Scripted battle(trigger);
    battle.Place("keep", 20, 20);
    // Placed second, so it is Building(2), which is destroyed below. Swapping the two lines would
    // kill the keep instead.
    battle.Place("shed", 10, 20);
    battle.Deploy(battle.kVanguard);
    battle.Deploy(battle.kBeacon, 14).Status().SetHealth(0);
    // Must come between the beacon and the boost: it takes the mana below the 10 that 'rich' asks
    // for, so the boost's deployment no longer passes.
    battle.Attacker().SpendMana(5);
    battle.Player().AddBoostDeploy(5, 5, *battle.data->GetBoostById("sunfall"));
    battle.Building(2).Status().SetHealth(0);
    // Long enough for the first tick event but, with the tick after the retreat, short of the
    // 102nd, where a second would raise that case to 2.
    battle.Tick(98);
    battle.Director().Retreat();
    battle.Tick();
    EXPECT_EQ(battle.Fired(), fired) << trigger;
  }
}

TEST(WorldTriggers, TellAnalyticsWhichOneFired) {
  Scripted battle("events { @worldBackFromBattleEvent { won: true } }");
  battle.setup.players[WorldSetup::DEFENDER_IDX].clide = "camp";
  std::map<std::string, std::string> told;
  const auto watch = battle.context.events.analytics.Subscribe([&](auto& name, auto& parameters) {
    told = parameters;
    // The event's name joins its parameters in one map, so a single comparison covers both and the
    // map stays empty as long as nothing was told.
    told["event"] = name;
  });
  battle.World().Triggers().TriggerBackFromBattleEvent(false);
  // The trigger asks for a won battle, so a lost one neither fires nor reaches analytics.
  EXPECT_TRUE(told.empty());
  battle.World().Triggers().TriggerBackFromBattleEvent(true);
  // The group is "lvl_" followed by the defender's clide, and the item is the trigger's name.
  EXPECT_EQ(told, (decltype(told){{"event", "tutorialgroup.action"},
                                  {"ig_item_group", "lvl_camp"},
                                  {"ig_item", "count"},
                                  {"ig_progress", "0"}}));
}

TEST(WorldTriggers, AWorldBeginsAfterTheCurtainAndItsDialogue) {
  struct Level : BattleWorldSetup {
    using BattleWorldSetup::BattleWorldSetup;
    const config::CampaignNode* GetCampaignNode() const override { return &node; }
    config::CampaignNode node;
  };
  struct Screen : BattleHost {
    bool IsCurtainFadedOut() const override { return visible; }
    bool RunDialogDirect(const config::DialogScript&, std::function<void()> done) override {
      // Keeps the callback instead of running it, so the dialogue stays open until the test ends
      // it.
      dialogues.push_back(std::move(done));
      return true;
    }
    bool visible = false;
    std::vector<std::function<void()>> dialogues;
  };
  Scripted<Level> battle("events { @worldGameEvent { type: WorldGameEventType_Init } }");
  // An empty dialogue is enough: what counts is that the node has one to wait for.
  battle.setup.node.startDialog.Ensure();
  Screen& screen = battle.Use<Screen>();
  battle.Tick(3);
  EXPECT_TRUE(screen.dialogues.empty());
  screen.visible = true;
  battle.Tick(3);
  // Three visible ticks open the dialogue once, not three times, and the Init event is still held
  // back.
  ASSERT_EQ(screen.dialogues.size(), 1u);
  EXPECT_EQ(battle.Fired(), 0);
  // Ending the dialogue starts the world at once; the count rises without another tick.
  screen.dialogues[0]();
  EXPECT_EQ(battle.Fired(), 1);
}

TEST(WorldTriggers, MayBeAddedAndRemovedWhileTheyFire) {
  LiveBattle battle;
  WorldTriggers& triggers = battle.World().Triggers();
  const veskel::Box<config::WorldEvent> events[] = {config::EvaluateContextEvent()};
  std::string fired;
  WorldTriggers::TriggerId last{};
  triggers.AddTrigger(
      [&](auto&) {
        // A trigger added during an event must not take part in that same event, or the first
        // round would already give "ab".
        if (fired.empty()) last = triggers.AddTrigger([&](auto&) { fired += 'b'; }, events);
        if (fired == "aab") triggers.RemoveTrigger(last);
        if (fired == "aaba") triggers.ClearTriggers();
        fired += 'a';
      },
      events);
  // Round by round: "a"; "aa" and then "aab" from the added trigger; "aaba", as that one is
  // removed before its turn; "aabaa", where the list is cleared but the running callback finishes;
  // and nothing in the fifth.
  for (int i = 0; i < 5; ++i) triggers.OnContextEvaluated();
  EXPECT_EQ(fired, "aabaa");
}

TEST(WorldTriggers, TheShownWorldAnswersRequirementsThatNoWorldAsks) {
  LiveBattle battle(kRequirements);
  const auto holds = [&] {
    return Requirements::Eval(battle.data->GetRequirementById("rich"), battle.context);
  };
  // Eval gets no world, just the context, so the mana of "rich" has to come from the primary
  // world. Once that is demoted there is nobody to ask and the requirement fails.
  battle.World().OnPromotedToPrimaryWorld();
  EXPECT_TRUE(holds());
  battle.World().OnDemotedFromPrimaryWorld();
  EXPECT_FALSE(holds());
}

}  // namespace
}  // namespace vorn
