// A player who gives every question the same answer, and what was asked and shown.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/requirements/base_predicate.h"

namespace vorn {

// Questions are answered before the call returns, so a remedy never waits for this interface.
class RecordingUi : public PlayerUi {
 public:
  bool agrees = true;
  // The limit itself is included: 100 is asked about, 99 is not.
  int32_t confirmFrom = 100;  // [premium currency]

  std::vector<RequirementDialogData> dialogs;
  std::vector<std::string> events;  // all the rest

  void ShowMessage(const std::string& message) override { events.push_back(message); }
  void ShowRequirement(const RequirementDialogData& dialog,
                       std::function<void(bool)> answer) override {
    // Recorded before the answer is given, because the answer may continue the remedy and lead to
    // another question; the order of the records would suffer otherwise.
    dialogs.push_back(dialog);
    answer(agrees);
  }
  bool MustConfirmSpending(int32_t amount) override { return amount >= confirmFrom; }
  void ConfirmSpending(int32_t amount, const std::string& purpose,
                       std::function<void(bool)> answer) override {
    events.push_back("confirm " + std::to_string(amount) +
                     (purpose.empty() ? "" : " for " + purpose));
    answer(agrees);
  }
  void OpenPremiumShop() override { events.push_back("premium shop"); }
  void DirectToShop(const config::BuildingTemplate& building) override {
    events.push_back("buy " + building.id);
  }
  bool CanPointToBuilding() override { return true; }
  void PointToBuilding(int32_t id) override { events.push_back("point to " + std::to_string(id)); }
};

// The context takes ownership. The returned reference holds only until the context gets another
// interface or ends.
inline RecordingUi& RecordUi(ModelContext& context) {
  auto ui = std::make_unique<RecordingUi>();
  RecordingUi& recording = *ui;
  context.ports.ui = std::move(ui);
  return recording;
}

// How a remedy ended: "success", "cancelled", "unmet" or, before it has, "open".
struct Outcome {
  std::string text = "open";
  BasePredicate::Done Done() {
    // The callback keeps a pointer to this object, so the Outcome must stay in place until the
    // remedy has ended. It may serve several remedies in turn; the last result stands.
    return [this](RequirementActionResult result) {
      text = result.cancelled ? "cancelled" : result.success ? "success" : "unmet";
    };
  }
};

}  // namespace vorn
