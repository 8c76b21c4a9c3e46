// What is in front, what is hidden and what is clipped away: the questions of a ray cast. They can
// be asked of any object, with a widget or without, at any time.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

// By panel depth, the panels' order in the tree, widget depth, and the objects' order in the tree.
// An object without a widget has the depth of the widget above it.
bool IsDrawnOver(const SceneObject& object, const SceneObject& other);

// The alphas of the widgets and panels on it and above it, multiplied; 0 below a disabled panel.
float FinalAlphaOf(const SceneObject& object);

// A panel on it or above it is disabled or has faded out. A faded widget still catches touches.
bool IsInHiddenPanel(const SceneObject& object);

// By any panel on it or above it.
bool IsClippedAway(const SceneObject& object, Vector3 worldPoint);

}  // namespace vorn
