// A home base as a client shows it: with its director, the player's troops and his drones.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sim/home/life/canvas_troop_controller.h"
#include "sim/home/test_home.h"
#include "sim/host/world_presenter.h"
#include "sim/movement/home/canvas_troop_nav.h"

namespace vorn {

struct LivelyHome : TestHome {
  // Stands in for the client's screen. Loads do not finish by themselves: their callbacks are
  // stored in order, and a test calls one when the troop should be ready.
  struct Device : WorldPresenter {
    int32_t MaxCanvasTroops() const override { return maxTroops; }
    void LoadCanvasTroop(const config::TroopTemplate&, const config::PowerCoreTemplate*,
                         std::function<void()> done) override {
      loads.push_back(std::move(done));
    }

    // Set this before LogIn if the first troops are to be limited.
    int32_t maxTroops = 20;
    std::vector<std::function<void()>> loads;
  };

  explicit LivelyHome(std::string_view moreConfig = kWalker) : TestHome(moreConfig) {
    // Both settings are made before any base is loaded, so the first world already finds a screen.
    host.headless = false;
    host.SetPresenter(std::make_unique<Device>());
  }

  // As a Lumarch player. `troops` is the text of his TroopLevelsTO.
  void LogIn(const std::string& layout, const std::string& troops = "") {
    Load(FromText<config::VillageLayout>(layout),
         FromText<model::PlayerTO>(R"(profile { faction: "lumarch" } troopLevels {)" + troops +
                                   "}"));
  }

  // The cast holds as long as nobody replaces the presenter set in the constructor.
  Device& Screen() { return static_cast<Device&>(host.Presenter()); }
  CanvasTroopController& Troops() { return *World().FindComponent<CanvasTroopController>(); }

  template <class Component>
  std::vector<Component*> All() {
    std::vector<Component*> found;
    for (const TileEntity* entity : World().Entities().All()) {
      auto* component = entity->FindComponent<Component>();
      // Removed entities may still be in the list, so they are left out. The result keeps the
      // list's order, which lets tests take the first or last.
      if (component && !entity->IsRemoved()) found.push_back(component);
    }
    return found;
  }
};

}  // namespace vorn
