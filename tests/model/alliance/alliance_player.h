// Ada, an officer of Amber Hall, in a small game that has roles, projects and a lords' chat.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/logging/captured_log.h"
#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/chat/chats_manager.h"
#include "model/context/demo_player.h"
#include "model/notifications/notifications_manager.h"
#include "records/config/requirement.h"

namespace vorn {

// The config is returned by value, so a test can alter its own copy before building GameData from
// it.
inline config::GameConfig AllianceGame() {
  config::GameConfig game;
  // The returned pointer is used before the next role is added, so nothing relies on entries
  // keeping their address while the list grows.
  const auto addRole = [&](const char* id, uint32_t limit, std::vector<std::string> changes) {
    config::AllianceRole& role = game.allianceRoleConfigs.emplace_back();
    role.id = id;
    role.maxLimit = limit;
    role.changeRoles_id = std::move(changes);
    return &role;
  };
  addRole("king", 1, {"king", "officer", "member"});
  // The perk type ties the limit to the hall: one officer at first, two with the perk "hall-1".
  addRole("officer", 1, {"member"})->perkModifierType =
      config::PerkModifierType::AllianceLordCapAdd;
  // A limit of 0 means that any number of players may hold the role.
  addRole("member", 0, {});
  addRole("jester", 0, {})->roleIsDisabled = true;

  // Each level of the hall makes room for as many more officers.
  for (const int32_t level : {1, 2, 3}) {
    // Project and perk share one id. Finishing "hall-2" therefore gives the perk "hall-2", whose
    // value is 2.
    config::AllianceProjectTemplate& project = game.allianceProjects.emplace_back();
    project.id = "hall-" + std::to_string(level);
    project.upgradePath_id = "hall";
    project.level = level;
    project.famePoints = 10;
    project.cooldownSeconds = 60;
    // Donations are measured against this amount: 80 given is a progress of 0.8.
    project.resourceRequired.Ensure().amount = 100;
    project.perks_id = {project.id};
    config::ValueModifierPerk perk;
    perk.id = project.id;
    perk.perkType = config::PerkModifierType::AllianceLordCapAdd;
    perk.value = static_cast<float>(level);
    game.perks.emplace_back(perk);
  }

  config::AllianceRoleRequirement isOfficer;
  isOfficer.id = "is-officer";
  isOfficer.role_id = "officer";
  game.requirements.emplace_back(isOfficer);

  config::Globals& globals = game.globals.Ensure();
  globals.allianceCreatorRole_id = "king";
  globals.allianceDefaultRole_id = "member";
  globals.lordChannelRequirement_id = "is-officer";
  globals.chatBBCodeChannels = {"Lords"};
  return game;
}

struct AlliancePlayer : DemoPlayer {
  // Built on the first call and then shared by all players that bring no data of their own, so
  // role pointers can be compared across them.
  static const GameData& Data() {
    static const GameData data(AllianceGame());
    return data;
  }
  // Looks only in the shared Data(). A test with its own GameData has to call GetRole on that
  // instead, or the pointers will not match.
  static const config::AllianceRole* Role(std::string_view id) { return GetRole(Data(), id); }

  explicit AlliancePlayer(const GameData& data = Data()) : DemoPlayer(data) {
    // Ensure() creates the optional part, so it has to come before the first use of -> on the same
    // field.
    model::PlayerTO to;
    to.profile.Ensure().clide = "ada";
    to.profile->name = "Ada";
    to.profile->allianceRole = "officer";
    to.alliance.Ensure().id = "amber";
    to.alliance->name = "Amber Hall";
    user.PopulateFromTO(to, /*snapshot=*/false);
  }

  // With a new id, unless it has one.
  void Receive(commands::NotificationTO to, NotificationPeriod period = NotificationPeriod::Live) {
    // Only generated ids raise the counter: the first is "news-1". A caller who sets the id can
    // send the same notification twice.
    if (to.id.empty()) to.id = "news-" + std::to_string(++received);
    context.Notifications().Add(std::move(to), period);
  }

  std::vector<std::string> Lines(ChatScope scope) {
    std::vector<std::string> lines;
    for (const auto& item : chat.GetScopeChannel(scope).Chats())
      lines.push_back(item->GetBasicText());
    return lines;
  }

  CapturedLog log;
  // These initializers run before the constructor's body, so Amber Hall is already in the registry
  // when the user's data names it.
  Alliance& alliance = context.Alliances().GetOrCreate("amber", "Amber Hall");
  AllianceMembers& members = alliance.Members();
  ChatsManager& chat = context.Chat();
  int received = 0;
};

}  // namespace vorn
