// The player looks for an alliance, ui/together/alliance/find: among those that are recommended, or
// by name.
#pragma once

#include <string>
#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class AllianceTypeSymbol;
class ButtonSymbol;
class EmblemSymbol;
class GenericSelectorGrid;
class Label;
class QVTabbedUI;
class ResourceAmountSymbol;
class TextInput;

class AllianceRecommendedItem : public Component {
 public:
  void Set(const model::AllianceTO& alliance);

  void Declare(Settings& settings) override;

 private:
  Handle<EmblemSymbol> emblem_;
  Handle<Label> allianceNameLabel_;
  Handle<SceneObject> verifiedIcon_;
  Handle<AllianceTypeSymbol> allianceType_;
  Handle<Label> membersCountLabel_;
  Handle<ResourceAmountSymbol> honour_;
};

// What was found. A tap on one opens its profile.
class FoundAlliances : public Component {
 public:
  void ShowLoading();
  void Show(std::vector<model::AllianceTO> alliances, std::string whyNone);
  void HideWhyNone();  // the player is about to look for another

  void Declare(Settings& settings) override;

 private:
  Handle<GenericSelectorGrid> grid_;
  Handle<SceneObject> loadingDisplay_;
  Handle<Label> noResultsText_;
};

class SearchAllianceUI : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnSearchClicked();
  void Search(const std::string& term, const config::FactionConfig* side);
  void ShowReply(const std::string& term, const config::FactionConfig* side,
                 const commands::VornServiceResp& resp);

  Handle<TextInput> input_;
  Handle<ButtonSymbol> searchButton_;
  Handle<FoundAlliances> results_;

  Subscription reply_;
};

class FindAllianceDialog : public BaseDialog {
 public:
  static FindAllianceDialog* Show();
  static FindAllianceDialog* ShowSearch();  // opens on the search by name

  void Declare(Settings& settings) override;

 private:
  enum Tab { kRecommended, kSearch };
  void OnFirstFrame() override;
  void LoadRecommended();

  Handle<QVTabbedUI> tabs_;
  Handle<FoundAlliances> recommended_;

  Tab firstTab_ = kRecommended;
  Subscription reply_;
};

}  // namespace vorn
