/*
 * Turns the words of a step into a search of the scene and tells where a touch could reach what it
 * finds. The constructor reads the words once and keeps a search in find_. Look runs that search
 * afresh at each call, so its answer holds only for the present state, and Reach takes the first
 * sighting that hears touches and has nothing before it. Searches of the interface walk the tree
 * below RootUI; those of the world project a place through the world camera and leave the widget
 * null. The free functions at the end build on the same searches.
 */
#include "driver/target.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <utility>

#include "config/operations/entity_levels.h"
#include "driver/english_texts.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/screen.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "foundation/math/rounding.h"
#include "foundation/text/markup.h"
#include "foundation/text/number_text.h"
#include "screens/home/canvas_troop_hud.h"
#include "session/session.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/base_scene_view.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

using Sighting = Target::Sighting;
using Sightings = std::vector<Sighting>;

// The left and bottom edges belong to the screen, the right and top ones don't: at a width of 800,
// x = 800 is already outside.
bool IsOnScreen(Vector2 pixel) {
  const Screen& screen = Service<Screen>();
  return pixel.x >= 0 && pixel.y >= 0 && pixel.x < screen.Width() && pixel.y < screen.Height();
}

// Its middle, unless it is faded, scrolled away or off the screen.
std::optional<Vector2> PixelOf(const SceneObject& object) {
  constexpr float kFaintest = 0.1f;
  const Widget* widget = object.Get<Widget>();
  // An object without a Widget has no rectangle of its own, so its middle comes from WidgetBounds.
  const Vector2 middle = (widget ? widget->LocalRect() : WidgetBounds(object)).Center();
  const Vector3 inWorld = object.LocalToWorld().TransformPoint({middle.x, middle.y, 0});
  const Vector2 pixel = UiRoot::Of(object)->ToScreen(middle, object);
  if (FinalAlphaOf(object) < kFaintest || IsClippedAway(object, inWorld) || !IsOnScreen(pixel)) {
    return std::nullopt;
  }
  return pixel;
}

void CollectWidgets(const SceneObject& object, const std::function<bool(const SceneObject&)>& fits,
                    Sightings& found) {
  // An inactive object hides everything below it, so the walk stops here.
  if (!object.IsActive()) return;
  if (fits(object)) {
    if (const auto pixel = PixelOf(object)) found.push_back({*pixel, &object});
  }
  // The walk goes on below an object that fits, so a parent and its child can both be found, the
  // parent first. This order is what a number in the step counts by.
  for (const auto& child : object.Children()) CollectWidgets(*child, fits, found);
}

Sightings FindWidgets(const std::function<bool(const SceneObject&)>& fits) {
  Sightings found;
  if (RootUI::Find()) CollectWidgets(RootUI::Find()->Object(), fits, found);
  return found;
}

Sightings FindControls() {
  return FindWidgets([](const SceneObject& object) {
    const TouchArea* area = object.Get<TouchArea>();
    return area && area->IsEnabled();
  });
}

// Splits at the slashes: frame/close gives frame and close. An unquoted word is never empty, so
// there is at least one name, which HasNames needs for its back().
std::vector<std::string> NamesIn(const std::filesystem::path& path) {
  return {path.begin(), path.end()};
}

// The last name is its own; the others are those of any objects above it, in their order.
bool HasNames(const SceneObject& object, std::vector<std::string> names) {
  if (object.name != names.back()) return false;
  // Climbs from the object to the root and strikes off the last name left whenever it meets it.
  // Objects in between may have other names: frame/close fits a close in a box in a frame, but not
  // a frame in a close.
  for (const SceneObject* above = &object; above && !names.empty(); above = above->Parent()) {
    if (above->name == names.back()) names.pop_back();
  }
  return names.empty();
}

// Empty also stands for no label or a disabled one, and callers take it as nothing to read.
std::string TextOn(const SceneObject& object) {
  const Label* label = object.Get<Label>();
  return label && label->IsEnabled() ? StripMarkup(label->Text()) : std::string();
}

std::string EnglishTextOn(const SceneObject& object) {
  const Label* label = object.Get<Label>();
  return label && label->IsEnabled() ? StripMarkup(Service<EnglishTexts>().Of(*label)) : "";
}

// Whole texts come before those that only hold the words.
Sightings FindTexts(const std::string& words) {
  Sightings found = FindWidgets([&](const SceneObject& object) {
    return TextOn(object).find(words) != std::string::npos ||
           EnglishTextOn(object).find(words) != std::string::npos;
  });
  // Stable, so that both groups keep the order of the tree. With "Play again" before "Play" on the
  // screen, the word Play finds the second one first, and Reach tries it first.
  std::stable_partition(found.begin(), found.end(), [&](const auto& each) {
    return TextOn(*each.widget) == words || EnglishTextOn(*each.widget) == words;
  });
  return found;
}

Sightings FindDialog(const std::string& className) {
  const QVBaseDialog* top = DialogOnTop();
  if (!top || top->ClassName() != className) return {};
  // The dialog is looked up by its address in the tree rather than returned directly, so that it
  // has to pass the tests of PixelOf as well.
  return FindWidgets([top](const SceneObject& object) { return &object == &top->Object(); });
}

Sightings FindPlace(Vector3 place) {
  const Camera* camera = TileViewUtils::WorldCamera();
  if (!camera) return {};
  const Vector3 point = camera->WorldToScreen(TileViewUtils::ModelToView(place));
  if (!IsOnScreen({point.x, point.y})) return {};
  // Only the pixel is set. The null widget tells CoverOf that this lies in the world, beneath the
  // interface.
  return {{{point.x, point.y}}};
}

std::vector<const TileEntity*> ShownBuildings() {
  std::vector<const TileEntity*> buildings;
  if (!PrimaryWorld()) return buildings;
  for (const TileEntity* entity : PrimaryWorld()->Entities().All()) {
    // What is left out here can't be named in a step, takes up no number and isn't counted by
    // DescribeScreen.
    if (!entity->IsRemoved() && entity->Building() && !entity->IsWallSlave()) {
      buildings.push_back(entity);
    }
  }
  return buildings;
}

Sightings FindBuildings(const std::string& start, std::optional<TilePosition> corner) {
  Sightings found;
  for (const TileEntity* building : ShownBuildings()) {
    // An empty start fits every id, which ThingsInReach relies on.
    if (!GetId(&building->Template()).starts_with(start)) continue;
    if (corner && building->Position().Tile() != *corner) continue;
    for (Sighting& each : FindPlace(building->CenterPosition())) {
      // Only buildings are marked, since IsBehindTroop asks about troops in the way for them
      // alone.
      each.isBuilding = true;
      found.push_back(each);
    }
  }
  return found;
}

Sightings FindTroops(const std::string& start) {
  Sightings found;
  if (!PrimaryWorld()) return found;
  for (const TileEntity* entity : PrimaryWorld()->Entities().All()) {
    const config::TroopTemplate* troop = entity->TemplateAsTroop();
    if (entity->IsRemoved() || !troop || !troop->id.starts_with(start)) continue;
    for (const Sighting& each : FindPlace(entity->CenterPosition())) found.push_back(each);
  }
  return found;
}

// What a touch there would hit in its place; null if that is the thing itself.
const SceneObject* CoverOf(const Sighting& sighting) {
  const SceneObject* hit = Service<TouchRouter>().Raycast(sighting.pixel);
  if (!hit || sighting.anywhere) return nullptr;
  // For a place in the world, any widget that is hit is a cover, unless it is marked to let
  // touches through.
  if (!sighting.widget) return hit->Get<QVUITouchHitPassThough>() ? nullptr : hit;
  // Either may contain the other. The label of a button lies within the button that takes the
  // touch, and a dialog contains the control that is hit in its middle; neither is covered.
  return hit->IsWithin(*sighting.widget) || sighting.widget->IsWithin(*hit) ? nullptr : hit;
}

// A troop that strolls past takes the tap, for as long as it is there.
bool IsBehindTroop(const Sighting& sighting) {
  const auto* hud = sighting.isBuilding ? Scene::Current().Find<CanvasTroopHud>() : nullptr;
  return hud && hud->TakesTapAt(sighting.pixel);
}

}  // namespace

Target::Target(Step& step) {
  // Quoted text comes first, and Take refuses quoted words, so "tile" in quotes is looked for as a
  // text. The searches capture copies of what they need, because they run long after the step has
  // been read.
  if (step.NextIsText()) {
    find_ = [words = step.Word()] { return FindTexts(words); };
  } else if (step.Take("dialog")) {
    find_ = [className = step.Word()] { return FindDialog(className); };
  } else if (step.Take("building")) {
    const std::string start = step.Word();
    std::optional<TilePosition> corner;
    // Braces make the two calls run from left to right, so 16 30 gives 16 and then 30. As
    // arguments in parentheses they could run in either order. The same holds for tile and point
    // below.
    if (step.Take("at")) corner = {RoundToInt(step.Number()), RoundToInt(step.Number())};
    find_ = [start, corner] { return FindBuildings(start, corner); };
  } else if (step.Take("troop")) {
    find_ = [start = step.Word()] { return FindTroops(start); };
  } else if (step.Take("tile")) {
    find_ = [place = Vector3{step.Number(), step.Number(), 0}] { return FindPlace(place); };
  } else if (step.Take("point")) {
    find_ = [share = Vector2{step.Number(), step.Number()}] {
      const Screen& screen = Service<Screen>();
      // The script counts shares from the top, but pixels count from the bottom, hence 1 - y. On a
      // screen of 1000 by 500, point 0.5 0.1 is the pixel 500, 450.
      const Vector2 pixel{share.x * screen.Width(), (1 - share.y) * screen.Height()};
      return Sightings{{.pixel = pixel, .anywhere = true}};
    };
  } else {
    // Whatever is no keyword is the name of a widget. One that is called like a keyword can still
    // be reached by a path, such as frame/tile.
    find_ = [names = NamesIn(step.Word())] {
      return FindWidgets([&](const SceneObject& object) { return HasNames(object, names); });
    };
  }
  // Raised to 1 before the cast, since 0 would mean any and a negative float has no unsigned
  // value. Fractions are cut off: 2.9 is the second.
  if (step.Take("number")) number_ = static_cast<size_t>(std::max(1.0f, step.Number()));
}

std::vector<Sighting> Target::Look() const {
  const std::vector<Sighting> all = find_();
  if (number_ == 0) return all;
  // A number beyond the last sighting finds nothing: with two found, number 3 isn't shown, rather
  // than being the second.
  return number_ <= all.size() ? std::vector{all[number_ - 1]} : std::vector<Sighting>();
}

std::optional<Vector2> Target::Reach() const {
  for (const Sighting& sighting : Look()) {
    if (Service<TouchRouter>().Hears(sighting.widget) && !CoverOf(sighting) &&
        !IsBehindTroop(sighting)) {
      return sighting.pixel;
    }
  }
  return std::nullopt;
}

// Explains the first sighting only, although Reach tries them all. It looks again, so things may
// have moved since Reach gave up; the last line names what remains when nothing is in the way now.
std::string Target::WhyNotReached() const {
  const std::vector<Sighting> sightings = Look();
  if (sightings.empty()) return "it isn't on the screen";
  if (const SceneObject* cover = CoverOf(sightings.front())) {
    return "it is covered by " + cover->Path();
  }
  if (IsBehindTroop(sightings.front())) return "a troop stands before it";
  return Service<TouchRouter>().enabled ? "it doesn't hold still" : "touches are switched off";
}

const QVBaseDialog* DialogOnTop() {
  const QVBaseDialog* top = RootUI::Find() ? RootUI::Find()->GetCurrentDialog() : nullptr;
  return top && !top->IsClosed() ? top : nullptr;
}

std::set<std::string> ScreensShown() {
  // Stricter than PixelOf: at an alpha of 0.3, the widgets of a dialog are found, but its class
  // isn't listed yet.
  constexpr float kFaintest = 0.5f;
  std::set<std::string> names;
  const auto note = [&](const Component& screen) {
    if (FinalAlphaOf(screen.Object()) >= kFaintest) names.insert(screen.ClassName());
  };
  for (const auto* dialog : Scene::Current().FindAll<QVBaseDialog>()) note(*dialog);
  for (const auto* hud : Scene::Current().FindAll<SceneHud>()) note(*hud);
  return names;
}

Sightings ControlsInReach() {
  Sightings found = FindControls();
  // CoverOf serves as the test itself: a cover that isn't null removes the sighting.
  std::erase_if(found, CoverOf);
  return found;
}

// Some dialogs lie over the curtain.
bool TakesTouches() {
  if (!Service<TouchRouter>().enabled) return false;
  const Transition* curtain = Transition::Find();
  // Without a curtain, a dialog or a world is enough. With one, there must be a control outside it
  // that nothing covers.
  if (!curtain) return RootUI::Instance().HasDialog() || PrimaryWorld();
  return std::ranges::any_of(FindControls(), [curtain](const Sighting& control) {
    return !control.widget->IsWithin(curtain->Object()) && !CoverOf(control);
  });
}

Sightings ThingsInReach() {
  Sightings found = FindBuildings("", std::nullopt);
  for (const Sighting& troop : FindTroops("")) found.push_back(troop);
  // Only covers of the interface count here. A building behind a troop stays in the list, while
  // Reach would pass it over.
  std::erase_if(found, CoverOf);
  return found;
}

// Depth first: its own text, then the first child with any, at whatever depth. Inactive children
// are skipped, and the result is empty if there is no text at all.
std::string CaptionOf(const SceneObject& object) {
  if (std::string text = TextOn(object); !text.empty()) return text;
  for (const auto& child : object.Children()) {
    if (!child->IsActive()) continue;
    if (std::string text = CaptionOf(*child); !text.empty()) return text;
  }
  return {};
}

std::set<int64_t> NumbersOnScreen() {
  constexpr int kMostDigits = 12;
  const std::string& separator = PlayerNumberFormat().groupSeparator;
  std::set<int64_t> numbers;
  for (const Sighting& each : FindWidgets([](const auto& one) { return !TextOn(one).empty(); })) {
    std::string text = TextOn(*each.widget);
    // Group separators go first, or 1,250 would be read as 1 and 250 where the comma is the
    // separator.
    for (size_t at; !separator.empty() && (at = text.find(separator)) != std::string::npos;) {
      text.erase(at, separator.size());
    }
    int digits = 0;
    int64_t number = 0;
    // The added blank ends a number that stands at the end of the text.
    for (const char character : text + ' ') {
      if (character >= '0' && character <= '9') {
        // Further digits are counted but dropped, so that the number can't overflow: of 15 digits,
        // the first 12 are kept.
        if (++digits <= kMostDigits) number = number * 10 + (character - '0');
      } else if (std::exchange(digits, 0) > 0) {
        // Any other character ends a number and resets both counters: 12/50 gives 12 and 50. Signs
        // are ignored.
        numbers.insert(std::exchange(number, 0));
      }
    }
  }
  return numbers;
}

std::string DescribeScreen() {
  std::string lines;
  const auto worthALine = [](const SceneObject& object) {
    return object.Get<TouchArea>() || !TextOn(object).empty();
  };
  for (const Sighting& each : FindWidgets(worthALine)) {
    const SceneObject& widget = *each.widget;
    lines += "  " + widget.Path();
    if (const auto* dialog = widget.Get<QVBaseDialog>()) lines += "  dialog " + dialog->ClassName();
    if (!TextOn(widget).empty()) lines += fmt::format("  \"{}\"", TextOn(widget));
    lines += CoverOf(each) ? "  (covered)\n" : "\n";
  }

  // The map sorts by id, so the same buildings give the same line in whatever order the world
  // lists them, such as mortar x2 wall x30.
  std::map<std::string, int> counts;
  for (const TileEntity* building : ShownBuildings())
    ++counts[std::string(GetId(&building->Template()))];
  lines += counts.empty() ? "  no world" : "  buildings:";
  for (const auto& [id, count] : counts) lines += fmt::format(" {} x{}", id, count);
  return lines + "\n";
}

}  // namespace vorn
