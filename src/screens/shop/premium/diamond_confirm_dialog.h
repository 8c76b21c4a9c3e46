// Asks the player before a noticeable amount of premium currency is spent.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class GameData;
class Label;

// The purpose of a price that spares the player a wait.
std::string WithoutWaiting(const std::string& name);

class DiamondConfirmDialog : public BaseDialog {
 public:
  using Answer = std::function<void(bool confirmed)>;

  static bool ShouldShow(const GameData& data, int32_t amount);
  // `purpose` is what the player gets for it; it may be empty. `answer` is called once, however the
  // dialog ends. Where it can't be opened, the result is null and the spending counts as confirmed.
  static DiamondConfirmDialog* Show(int32_t amount, const std::string& purpose, Answer answer);

  void Close() override { CloseAndAnswer(false); }
  void Declare(Settings& settings) override;

 private:
  void OnDestroyed() override;
  void ConfirmClicked();
  void CloseAndAnswer(bool confirmed);

  Handle<Label> purposeLabel_;  // may be left out
  Handle<Label> textLabel_;
  Answer answer_;
};

}  // namespace vorn
