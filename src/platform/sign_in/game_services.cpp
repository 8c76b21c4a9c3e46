/*
 * Lets IfLocal decide whether the game has a service for games.
 */
#include "platform/sign_in/game_services.h"

#include "platform/sign_in/stand_in_game_services.h"

namespace vorn {

GameServices* GameServices::Find() {
  return IfLocal<StandInGameServices>();
}

}  // namespace vorn
