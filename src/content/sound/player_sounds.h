// For the length of a session: plays what the player's rules post, and loads his faction's sounds.
#pragma once

#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

class ModelContext;

class PlayerSounds {
 public:
  explicit PlayerSounds(ModelContext& context);  // which outlives it
  ~PlayerSounds();

  // After the login. When he picks a faction they are loaded by themselves.
  void LoadFactionSounds();
  void LoadAltFactionSounds();  // when a squad is saved; nothing until he has a rival's troop

 private:
  ModelContext& context_;
  bool altFactionSFXLoaded_ = false;
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
