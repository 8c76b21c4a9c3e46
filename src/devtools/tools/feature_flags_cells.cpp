/*
 * Fills the rows of the feature screen and turns their clicks and typing into changes of the live
 * tunables. Show() stores the screen and the tunable in the row, and the handlers of later clicks
 * depend on both. A handler edits the client's tunables in place and then tells the screen through
 * Changed(). The step sizes of numbers are kept outside the rows, in a service, so they survive a
 * row being filled anew.
 */
#include "devtools/tools/feature_flags_cells.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "devtools/tools/tunable_editing.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/letter_case.h"
#include "session/client.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {
namespace {

// A number keeps its steps while it is stepped, also when it nears 0; typing finds new ones.
struct KeptSteps {
  // The key is the tunable's address and the axis, so the parts of a vector have steps of their
  // own.
  std::map<std::pair<const Tunable*, size_t>, std::array<double, 4>> all;
};

// Short, since eight of them stand in a row: ".0001", "10k".
std::string StepText(double step) {
  // 25000 becomes "25k", while a million is left to {:g}, which writes "1e+06". Below 1 the
  // leading zero goes: "0.5" becomes ".5".
  if (step >= 1e4 && step < 1e6) return fmt::format("{:g}k", step / 1000);
  const std::string text = fmt::format("{:g}", step);
  return text.starts_with("0.") ? text.substr(1) : text;
}

GameFeatures& Live() {
  return Client::Instance().tunables;
}

}  // namespace

// ---- Categories ----

void FeatureCategoryCell::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("labels", labels_);
  settings.Require("whenFolded", whenFolded_);
  settings.Require("whenUnfolded", whenUnfolded_);
  settings.Action("Clicked", this, &FeatureCategoryCell::Clicked);
}

void FeatureCategoryCell::Show(FeatureFlagsUI& screen, const std::string& category, bool unfolded) {
  screen_ = &screen;
  category_ = category;
  for (Label* label : labels_) label->SetText(ToUpper(category));
  whenFolded_->SetActive(!unfolded);
  whenUnfolded_->SetActive(unfolded);
}

REGISTER_COMPONENT(FeatureCategoryCell);

void FeatureCell::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("group", group_);
  settings.Require("name", name_);
  settings.Require("whenUnused", whenUnused_);
}

void FeatureCell::ShowName(FeatureFlagsUI& screen, const Tunable& tunable,
                           std::string_view ending) {
  constexpr int32_t kLeastHeight = 16;  // [units]; else it couldn't be made larger again
  screen_ = &screen;
  tunable_ = &tunable;
  // "UI_FeaturesUISize" splits at 3 into "UI_" and "FeaturesUISize". Without an underscore find()
  // gives npos, the largest size_t, and adding 1 wraps it to 0, so the group is empty and the name
  // whole.
  const size_t split = tunable.name.find('_') + 1;  // 0 without one
  group_->SetText(std::string(tunable.name.substr(0, split)));
  name_->SetText(std::string(tunable.name.substr(split)) + std::string(ending));
  whenUnused_->SetActive(!tunable.isUsed);
  Object().Get<Widget>()->SetHeight(std::max(Live().UI_FeaturesUISize, kLeastHeight));
}

// ---- Numbers ----

void FeatureNumberCell::Declare(Settings& settings) {
  FeatureCell::Declare(settings);
  settings.Require("downLabels", downLabels_);
  settings.Require("upLabels", upLabels_);
  settings.Require("value", value_);
  settings.Require("stepping", stepping_);
  settings.Require("typing", typing_);
  settings.Require("field", field_);
  settings.Action("StepClicked", this, &FeatureNumberCell::StepClicked);
  settings.Action("AdjustClicked", this, &FeatureNumberCell::AdjustClicked);
  settings.Action("DoneClicked", this, &FeatureNumberCell::DoneClicked);
}

void FeatureNumberCell::OnCreated() {
  Listen(field_->changed, [this] { Typed(); });
}

void FeatureNumberCell::Show(FeatureFlagsUI& screen, const Tunable& tunable, size_t axis) {
  constexpr std::array<std::string_view, 3> kAxes{" x", " y", " z"};
  // Only a Vector3 has parts to tell apart, so other numbers get no ending, and the axis is looked
  // up for vectors alone.
  const bool isVector = std::holds_alternative<Vector3 GameFeatures::*>(tunable.member);
  axis_ = axis;
  ShowName(screen, tunable, isVector ? kAxes.at(axis) : "");

  const TunableNumber number(tunable, axis);
  const bool isTyped = screen.IsEditing(tunable, axis);
  stepping_->SetActive(!isTyped);
  typing_->SetActive(isTyped);
  // While the number is being typed, its field is left alone; a refresh would otherwise overwrite
  // the unfinished text.
  if (isTyped) return;
  // try_emplace() leaves an existing entry as it is, so the steps computed here count only if none
  // are kept for this number.
  steps_ =
      Service<KeptSteps>().all.try_emplace({&tunable, axis}, number.Steps(Live())).first->second;
  for (size_t i = 0; i < steps_.size(); ++i) {
    downLabels_.at(i)->SetText("-" + StepText(steps_[i]));
    upLabels_.at(i)->SetText("+" + StepText(steps_[i]));
  }
  value_->SetText(number.Text(Live()));
}

void FeatureNumberCell::StepClicked(int32_t step) {
  // The buttons count from 1 and the sign gives the direction: 2 adds steps_[1], -2 subtracts it.
  // 0 belongs to no button, and at() would throw on it.
  const double by = step > 0 ? steps_.at(step - 1) : -steps_.at(-step - 1);
  if (TunableNumber(*tunable_, axis_).Step(Live(), by)) screen_->Changed(*tunable_);
}

void FeatureNumberCell::AdjustClicked() {
  // The kept steps are dropped, so that the number gets new ones to fit its size when it is next
  // shown for stepping.
  Service<KeptSteps>().all.erase({tunable_, axis_});
  screen_->Edit(tunable_, axis_);
  field_->SetText(TunableNumber(*tunable_, axis_).Text(Live()));
  field_->SetFocus(true);
}

void FeatureNumberCell::Typed() {
  // The field may report a change before the first Show(), when there is no screen, or while
  // another number is being edited; neither may write a value.
  if (!screen_ || !screen_->IsEditing(*tunable_, axis_)) return;
  const TunableNumber number(*tunable_, axis_);
  // Taken before Parse() writes the live value, so that the screen hears only of a number that
  // really differs.
  const std::string before = number.Text(Live());
  if (number.Parse(Live(), field_->Text()) && number.Text(Live()) != before) {
    screen_->Changed(*tunable_);
  }
}

REGISTER_COMPONENT(FeatureNumberCell);

// ---- Choices ----

void FeatureChoiceCell::Declare(Settings& settings) {
  FeatureCell::Declare(settings);
  settings.Require("choices", choices_);
  settings.Action("ChoiceClicked", this, &FeatureChoiceCell::ChoiceClicked);
}

void FeatureChoiceCell::Show(FeatureFlagsUI& screen, const Tunable& tunable) {
  ShowName(screen, tunable);
  const std::vector<std::string> names = ChoicesOf(tunable);
  // Buttons beyond the tunable's choices are hidden, as a row may have shown one with more of them
  // before.
  for (size_t i = 0; i < choices_.size(); ++i) {
    ButtonSymbol& choice = *choices_[i];
    choice.Object().SetActive(i < names.size());
    if (i >= names.size()) continue;
    choice.SetText(names[i]);
    // The present choice looks pressed and can't be clicked. The others are enabled explicitly,
    // since any of them may have been the pressed one until now.
    i == GetChoice(Live(), tunable) ? choice.DisableUsingPressedState() : choice.Enable();
  }
}

void FeatureChoiceCell::ChoiceClicked(int32_t choice) {
  // No test for a real change is needed, because the button of the present choice is disabled.
  SetChoice(Live(), *tunable_, choice);
  screen_->Changed(*tunable_);
}

REGISTER_COMPONENT(FeatureChoiceCell);

}  // namespace vorn
