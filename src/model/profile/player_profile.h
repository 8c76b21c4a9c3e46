// The state of one player: the user at this device (a UserProfile), an opponent, a rival, somebody
// in a replay. It is filled once from a PlayerTO and can be written back to one.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"
#include "model/profile/stored_resources.h"
#include "records/net/model.h"

namespace vorn {

class Alliance;
class AllianceMember;
class HomeWorld;
class PlayerCombiners;
class PlayerFaction;
class PlayerInfo;
class PlayerPerks;
class PlayerPowerCores;
class PlayerSquads;
class PlayerTroops;

class PlayerProfile {
 public:
  explicit PlayerProfile(ModelContext& context) : PlayerProfile(context, nullptr) {}
  virtual ~PlayerProfile();
  PlayerProfile(const PlayerProfile&) = delete;
  PlayerProfile& operator=(const PlayerProfile&) = delete;

  ModelContext& Context() const { return context_; }
  UserProfile* User() const { return user_; }  // this profile with all of its parts, if it has them
  // Whether it is that of the player at this device. Only that one tells the server anything; a
  // copy that was made to scout a base is a UserProfile too.
  bool IsSessionUser() const;
  // No other profile of the context ever has the same, nor one that is made where this one was.
  uint64_t Number() const { return number_; }

  // A snapshot shows another player: it has no home base, and its alliance is a copy of its own.
  virtual void PopulateFromTO(const model::PlayerTO& to, bool snapshot);
  model::PlayerTO PopulateToTO() const;

  // ---- Who it is ----
  std::string clide;  // the player's id; empty before the profile was filled
  const std::string& Name() const { return name_; }
  void SetName(std::string name);
  int32_t NameId() const { return nameId_; }  // makes the name unique
  void SetNameId(int32_t nameId);
  std::string UniqueName() const;  // "Ada#42"
  bool IsFemale() const;
  Event<> nameChanged;
  int64_t registrationTime = 0;  // [Unix ms]
  int64_t lastLoginTime = 0;     // [Unix ms]
  bool masked = false;           // others see this player's troops masked

  // ---- What the player has ----
  StoredResources resources;
  int64_t collectionPoints = 0;
  std::vector<std::string> claimedTutorialGiftIds;
  model::ProfileExtraTO profileExtra;
  model::SnsPreferenceTO snsPreference;

  PlayerInfo& Info() const { return *info_; }
  PlayerPerks& Perks() const { return *perks_; }
  PlayerTroops& Troops() const { return *troops_; }
  PlayerFaction& Faction() const { return *faction_; }
  PlayerSquads& Squads() const { return *squads_; }
  PlayerCombiners& Combiners() const { return *combiners_; }
  PlayerPowerCores& PowerCores() const { return *powerCores_; }

  // ---- The alliance ----
  AllianceMember* AllianceMembership() const { return allianceMembership_; }  // null: in none
  void SetAllianceMembership(AllianceMember* member);
  void JoinAlliance(Alliance& alliance, const config::AllianceRole* role);
  bool InAlliance() const { return allianceMembership_ != nullptr; }
  Alliance* GetAlliance() const;  // null: in none
  Event<> allianceMembershipChanged;
  // An application that waits for its answer, the latest if there are several; or the last answer.
  veskel::Box<model::AllianceMembershipRequestTO> membershipRequest;
  std::vector<model::AllianceMembershipRequestTO> earlierMembershipRequests;  // that wait, too

  // ---- The home base ----
  HomeWorld* World() const { return world_.get(); }  // null until it is loaded
  virtual void SetWorld(std::unique_ptr<HomeWorld> world);
  int32_t CastleLevel() const;  // 2 without a world

 protected:
  PlayerProfile(ModelContext& context, UserProfile* user);

  // Components are visited in the order in which they were added. Once all are there they are
  // attached, by the constructor of the class that adds the last ones.
  template <class Component>
  Component* Add() {
    auto component = std::make_unique<Component>(*this);
    Component* added = component.get();
    components_.push_back(std::move(component));
    return added;
  }
  void AttachComponents();

  virtual void OnAllianceMembershipChanged(AllianceMember* previous);
  void LoadVillage(const config::VillageLayout& layout);

 private:
  void Populate(const model::PlayerTO& to, bool snapshot);
  void PopulateAlliance(const model::PlayerTO& to, bool snapshot);

  ModelContext& context_;
  UserProfile* const user_;
  const uint64_t number_;
  model::ProfileTO record_;  // as it came, with what only the servers know
  std::string name_;
  int32_t nameId_ = 0;

  std::unique_ptr<Alliance> ownAlliance_;  // of a snapshot
  AllianceMember* allianceMembership_ = nullptr;
  Subscription memberChanged_;
  std::unique_ptr<HomeWorld> world_;

  std::vector<std::unique_ptr<PlayerComponent>> components_;
  PlayerInfo* info_;
  PlayerPerks* perks_;
  PlayerTroops* troops_;
  PlayerFaction* faction_;
  PlayerSquads* squads_;
  PlayerCombiners* combiners_;
  PlayerPowerCores* powerCores_;
};

}  // namespace vorn
