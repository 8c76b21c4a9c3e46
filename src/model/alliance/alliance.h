// An alliance as far as the rules of the player ask about it. The social layer keeps these current
// and adds the rest: chat, donations, the screens.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/perks_collection.h"
#include "model/profile/stats_map.h"
#include "records/net/model.h"

namespace vorn {

class Alliance;
class GameData;
class ModelContext;

// A player's place in an alliance. It stays where it is as long as its alliance, also when the
// player has left.
class AllianceMember {
 public:
  AllianceMember(Alliance& ofAlliance, std::string playerId);

  Alliance* const alliance;
  const std::string clide;
  std::string name;
  veskel::Box<config::PersonalFlag> flag;
  StatsMap stats;

  // Null only when the config has no default role either.
  const config::AllianceRole* Role() const { return role_; }
  void SetRole(const config::AllianceRole* role);

  bool WasRemoved() const { return wasRemoved_; }

  // A new role, or the player has left.
  Event<AllianceMember&> changed;

 private:
  friend Alliance;

  const config::AllianceRole* role_;
  bool wasRemoved_ = false;
};

class Alliance {
 public:
  Alliance(const ModelContext& context, std::string id, std::string name);
  ~Alliance();
  Alliance(const Alliance&) = delete;
  Alliance& operator=(const Alliance&) = delete;

  // An older record than the last one changes nothing.
  void PopulateFromTO(const model::AllianceTO& to);
  model::AllianceTO PopulateToTO() const;

  const ModelContext& Context() const { return context_; }
  const std::string& Id() const { return to_.id; }
  const std::string& Name() const { return to_.name; }
  int32_t Level() const { return to_.level; }
  int32_t LeagueLevel() const { return to_.league; }
  const std::string& Motd() const { return to_.motd; }  // the message of the day
  PerksCollection& Perks() { return perks_; }
  const PerksCollection& Perks() const { return perks_; }

  // ---- The members ----
  // In the order in which they were first seen. Until the list was loaded these are only those that
  // the client came across.
  const std::vector<AllianceMember*>& Members() const { return members_; }
  AllianceMember* FindMember(std::string_view clide) const;  // null when there is none
  AllianceMember& FindOrCreateMember(std::string_view clide);
  void RemoveMember(AllianceMember& member);

  // Before the list was loaded, as many as the server said.
  int32_t GetMemberCount() const;
  void SetMembersLoaded(bool loaded) { membersLoaded_ = loaded; }

  // ---- The projects ----
  // The status of the highest level of that line of projects; null without one.
  const model::AllianceProjectStatusTO* GetProject(std::string_view upgradePathId) const;
  void SetProject(const model::AllianceProjectStatusTO& status);

 private:
  const ModelContext& context_;
  model::AllianceTO to_;
  int64_t modifiedTime_ = -1;  // of the record that was read last
  PerksCollection perks_;

  std::vector<std::unique_ptr<AllianceMember>> everyMember_;  // also those that left
  std::vector<AllianceMember*> members_;
  bool membersLoaded_ = false;

  std::vector<model::AllianceProjectStatusTO> projects_;
};

// The alliances that this device knows, one object for each.
class AllianceRegistry {
 public:
  explicit AllianceRegistry(const ModelContext& context) : context_(context) {}
  Alliance& GetOrCreate(const std::string& id, const std::string& name);

 private:
  const ModelContext& context_;
  std::map<std::string, std::unique_ptr<Alliance>, std::less<>> alliances_;
};

// ---- The roles of the config ----
// The default role stands in for an unknown one; null when there is none either.
const config::AllianceRole* GetRole(const GameData& data, std::string_view roleId);
const config::AllianceRole* GetDefaultRole(const GameData& data);

}  // namespace vorn
