/*
 * Brings the player to the space bridge or to the crystals in the shop. Both ways to the bridge
 * wait until no curtain is held and then start the routine OpenSpaceBridge, which loads the dialog
 * behind a curtain and afterwards goes on to the shop or to a crystal, if asked to. The ways to
 * the shop look for categories of crystals first and turn to the category that sells a given chest
 * only if there are none.
 */
#include "screens/army/crystals/crystal_shop.h"

#include <string>
#include <utility>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "foundation/collections/lists.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/meta.h"
#include "records/config/reward.h"
#include "records/config/ui.h"
#include "screens/army/crystals/crystal_faction_select_dialog.h"
#include "screens/army/crystals/space_bridge_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// `crystal` is the id of one to be opened, or empty.
FrameRoutine OpenSpaceBridge(const config::FactionConfig* shopFaction, std::string crystal) {
  // A handle, because frames pass between loading the dialog and using it, and it may be gone by
  // then.
  Handle<SpaceBridgeDialog> bridge;
  {
    // The lock lives until the end of this block, so the curtain stays until the bridge has been
    // loaded and has had a frame.
    const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
    co_await NextFrame();
    co_await Transition::WaitUntilFadedIn();
    // Started only after the curtain has faded in, since the progress is written on it.
    const RoutineHandle loading = PreloadSpaceBridge();
    while (loading.IsRunning()) co_await NextFrame();
    bridge = RootUI::LoadShowDialog<SpaceBridgeDialog>(&config::UIConfig::spaceBridgeDialog);
    co_await NextFrame();
  }
  if (shopFaction) GoToCrystalShop(shopFaction);
  if (crystal.empty()) co_return;
  while (Transition::Transitioning()) co_await NextFrame();
  // Waits for the curtain to be gone, so that the player sees the crystal being opened.
  if (bridge) bridge->OpenNext(std::move(crystal));
}

// Whether there is any tab of crystals. `faction` may be null.
bool OpenCrystalCategory(const config::FactionConfig* faction) {
  const auto categories = ShopConfigUtils::GetShopCategoriesByType(
      Online().Context(), config::ShopCategoryType::ShopCategoryTypeCrystal);
  if (categories.empty()) return false;
  // Find gives a pointer to the entry, hence the double dereference below. Without a faction
  // nothing matches.
  const auto* own = Find(categories, [faction](const config::ShopCategory* category) {
    return faction && category->faction_id == faction->id;
  });
  // A lone category is opened even if it belongs to another faction; with 2 or more and no match
  // the player chooses.
  if (own || categories.size() == 1) {
    ShopDialog::ShowCategory(own ? **own : *categories.front());
  } else {
    CrystalFactionSelectDialog::Show(categories);
  }
  return true;
}

void OpenCategoryThatSells(std::string_view chestId) {
  const auto* category = ShopConfigUtils::GetChestShopCategory(Online().Context(), chestId);
  if (category) ShopDialog::ShowCategory(*category);
}

}  // namespace

// A dialog that has just been closed for it may be leaving behind a curtain of its own.
void ShowSpaceBridge(const config::FactionConfig* shopFaction) {
  Transition::WhenReleased([shopFaction] { Scenes().Start(OpenSpaceBridge(shopFaction, "")); });
}

void OpenOnSpaceBridge(const config::ChestReward* crystal) {
  // Takes along the id and not the reward, which needn't last until the curtain is released.
  Transition::WhenReleased([id = crystal ? crystal->chestId_id : ""] {
    Scenes().Start(OpenSpaceBridge(nullptr, id));
  });
}

RoutineHandle PreloadSpaceBridge() {
  return Service<ResourceLoader>().PreloadBySingleAssetId(
      [](const GameData& data) { return data.UIConfig().spaceBridgeBackground_id; },
      [](float total, float, const std::string& text) {
        Transition::SetProgress(total);
        Transition::SetText(text);
      });
}

void GoToCrystalShop(const config::FactionConfig* faction) {
  // A faction without a tab of its own doesn't lead here; that takes a shop with no category of
  // crystals at all.
  if (!OpenCrystalCategory(faction)) OpenCategoryThatSells({});
}

void GoToCrystalShop(std::string_view chestId) {
  // The chest's id counts only if there is no category of crystals. Otherwise a lone one opens, or
  // the player chooses among several.
  if (!OpenCrystalCategory(nullptr)) OpenCategoryThatSells(chestId);
}

}  // namespace vorn
