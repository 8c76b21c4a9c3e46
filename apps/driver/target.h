// Something on the screen that a step names: a widget, a text, an entity, a tile or a point.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "driver/script.h"
#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class QVBaseDialog;

class Target {
 public:
  static constexpr char kHelp[] = R"(
  close, frame/close     the widget of that name, below one of the other; `tree` shows the names
  "Continue"             a text that holds these words, or the control that it is on; English
                         words do in every language
  dialog SettingsDialog  the dialog on top, by its class
  building mortar        one whose id begins so
  building wall at 16 30 and whose lowest corner is on that tile
  troop lum-beacon       one whose id begins so
  tile 20 14             a place on the ground
  point 0.5 0.1          shares of the screen, from its top left
  ... number 2           the second that fits
)";

  explicit Target(Step& step);

  bool IsShown() const { return !Look().empty(); }
  // The pixel at which a touch would reach it, if there is one.
  std::optional<Vector2> Reach() const;
  std::string WhyNotReached() const;

  struct Sighting {
    Vector2 pixel;
    const SceneObject* widget = nullptr;  // null: it is in the world
    bool anywhere = false;                // whatever lies there will do
    bool isBuilding = false;
  };

 private:
  std::vector<Sighting> Look() const;

  std::function<std::vector<Sighting>()> find_;
  size_t number_ = 0;  // from 1; 0 for any
};

const QVBaseDialog* DialogOnTop();  // null for none, or while it fades away

// The classes of the dialogs and HUDs that a player sees.
std::set<std::string> ScreensShown();

// Whether a player could do anything now.
bool TakesTouches();
// What he could tap: on the interface, and buildings and troops.
std::vector<Target::Sighting> ControlsInReach();
std::vector<Target::Sighting> ThingsInReach();
// The first text on or below it.
std::string CaptionOf(const SceneObject& object);

// All whole numbers that he can read, also within texts.
std::set<int64_t> NumbersOnScreen();

// A line for each control, text and dialog that a player sees, and one for the world.
std::string DescribeScreen();

}  // namespace vorn
