// For the length of a session: plays what the player's rules post, and loads his faction's sounds.
#pragma once

#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class ModelContext;
struct FactionSound;

class PlayerSounds {
 public:
  explicit PlayerSounds(ModelContext& context);  // which outlives it
  ~PlayerSounds();

  // After the login. When he picks a faction they are loaded by themselves.
  void LoadFactionSounds();
  void LoadAltFactionSounds();  // when a squad is saved; nothing until he has a rival's troop

 private:
  bool LoadAllOf(const std::vector<FactionSound>& sounds);  // gives whether there were any

  ModelContext& context_;
  bool altFactionSFXLoaded_ = false;
  std::vector<std::string> lines_;  // the ids of the factions' voice lines
  std::vector<Subscription> subscriptions_;
  RoutineOwner loads_;
};

}  // namespace vorn
