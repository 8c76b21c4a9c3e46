// A flag for an alliance, ui/together/alliance/flag_creator: one emblem in one colour.
#pragma once

#include <functional>

#include "records/config/values.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class EmblemSymbol;
class GenericSelectorGrid;
class Sprite;

// An emblem or a colour to choose.
class FlagPaletteItem : public Component {
 public:
  void Setup(const config::EmblemLayer& emblem, const config::FlagColour* colour, bool chosen);
  void Setup(const config::FlagColour& colour, bool chosen);

  void Declare(Settings& settings) override;

 private:
  Handle<EmblemSymbol> emblem_;  // one of the two
  Handle<Sprite> sprite_;
};

class FlagCreatorDialog : public BaseDialog {
 public:
  using OnConfirmed = std::function<void(const config::AllianceFlag&)>;
  static FlagCreatorDialog* Show(const config::AllianceFlag& flag, OnConfirmed onConfirmed);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void Choose(const config::EmblemLayer* emblem, const config::FlagColour* colour);
  void OnConfirm();

  Handle<GenericSelectorGrid> emblems_, colours_;
  Handle<EmblemSymbol> emblemSymbol_;  // the flag

  config::AllianceFlag flag_;
  OnConfirmed onConfirmed_;
};

}  // namespace vorn
