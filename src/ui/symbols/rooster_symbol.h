// A badge that counts what is new behind a button, and is gone at 0; see ui/parts/badge.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class RoosterSymbol : public Component {
 public:
  void Refresh(int32_t count);

  // The badge keeps the formula, which therefore captures handles. It may be empty.
  void SetRoosterFormula(std::function<int32_t()> formula);
  void Refresh();  // by the formula, if there is one

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { Refresh(count_); }
  void OnEnabled() override { Refresh(); }  // a dialog above it may have changed the count
  void OnFrame() override;

  Handle<Label> countLabel_;
  Handle<SceneObject> rooster_;  // the badge itself
  int32_t count_ = 0;
  int32_t capValue_ = 9;  // a greater count reads "!"
  bool refreshEveryFrame_ = false;

  std::function<int32_t()> formula_;
};

}  // namespace vorn
