// The frame of a dialog, ui/parts/dialog: its title and description, and what its close and back
// buttons do.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class DialogSymbol : public Component {
 public:
  // Those that no screen has set by the dialog's first frame become the dialog's own.
  std::function<void()> closeClicked, backClicked;

  void SetTitle(std::string text);
  void SetDesc(std::string text);  // an empty one takes no room
  void SetBackButtonVisible(bool visible);

  void Declare(Settings& settings) override;

 private:
  void OnCloseClicked() { Run(closeClicked); }
  void OnBackClicked() { Run(backClicked); }
  static void Run(std::function<void()> handler);  // a copy, since it may replace itself

  Handle<Label> title_, desc_;
  Handle<SceneObject> back_;
};

}  // namespace vorn
