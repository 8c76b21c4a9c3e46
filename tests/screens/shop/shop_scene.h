// The demo's shop with more categories, and what the tests of the shop share.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <utility>

#include "config/access/live_config_handle.h"
#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "view/support/world_scene.h"

namespace vorn {

class ShopScene : public testing::Test, public WorldScene {
 protected:
  explicit ShopScene(std::string moreConfig = {})
      : WorldScene(SessionOptions{.moreConfig = std::move(moreConfig)}) {}

  static const config::ShopCategory& Category(std::string_view id) {
    return *Data().GetShopCategoryById(id);
  }

  // From now on the offers of demo/live.txtpb run.
  void PublishLiveOffers() { Publish(Online().Live().BakedConfig()); }
  void WithdrawLiveOffers() {
    Pass(std::chrono::seconds(1));  // or it would be no later version
    Publish({});
  }

  bool IsShown(std::string_view name) const { return Object(name).IsActiveInHierarchy(); }
  std::string DialogOnTop() const {
    return ui.GetCurrentDialog() ? ui.GetCurrentDialog()->ClassName() : "";
  }

 private:
  void Publish(liveconfig::LiveConfig live) {
    Republish(live, Online().Context().Now());
    Online().Live().ReceiveUpdate(std::move(live));
    RunFrames(2);
  }
};

}  // namespace vorn
