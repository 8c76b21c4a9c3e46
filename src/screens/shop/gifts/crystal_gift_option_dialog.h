// Asks whether a crystal that the player buys is for himself or for somebody in his alliance,
// ui/shop/gifts/choice. A friend is chosen and may be written to before anything is paid.
#pragma once

#include <optional>
#include <string>

#include "model/shop/chest_purchase.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceMember;
class Label;
class UIScalingSprite;

// Only what costs premium currency is for friends too, and only a member of an alliance has some.
// Crystals that run out of prizes aren't: nobody knows what a friend still lacks.
bool CanBeGifted(const ChestPurchase& purchase);

class CrystalGiftOptionDialog : public BaseDialog {
 public:
  // As that faction's players see the crystal; null: the user's. Null if one is open already.
  static CrystalGiftOptionDialog* Show(const ChestPurchase& purchase,
                                       const config::FactionConfig* faction);

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::FactionConfig* faction);
  void BuyForMyself();
  void BuyAsGift();
  void OpenMessageDialog(AllianceMember& recipient);

  Handle<UIScalingSprite> crystalPortrait_;
  Handle<Label> description_;
  std::optional<ChestPurchase> purchase_;
};

}  // namespace vorn
