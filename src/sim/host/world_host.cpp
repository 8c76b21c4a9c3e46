/*
 * Owns the three services a world calls on, starting with the base classes so that the getters
 * have something to return from the beginning.
 */
#include "sim/host/world_host.h"

#include "sim/host/battle_host.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_presenter.h"

namespace vorn {

WorldHost::WorldHost(ModelContext& context)
    : context_(context),
      home_(std::make_unique<HomeActions>()),
      battle_(std::make_unique<BattleHost>()),
      presenter_(std::make_unique<WorldPresenter>()) {}

// Defined here because deleting the services needs their complete types.
WorldHost::~WorldHost() = default;

void WorldHost::SetHome(std::unique_ptr<HomeActions> home) {
  // Destroys the former service, so references from Home() end here.
  home_ = std::move(home);
}

void WorldHost::SetBattle(std::unique_ptr<BattleHost> battle) {
  battle_ = std::move(battle);
}

void WorldHost::SetPresenter(std::unique_ptr<WorldPresenter> presenter) {
  presenter_ = std::move(presenter);
}

}  // namespace vorn
