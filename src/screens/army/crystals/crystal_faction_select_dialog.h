// Has the player choose whose crystals he wants to see in the shop: one card for each side.
#pragma once

#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVUIGrid;

class CrystalFactionSelectDialog : public BaseDialog {
 public:
  static CrystalFactionSelectDialog* Show(
      const std::vector<const config::ShopCategory*>& categories);

  bool IsBlocking() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  Handle<QVUIGrid> crystalButtons_;
};

}  // namespace vorn
