// The tile that shows any thing of the game. It fills whichever of its widgets the template has,
// found by their ids; see Declare. ui/parts/portrait and ui/parts/troop_portrait are two such.
//
//   <column><PortraitPanelSymbol/><label id="title"/><scalingSprite id="picture" mode="fit" .../>
//   symbol_->SetTemplate(building);
//
// Its object takes the thing's id as its name. It can be filled again and again.
#pragma once

#include <any>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "screens/shared/portraits/portrait.h"

namespace vorn {

struct BundleVariant;
class Combiner;
class FactionSpecificComponent;
class Label;
class MultiCostButton;
class QVUICameraWidget;
class ResourceAmountSymbol;
class Sprite;
class TroopStarComponent;
class UIScalingSprite;

class PortraitPanelSymbol : public Component {
 public:
  struct TemplateData {
    // Each text that is still empty, in that faction's wording, else the user's. Without a key of
    // its own the description goes by the name's.
    void ResolveNameAndDescription(std::string_view nameKey, std::string_view descriptionKey = {},
                                   std::string_view factionId = {});

    std::string id = {};
    std::string name = {}, description = {};  // in the player's language
    int32_t level = 0;                        // a negative one leaves the labels as they are
    int32_t powerLevel = 0;                   // in its place, with the tunable Show_PowerLevels
    Portrait portrait = {};
    ModelPortrait model = {};  // for a tile with a camera widget
    std::vector<config::Resource> costs = {};
    int32_t quantity = 0;
    std::string quantityStr = {};  // in place of "x 3"
    const config::FactionConfig* faction = nullptr;
    const config::TroopClass* troopClass = nullptr;
    std::optional<int32_t> stars = {};
    bool greyedOut = false;
  };

  void SetTemplateData(const TemplateData& data);
  Event<> filled;

  // ---- The things; in portrait_panel_sources.cpp ----

  struct BuildingOptions {
    int32_t quantity = 0;
    bool force3d = false;  // its model is photographed although it has a picture
    bool greyedOut = false;
    const config::FactionConfig* faction = nullptr;  // null: the user's
  };
  void SetTemplate(const config::BuildingTemplate& building);
  void SetTemplate(const config::BuildingTemplate& building, const BuildingOptions& options);

  // Left out, the power is what the user's technique level and power core give it.
  void SetTemplate(const config::TroopTemplate& troop, bool greyedOut = false,
                   std::optional<int32_t> power = {});
  void SetTemplate(const Combiner& combiner);
  void SetTemplate(const config::CombinerLevelTemplate& level, bool greyedOut, bool ready);
  void SetTemplate(const config::TechniqueTemplate& technique, const config::TroopTemplate& troop,
                   int32_t techniqueLevel);
  void SetTemplate(const config::BattleBoost& boost, int32_t quantity = 0);

  // So many of that reward. With `forceAmount` a resource's name begins with the amount.
  void SetTemplate(const config::BaseReward& reward, int32_t quantity = 1, bool forceAmount = true);

  // `shownFor` may be null, for the user's faction; so may the offers.
  void SetTemplate(const config::ShopCategory& category, bool largeText,
                   const config::FactionConfig* shownFor);
  void SetTemplate(const config::ResourceBundle& bundle);
  void SetTemplate(const config::ClientChestTemplate& chest);
  void SetTemplate(const config::ShopChestItem& item, const liveconfig::TimeLimitedChest* offer,
                   const config::FactionConfig* shownFor);
  // The store's price is for the caller to put on the CostsButton().
  void SetTemplateForShop(const config::InAppPurchaseBundle* bundle, const BundleVariant* offer);
  void SetTemplateForDialog(const config::InAppPurchaseBundle* bundle, const BundleVariant* offer);

  void SetTemplate(const config::CampaignGroup& campaign);
  void SetTemplate(const config::LeagueLevelConfig& league);
  void SetTemplate(const config::AllianceProjectTemplate& project);
  void SetTemplate(const config::QuestTemplate& quest);

  // The config's record that it was last filled with, if that is a T; else null.
  template <class T>
  const T* Template() const {
    const auto* record = std::any_cast<const T*>(&template_);
    return record ? *record : nullptr;
  }

  // ---- Single widgets; nothing where the template has none ----

  void SetTitle(std::string text);
  void SetDescription(std::string text);
  void SetPortrait(const Portrait& portrait);
  void SetGrayScale(bool grey);
  void SetFaction(const config::FactionConfig* faction);
  MultiCostButton* CostsButton() const { return costsButton_; }

  void Declare(Settings& settings) override;

 private:
  template <class T>
  void Fill(const T& record, const TemplateData& data) {
    template_ = &record;
    SetTemplateData(data);
  }

  void FillWithBundle(const config::InAppPurchaseBundle* bundle, const BundleVariant* offer,
                      bool forShop);
  std::string_view DecideName(std::string_view name, std::string_view lineName) const;
  void ShowLevel(const TemplateData& data);
  void ShowModel(const TemplateData& data);

  Handle<Label> title_, description_, details_, levelLabel_, shortLevelLabel_, quantity_;
  Handle<UIScalingSprite> picture_;
  Handle<QVUICameraWidget> model_;
  Handle<ResourceAmountSymbol> cost_, secondCost_;
  Handle<MultiCostButton> costsButton_;
  Handle<Sprite> factionIcon_, classIcon_;
  Handle<Label> factionLabel_;
  Handle<FactionSpecificComponent> backdrop_;  // behind a face
  Handle<TroopStarComponent> stars_;
  bool modelReplacesPicture_ = true;
  bool addQuantityToTitle_ = false;

  std::any template_;
  Subscription onModelShown_;
};

}  // namespace vorn
