// One slice of a player's state: the troops, the quests, the perks and so on. A profile owns its
// components and visits them in a fixed order.
#pragma once

#include "records/forward.h"

namespace vorn {

class ModelContext;
class PlayerProfile;
class UserProfile;

class PlayerComponent {
 public:
  explicit PlayerComponent(PlayerProfile& profile) : profile_(profile) {}
  virtual ~PlayerComponent() = default;
  PlayerComponent(const PlayerComponent&) = delete;
  PlayerComponent& operator=(const PlayerComponent&) = delete;

  // All components of the profile exist: the place to subscribe to siblings. Their handlers then
  // run in the order of the components.
  virtual void Attach() {}

  virtual void PopulateFromTO(const model::PlayerTO&) {}
  // Every component has read the record.
  virtual void FinishedPopulatingFromTO() {}
  virtual void PopulateToTO(model::PlayerTO&) const {}

  PlayerProfile& Profile() const { return profile_; }
  UserProfile* User() const;  // null for any other player's profile
  ModelContext& Context() const;

 private:
  PlayerProfile& profile_;
};

}  // namespace vorn
