// Where the stand-in store asks whether to pay, and says that no money is charged. It stands in
// front of the curtain. However it goes, other than by its button, is a no.
#pragma once

#include "platform/store/stand_in_store.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class StoreSheet : public BaseDialog {
 public:
  static void Show(const StoreProduct& product, StandInStore::OnAnswer answer);

  void Close() override;
  void Declare(Settings& settings) override;

 private:
  void OnDestroyed() override;
  void PayClicked();
  void Answer(bool pays);

  Handle<Label> productName_, price_;
  StandInStore::OnAnswer answer_;  // until it is given
};

}  // namespace vorn
