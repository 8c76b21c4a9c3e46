// Requirements on the player, the device and the alliance, each with what meets it and what
// doesn't.
#include <gtest/gtest.h>

#include "model/alliance/alliance_projects.h"
#include "model/alliance/alliance_registry.h"
#include "model/context/demo_player.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_perks.h"
#include "model/profile/player_stats.h"
#include "model/requirements/requirements.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

// The box holds the record by its base type, so one table can mix different kinds of requirements.
struct PlayerCase {
  const char* what;
  bool holds;
  veskel::Box<config::RequirementTemplate> requirement;
};

// Takes the cases by value because linking changes their records. The type is asked of each
// record, as the table knows just the base. The data has to be the game that the ids in the cases
// belong to.
void Check(std::vector<PlayerCase> cases, const GameData& data, const RequirementContext& context) {
  for (PlayerCase& c : cases) {
    veskel::LinkRecord(c.requirement->Type(), c.requirement.get(), data.Root());
    EXPECT_EQ(Requirements::Eval(c.requirement.get(), context), c.holds) << c.what;
  }
}

TEST(PlayerRequirements, LookAtTheProfile) {
  DemoPlayer player;
  UserProfile& user = player.user;
  user.SetName("Ada");
  user.profileExtra.vip = true;
  user.Info().leagueLevel = 3;
  user.Info().SetSwitch("tutorialfinished", true, false);
  // More than 32 bits can hold. Cut to 32 bits it would be 705,032,704, which is below the
  // 4,000,000,000 asked for further down.
  user.Stats().SetStat("gold-raided", 5'000'000'000);
  // Exactly two days before the player's clock, which the cases on registration count from.
  user.registrationTime = DateTimeToUnixMs(player.now - std::chrono::hours(48));
  config::ValueModifierPerk perk;
  perk.id = "almost-three";
  perk.perkType = config::PerkModifierType::OffensiveGoldBonus;
  perk.value = 2.9f;
  // Handed over by address; the perk stays in scope until the checks at the end have run.
  user.Perks().Add(&perk);

  using Range = config::IntRange;
  const auto days = [](int64_t count) {
    return config::Duration{config::DurationType::Hours, 24 * count};
  };
  std::vector<PlayerCase> cases;
  // Moves a record of whatever kind into the box of a new case. Nothing is evaluated yet, so the
  // cases see the profile as it is when Check runs.
  const auto add = [&]<class Requirement>(const char* what, bool holds, Requirement requirement) {
    cases.push_back({what, holds, std::move(requirement)});
  };

  const auto league = [](std::optional<Range> range) {
    config::PlayerLeagueLevelRequirement requirement;
    // Left unset without a range, and then no league meets the requirement.
    if (range) requirement.levelRange = *range;
    return requirement;
  };
  add("league in range", true, league(Range{1, 3}));
  add("league beyond the range", false, league(Range{1, 2}));
  add("league without a range", false, league({}));

  const auto stat = [](uint32_t value) {
    config::StatRequirement requirement;
    requirement.stat_id = "gold-raided";
    requirement.value = value;
    return requirement;
  };
  add("stat of more than 32 bits", true, stat(4'000'000'000));

  const auto recent = [](int32_t min, int32_t max) {
    config::StatByTimeRequirement requirement;
    requirement.stat_id = "offence-won";
    requirement.days = 7;
    requirement.min = min;
    requirement.max = max;
    return requirement;
  };
  add("no bounds", true, recent(0, 0));
  // A minimum of 1 isn't met, as no victory was recorded. The maximum of 0 isn't what fails it: in
  // the case above 0 stands for no bound.
  add("too few", false, recent(1, 0));

  const auto modifier = [](float min) {
    config::PerkModifierRequirement requirement;
    requirement.perkModifier = config::PerkModifierType::OffensiveGoldBonus;
    requirement.valueRange = config::FloatRange{min, 10};
    return requirement;
  };
  add("whole units of a perk", true, modifier(2));
  // The perk is worth 2.9 but counts as 2 whole units. That reaches a minimum of 2 and falls short
  // of 2.5, which the plain value would have passed.
  add("a part of a unit", false, modifier(2.5f));

  const auto profile = [](BooleanOrDontCare name, BooleanOrDontCare alliance) {
    config::ProfileRequirement requirement;
    requirement.hasName = name;
    requirement.hasAlliance = alliance;
    // Keeps the flag out of it, so that the name and the alliance alone decide.
    requirement.hasFlag = BooleanOrDontCare::DontCare;
    return requirement;
  };
  add("name and no alliance", true, profile(BooleanOrDontCare::True, BooleanOrDontCare::False));
  add("no name", false, profile(BooleanOrDontCare::False, BooleanOrDontCare::DontCare));

  const auto registered = [&](std::optional<int64_t> newer, std::optional<int64_t> older) {
    auto requirement = profile(BooleanOrDontCare::DontCare, BooleanOrDontCare::DontCare);
    config::TimeAgoRange& range = requirement.registered.Ensure();
    if (newer) range.newerThan = days(*newer);
    if (older) range.olderThan = days(*older);
    return requirement;
  };
  add("registered in the last 3 days", true, registered(3, {}));
  add("registered today", false, registered(1, {}));
  // At exactly 48 hours the player is still within the last 2 days, so that bound is inclusive,
  // and is older than 1 day.
  add("registered 1 to 2 days ago", true, registered(2, 1));
  add("registered 3 days ago", false, registered({}, 3));

  const auto hasSwitch = [](const char* id, bool value) {
    config::SwitchRequirement requirement;
    requirement.switchId_id = id;
    requirement.value = value;
    return requirement;
  };
  add("has the switch", true, hasSwitch("tutorialfinished", true));
  // The value is compared, so asking for false fails while the switch is on.
  add("lacks the switch", false, hasSwitch("tutorialfinished", false));
  add("vip", true, config::IsVipRequirement());
  Check(std::move(cases), DemoGame(), {user});
}

TEST(PlayerRequirements, TakeANameWithASymbolForNone) {
  DemoPlayer player;
  player.user.SetName("Ada#1");
  config::ProfileRequirement unnamed;
  // With the flag and the alliance out of the way, the answer rests on the name alone.
  unnamed.hasFlag = unnamed.hasAlliance = BooleanOrDontCare::DontCare;
  unnamed.hasName = BooleanOrDontCare::False;
  EXPECT_TRUE(Requirements::Eval(&unnamed, {player.user}));
}

TEST(PlayerRequirements, SeeNothingOfTheUserInOtherPlayers) {
  DemoPlayer player;
  player.user.Stats().SetStat("offence-won", 10);
  EXPECT_TRUE(Requirements::Eval(DemoGame().GetRequirementById("ten-victories"), {player.user}));
  // Built on the same context as the user. The ten victories are still not found, so the stats
  // have to come from the player being judged and not from the context.
  PlayerProfile opponent(player.context);
  EXPECT_FALSE(Requirements::Eval(DemoGame().GetRequirementById("ten-victories"), {opponent}));
}

TEST(DeviceRequirements, LetTheFirstEntryOfACountryDecide) {
  DemoPlayer player;
  config::CountryRequirement requirement;
  // Without entries the requirement holds.
  EXPECT_TRUE(Requirements::Eval(&requirement, {player.user}));
  // Case and surrounding spaces don't matter, so "gb" finds " GB" first and holds; the later entry
  // that says no isn't reached. "FR" has no entry of its own and fails.
  requirement.countryStates = {{"row", false}, {" GB", true}, {"gb", false}};
  const std::pair<const char*, bool> cases[] = {{"gb", true}, {"FR", false}, {"", false}};
  for (const auto& [country, holds] : cases) {
    player.context.device.country = country;
    EXPECT_EQ(Requirements::Eval(&requirement, {player.user}), holds) << country;
  }

  config::DevicePlatformRequirement platform;
  player.context.device.platform = config::DevicePlatform::StandAlone;
  platform.Platform = config::DevicePlatform::StandAlone;
  // Fails although both sides are the same, so equality isn't enough for StandAlone. Android on
  // both sides below does hold.
  EXPECT_FALSE(Requirements::Eval(&platform, {player.user}));
  player.context.device.platform = platform.Platform = config::DevicePlatform::Android;
  EXPECT_TRUE(Requirements::Eval(&platform, {player.user}));
}

TEST(GlobalRequirement, ComparesConstantsAsText) {
  // Brings its own constants, because the cases need exact values. They are set before the
  // configuration is moved into the game data.
  config::GameConfig game;
  config::Globals& globals = game.globals.Ensure();
  globals.allianceDefaultRole_id = "Alpha  Beta";
  globals.timeSkipMin = 0.5f;
  globals.seededGold = -3;
  const GameData data(std::move(game));
  DemoPlayer player(data);

  // Values are compared without regard to case and outer spaces, while the name of the constant
  // has to match exactly. As a tag, "beta" is found as a whole word of the first constant, but
  // "bet" isn't, and without the tag option the whole text has to agree. Numbers are compared by
  // their text, such as "0.5".
  const struct {
    const char* name;
    const char* wanted;
    bool asTag;
    bool holds;
  } cases[] = {
      {"allianceDefaultRole_id", " alpha  beta ", false, true},
      {"allianceDefaultRole_id", "beta", false, false},
      {"allianceDefaultRole_id", "beta", true, true},
      {"allianceDefaultRole_id", "bet", true, false},
      {"timeSkipMin", "0.5", false, true},
      {"seededGold", "-3", false, true},
      {"seededgold", "-3", false, false},  // no such constant
      {"workshopSlots", "", false, false},
  };
  for (const auto& c : cases) {
    config::GlobalRequirement requirement;
    requirement.globalName = c.name;
    requirement.requiredValue = c.wanted;
    requirement.containsAsTag = c.asTag;
    EXPECT_EQ(Requirements::Eval(&requirement, {player.user}), c.holds)
        << c.name << " " << c.wanted;
  }
}

TEST(AllianceRequirements, LookAtTheAllianceAndTheMember) {
  std::vector<PlayerCase> cases;
  // Collects the cases first, since they are run twice: once outside an alliance and once within
  // it.
  const auto add = [&]<class Requirement>(const char* what, bool holds, Requirement requirement) {
    cases.push_back({what, holds, std::move(requirement)});
  };
  const auto members = [](int32_t min, int32_t max) {
    config::AllianceMembersRequirement requirement;
    requirement.membersRange = config::IntRange{min, max};
    return requirement;
  };
  add("any size", true, config::AllianceMembersRequirement());
  // An upper bound of 0 means there is none, so 12 members satisfy 10 to 0.
  add("no upper bound", true, members(10, 0));
  add("too many", false, members(10, 11));

  const auto level = [](int32_t min) {
    config::AllianceLevelRequirement requirement;
    requirement.minAllianceLevel = min;
    return requirement;
  };
  add("level reached", true, level(4));
  // The alliance is at level 4, and the minimum itself is enough, as the case before shows.
  add("level not reached", false, level(5));

  const auto league = [](int32_t min, int32_t max) {
    config::AllianceLeagueLevelRequirement requirement;
    requirement.levelRange = config::IntRange{min, max};
    return requirement;
  };
  add("league in range", true, league(2, 2));
  // Unlike the number of members, a league without a range is never met here.
  add("no range", false, config::AllianceLeagueLevelRequirement());

  const auto project = [](const char* id) {
    config::AllianceProjectRequirement requirement;
    requirement.project_id = id;
    return requirement;
  };
  // The work on gate-2 implies that gate-1 is done, though no status mentions it. The level under
  // way doesn't count yet.
  add("project of a lower level", true, project("gate-1"));
  add("project under way", false, project("gate-2"));
  add("project not begun", false, project("moat-1"));

  const auto role = [](const char* id) {
    config::AllianceRoleRequirement requirement;
    requirement.role_id = id;
    return requirement;
  };
  add("role", true, role("officer"));
  add("another role", false, role("member"));
  // The unknown id falls back to "member", the default set below. The player is an officer, so the
  // case fails.
  add("unknown role stands for the default one", false, role("nobody"));

  config::GameConfig game;
  for (const char* id : {"gate-1", "gate-2", "moat-1"}) {
    config::AllianceProjectTemplate& made = game.allianceProjects.emplace_back();
    made.id = id;
    // Takes the first four characters as the path, so "gate-1" becomes "gate" at level 1. New ids
    // need a name of four letters and a level of one digit.
    made.upgradePath_id = made.id.substr(0, 4);
    made.level = made.id.back() - '0';
  }
  for (const char* id : {"officer", "member"}) game.allianceRoleConfigs.emplace_back().id = id;
  game.globals.Ensure().allianceDefaultRole_id = "member";
  const GameData data(std::move(game));
  DemoPlayer player(data);

  // Copied before the first run, because Check uses up what it gets. Outside an alliance each of
  // the answers turns to no, even for the requirement that accepts any size.
  std::vector<PlayerCase> outside = cases;
  for (PlayerCase& c : outside) c.holds = false;
  Check(std::move(outside), data, {player.user});

  model::AllianceTO to;
  // These numbers are what the cases above count on: level 4, league 2 and 12 members.
  to.id = "a";
  to.level = 4;
  to.league = 2;
  to.membersCount = 12;
  Alliance& alliance = player.context.Alliances().GetOrCreate("a", "A");
  alliance.PopulateFromTO(to);
  model::AllianceProjectStatusTO status;
  status.projectTemplateId = "gate-2";
  alliance.Projects().PopulateFromTO({status});
  // Has to come after the first run, which needs a player without an alliance.
  player.user.JoinAlliance(alliance, data.GetAllianceRoleConfigById("officer"));
  Check(std::move(cases), data, {player.user});
}

}  // namespace
}  // namespace vorn
