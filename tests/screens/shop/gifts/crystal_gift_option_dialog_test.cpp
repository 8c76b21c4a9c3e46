/*
 * Checks that the gift dialog looks at the player's membership when the button is tapped: he opens
 * it as an alliance member, loses the alliance, and the tap ends in a plain BasicDialog.
 */
#include "screens/shop/gifts/crystal_gift_option_dialog.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "model/alliance/alliance_registry.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(CrystalGiftOptionDialog, TellsWhoeverHasJustBeenThrownOutThatHeHasNoFriends) {
  UiScene scene;
  User().JoinAlliance(Online().Context().Alliances().GetOrCreate("watch", "Watch"), nullptr);
  CrystalGiftOptionDialog::Show({*Data().GetShopChestById("buy-copper-crystal")}, nullptr);
  scene.RunSeconds(1);
  // The dialog is already open here, so a check made only in Show would have passed.
  User().SetAllianceMembership(nullptr);
  scene.Tap("asGift");
  scene.RunSeconds(1);
  EXPECT_TRUE(dynamic_cast<BasicDialog*>(scene.ui.GetCurrentDialog()));
}

}  // namespace
}  // namespace vorn
