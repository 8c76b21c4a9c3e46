/*
 * Fills a tile's widgets from one TemplateData: texts, level, picture, 3D model, stars, costs,
 * faction and quantity. Callers first resolve names and descriptions to translated text, then
 * SetTemplateData hands each part to its widget and raises the filled event at the end. A tile can
 * be filled again and again, so parts without data are mostly emptied or hidden rather than
 * skipped; the level labels are the exception. Many widgets are optional, which is why they are
 * tested before use.
 */
#include "screens/shared/portraits/portrait_panel_symbol.h"

#include <array>
#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_faction.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

// Fills in only what is still empty, so texts set beforehand survive. An empty faction id means
// the user's own.
void PortraitPanelSymbol::TemplateData::ResolveNameAndDescription(std::string_view nameKey,
                                                                  std::string_view descriptionKey,
                                                                  std::string_view factionId) {
  const config::FactionConfig* own =
      factionId.empty() && Session::Find() ? GetUserFaction(Online().Context()) : nullptr;
  if (own) factionId = own->id;
  if (name.empty() && !nameKey.empty()) name = Lang::TranForFaction(nameKey, factionId);
  if (!description.empty()) return;
  if (!descriptionKey.empty()) {
    // A description asked for by key is translated without an empty fallback, unlike the one
    // derived from the name below.
    description = Lang::TranForFaction(descriptionKey, factionId);
  } else if (!nameKey.empty()) {
    // Not everything that has a name is described.
    description = Lang::TranForFaction(Lang::GetDescId(nameKey), factionId, {}, "");
  }
}

// ---- The fill ----

void PortraitPanelSymbol::SetTemplateData(const TemplateData& data) {
  // The object takes the thing's id as its name, so a tile can be found in the scene by what it
  // shows.
  if (!data.id.empty()) Object().name = data.id;
  SetTitle(addQuantityToTitle_ ? AddXQuantityToString(data.name, data.quantity, false, false)
                               : data.name);
  SetDescription(data.description);
  // Below 0 the labels keep their earlier text, so a tile reused for something without a level
  // doesn't have them cleared.
  if (data.level >= 0) ShowLevel(data);
  SetPortrait(data.portrait);
  SetGrayScale(data.greyedOut);
  if (model_) ShowModel(data);
  // The stars are hidden if the thing has none, which differs from a rating of 0.
  SetActiveIfExists(stars_, data.stars.has_value());
  if (stars_ && data.stars) stars_->SetStars(*data.stars, data.greyedOut);
  PopulateUtil::Activate(classIcon_, data.troopClass ? data.troopClass->icon_id : "");
  // The two symbols share the list of costs, while the button gets the whole list itself.
  ShowCosts(std::array{cost_, secondCost_}, data.costs);
  if (costsButton_) costsButton_->SetupCosts(data.costs);
  SetFaction(data.faction);

  std::string quantity = data.quantityStr;
  // A ready-made text wins. Otherwise 1 or less shows nothing, and 1500 becomes "x 1,500" by the
  // fallback text.
  if (quantity.empty() && data.quantity > 1) {
    quantity = Lang::Tran("x-number", {{"Number", AddCommasToNumber(data.quantity)}}, "x [Number]");
  }
  PopulateUtil::Activate(quantity_, std::move(quantity));
  // Comes last, so that listeners find the tile complete and can change it without being
  // overwritten.
  filled.Raise();
}

void PortraitPanelSymbol::ShowLevel(const TemplateData& data) {
  const auto show = [&data](Label* label, std::string_view key, std::string_view fallback) {
    if (!label) return;
    // With Show_PowerLevels on, the bare power replaces the wording: level 7 with power 1200 reads
    // "1,200" instead of "Level 7", in both labels.
    label->SetText(Tunables().Show_PowerLevels
                       ? AddCommasToNumber(data.powerLevel)
                       : Lang::Tran(key, {{"Level", std::to_string(data.level)}}, fallback));
  };
  show(levelLabel_, "level-n", "Level [Level]");
  show(shortLevelLabel_, "level-n-short", "Lv [Level]");
}

void PortraitPanelSymbol::ShowModel(const TemplateData& data) {
  // An earlier fill may have hidden the picture, so it is brought back to bridge the time until
  // the new model appears.
  SetActiveIfExists(picture_, true);
  // Subscribing comes before Show, or a model that appears at once would be missed. Assigning over
  // the old subscription keeps a single one per tile.
  onModelShown_ = model_->modelShown.Subscribe([this](SceneObject&) {
    if (modelReplacesPicture_) SetActiveIfExists(picture_, false);
  });
  model_->Show(data.model, data.greyedOut);
  // Without a model the widget is switched off, the event isn't awaited further and the picture
  // stays.
  model_->Object().SetActive(static_cast<bool>(data.model));
}

// ---- Single widgets ----

void PortraitPanelSymbol::SetTitle(std::string text) {
  PopulateUtil::Populate(title_, std::move(text));
}

void PortraitPanelSymbol::SetDescription(std::string text) {
  PopulateUtil::Populate(description_, std::move(text));
}

void PortraitPanelSymbol::SetPortrait(const Portrait& portrait) {
  // An empty portrait is passed on too, since that is what clears the former picture.
  LoadPortraitInto(picture_, portrait);
}

void PortraitPanelSymbol::SetGrayScale(bool grey) {
  if (picture_) picture_->SetGrey(grey);
}

void PortraitPanelSymbol::SetFaction(const config::FactionConfig* faction) {
  PopulateUtil::Activate(factionIcon_, faction ? faction->icon_id : "");
  PopulateUtil::Activate(factionLabel_, faction ? Lang::Tran(faction->name) : "");
  // The backdrop gets a resolved faction even for null, while the icon and label are given empty
  // values.
  if (backdrop_) backdrop_->SetForFaction(ResolveFaction(faction));
}

// The strings are the names that templates use, so changing one breaks the templates that set it,
// while the members can be renamed freely.
void PortraitPanelSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("title", title_);
  settings.Add("description", description_);
  settings.Add("details", details_);
  settings.Add("levelLabel", levelLabel_);
  settings.Add("shortLevelLabel", shortLevelLabel_);
  settings.Add("quantity", quantity_);
  settings.Add("picture", picture_);
  settings.Add("model", model_);
  settings.Add("cost", cost_);
  settings.Add("secondCost", secondCost_);
  settings.Add("costsButton", costsButton_);
  settings.Add("factionIcon", factionIcon_);
  settings.Add("factionLabel", factionLabel_);
  settings.Add("backdrop", backdrop_);
  settings.Add("classIcon", classIcon_);
  settings.Add("stars", stars_);
  settings.Add("modelReplacesPicture", modelReplacesPicture_);
  settings.Add("addQuantityToTitle", addQuantityToTitle_);
}

REGISTER_COMPONENT(PortraitPanelSymbol);

}  // namespace vorn
