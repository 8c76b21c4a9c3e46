// Where the stand-in for the sign-in asks who the player is: one of this machine's accounts, or a
// new name. It stands in front of the curtain. However it goes without a name, he has declined.
#pragma once

#include <string>
#include <vector>

#include "platform/sign_in/stand_in_game_services.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class QVUIGrid;
class TextInput;

class LocalAccountDialog : public BaseDialog {
 public:
  static void Show(const std::vector<std::string>& names, StandInGameServices::OnChosen chosen);

  void Close() override;
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnDestroyed() override;
  void DimSubmit();
  void SubmitName();
  void Choose(const std::string& name);
  void Answer(const std::string& name);

  Handle<QVUIGrid> accounts_;
  Handle<TextInput> nameEntry_;
  Handle<ButtonSymbol> submit_;
  StandInGameServices::OnChosen chosen_;  // until it is told
};

}  // namespace vorn
