// Asks for the player's consent: a message, a button to accept, and links to the two documents. He
// can't decline, only leave the game.
#pragma once

#include <functional>
#include <string>

#include "ui/dialogs/basic_dialog.h"

namespace vorn {

class BakedText;

class GDPRDialog : public BasicDialog {
 public:
  // Null if its template doesn't load.
  static GDPRDialog* Show(const BakedText& texts, std::function<void()> onAccepted);

  void BackClicked() override {}
  void CloseFromEscKey() override;  // asks whether to quit

  void Declare(Settings& settings) override;

 private:
  void SetUp(const BakedText& texts, std::function<void()> onAccepted);

  Handle<ButtonSymbol> termsButton_, privacyButton_;
};

}  // namespace vorn
