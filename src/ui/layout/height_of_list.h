// Gives its widget the height that the list in it needs, within limits. So a dialog without a
// height of its own closes up around a few rows:
//
//   <use id="table" template="ui/parts/table" highest="440" cell="..."/>
#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"

namespace vorn {

class ScrollView;

class HeightOfList : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override { Fit(); }
  void OnLateFrame() override { Fit(); }
  void Fit();

  Handle<ScrollView> view_;
  int32_t least_ = 120, most_ = 0;  // [units]; the least has room for the note of an empty list
};

}  // namespace vorn
