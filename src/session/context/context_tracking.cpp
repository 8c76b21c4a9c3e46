/*
 * Builds the text by which reports name a client context: the name of its type, followed by
 * details that depend on the kind. Details tries the kinds one after the other, and a context that
 * matches none of them keeps the bare type name.
 */
#include "session/context/context_tracking.h"

#include "records/config/event.h"

namespace vorn {
namespace {

// An empty text drops the prefix as well, so no separator is left dangling.
std::string Suffix(std::string_view prefix, std::string_view text) {
  return text.empty() ? std::string() : std::string(prefix).append(text);
}

std::string Details(const config::ClientContext& context) {
  if (const auto* loading = dynamic_cast<const config::PreWorldLoadContext*>(&context)) {
    return Suffix("_", Name(loading->worldType));
  }
  if (const auto* home = dynamic_cast<const config::MyCanvasContext*>(&context)) {
    // The parts add up: in edit mode, with a selection and a building whose upgradePath_id is
    // "mill", this gives "_edit_selected_b_mill".
    std::string text = home->editMode ? "_edit" : "";
    if (home->selected != config::BooleanOrDontCare::DontCare) text += "_selected";
    const auto& building = home->buildingSelectedTest;
    return building ? text + Suffix("_b_", building->upgradePath_id) : text;
  }
  if (const auto* shop = dynamic_cast<const config::InShopContext*>(&context)) {
    return Suffix("_", shop->inShopCategory_id);
  }
  if (const auto* battle = dynamic_cast<const config::InBattleContext*>(&context)) {
    // The raid mark is part of the prefix, so it appears only along with a stage name.
    return Suffix(battle->raid ? "_raid_" : "_", Name(battle->inBattleStage));
  }
  if (const auto* dialog = dynamic_cast<const config::DialogTypeContext*>(&context)) {
    return "_" + dialog->dialogClass + Suffix("_", dialog->content);
  }
  return {};
}

}  // namespace

std::string GetContextTrackingString(const config::ClientContext& context) {
  return std::string(context.Type().name) + Details(context);
}

}  // namespace vorn
