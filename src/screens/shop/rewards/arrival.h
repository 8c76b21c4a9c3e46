// Keeps its widget unseen and out of reach for a while, and then lets it spring into its place with
// a sound. So whoever is still tapping what was there before presses nothing by mistake. The wait
// stands still while the widget is inactive, so nothing arrives behind another dialog.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace vorn {

class Arrival : public Component {
 public:
  float delaySeconds = 0;  // still to wait
  Event<> began;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  float seconds_ = 0.25f;
  float startScale_ = 0.5f;
  std::string sound_;
};

}  // namespace vorn
