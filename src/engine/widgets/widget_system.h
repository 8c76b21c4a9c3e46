// The scene's service that, before a frame is drawn, lays out every tree of panels, brings their
// geometry up to date and puts them in order. It runs without drawing too.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/widgets/panels/panel.h"
#include "foundation/collections/event.h"

namespace vorn {

class PanelRenderer;
class Widget;

class WidgetSystem {
 public:
  WidgetSystem();

  void Add(Panel& panel) { panels_.push_back(&panel); }  // each does, when it is created
  void Update();                                         // each frame does

  struct Figures {
    int32_t drawCalls = 0;
    int32_t panelsRebuilt = 0;
  };
  const Figures& LastFrame() const { return figures_; }

 private:
  struct Shown {
    int32_t depth, order;
    const Panel* panel;
    PanelRenderer* renderer;
    float alpha;
    bool rebuilt;
  };
  // What an object has from those above it, within its panel.
  struct Inherited {
    Matrix4 pose;
    float alpha = 1;
    int32_t depth = 0;
  };

  void LayOut(const SceneObject& top);
  void FindResized(const SceneObject& object);
  void BuildAll();
  void Build(const Panel& panel, float alphaAbove, float pixelsPerUnit);
  void Collect(const SceneObject& object, const Shown& shown, Inherited inherited,
               float pixelsPerUnit);

  std::vector<Handle<Panel>> panels_;
  std::vector<Panel*> tops_;
  std::vector<Widget*> resized_;
  std::vector<Shown> shown_;
  Figures figures_;
  Subscription onLayout_;
};

}  // namespace vorn
