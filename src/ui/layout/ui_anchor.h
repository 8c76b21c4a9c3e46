// A ScreenAnchor that, with notchSupport="true", keeps clear of the device's notch and corners.
#pragma once

#include "engine/widgets/layout/screen_anchor.h"

namespace vorn {

class UIAnchor : public ScreenAnchor {
 public:
  void Declare(Settings& settings) override;

 private:
  Insets SafeArea() const override;

  bool notchSupport_ = false;
};

}  // namespace vorn
