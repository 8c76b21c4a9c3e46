/*
 * Turns the tunables into a flat list of table rows, where a category's heading is followed by its
 * tunables only while the category is unfolded. The cells call back into the screen to fold a
 * category, to begin or end typing a number, and to have a changed value kept. The unfolded
 * categories and the last preset message live in a service, so they are still there when the
 * screen is closed and opened again. Loading a preset and resetting replace the client's tunables
 * and then refresh the table.
 */
#include "devtools/tools/feature_flags_ui.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "config/features/packaged_tunables.h"
#include "devtools/console/console_plug_ins.h"
#include "devtools/tools/feature_flags_cells.h"
#include "devtools/tools/tunable_editing.h"
#include "devtools/tools_root.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "session/client.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

struct FeatureFlagsUI::Memory {
  std::set<std::string> unfolded;
  std::string saveInfo = "PRESETS";
};

FeatureFlagsUI& FeatureFlagsUI::Create() {
  if (auto* open = Scene::Current().Find<FeatureFlagsUI>()) return *open;
  return *ToolsRoot::Add("ui/devtools/tunables").Get<FeatureFlagsUI>();
}

bool FeatureFlagsUI::Toggle() {
  if (auto* open = Scene::Current().Find<FeatureFlagsUI>()) {
    open->Close();
    return false;
  }
  // The gate exists only where the console carries a password entry. While that isn't accepted,
  // the console comes up in place of the screen, and the result is false because nothing was
  // opened.
  KzConsole* console = KzConsole::Find();
  const auto* gate = console ? console->Object().Get<KzPasswordEntry>() : nullptr;
  if (gate && !gate->Accepted()) {
    console->SetVisible(true);  // which asks for it
    return false;
  }
  Create();
  return true;
}

void FeatureFlagsUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
  settings.Require("categoryCell", categoryCell_);
  settings.Require("numberCell", numberCell_);
  settings.Require("choiceCell", choiceCell_);
  settings.Require("saveInfo", saveInfo_);
  settings.Action("Close", this, &FeatureFlagsUI::Close);
  settings.Action("SavePreset", this, &FeatureFlagsUI::SavePreset);
  settings.Action("LoadPreset", this, &FeatureFlagsUI::LoadPreset);
  settings.Action("Reset", this, &FeatureFlagsUI::Reset);
}

void FeatureFlagsUI::OnCreated() {
  ShowInfo(Service<Memory>().saveInfo);
  // The row decides the kind of cell: no tunable makes a heading, a tunable without choices a
  // number, the others a choice. Whether a heading is unfolded is looked up when its cell is
  // filled, as the row doesn't hold it.
  rows_ = table_->Populate(Rows(), [this](CellSlot& slot, const Row& row) {
    if (!row.tunable) {
      slot.Take<FeatureCategoryCell>(*categoryCell_)
          .Show(*this, row.category, Service<Memory>().unfolded.contains(row.category));
    } else if (ChoicesOf(*row.tunable).empty()) {
      slot.Take<FeatureNumberCell>(*numberCell_).Show(*this, *row.tunable, row.axis);
    } else {
      slot.Take<FeatureChoiceCell>(*choiceCell_).Show(*this, *row.tunable);
    }
  });
}

std::vector<FeatureFlagsUI::Row> FeatureFlagsUI::Rows() const {
  std::vector<Row> rows;
  // The map sorts the categories by name, with the empty one first. Its tunables therefore stand
  // at the top, without a heading, and can't be folded.
  std::map<std::string, std::vector<const Tunable*>> byCategory;
  for (const Tunable* tunable : TunablesByName()) {
    byCategory[std::string(CategoryOf(tunable->name))].push_back(tunable);
  }
  for (const auto& [category, tunables] : byCategory) {
    if (!category.empty()) rows.push_back({category});
    if (!category.empty() && !Service<Memory>().unfolded.contains(category)) continue;
    for (const Tunable* tunable : tunables) {
      const bool isVector = std::holds_alternative<Vector3 GameFeatures::*>(tunable->member);
      // A vector takes a row for each axis. An unfolded category with one vector and one switch
      // gives 1 + 3 + 1 = 5 rows, and a folded one just its heading.
      for (size_t axis = 0; axis < (isVector ? 3 : 1); ++axis) {
        rows.push_back({category, tunable, axis});
      }
    }
  }
  return rows;
}

void FeatureFlagsUI::SwitchCategory(const std::string& category) {
  std::set<std::string>& unfolded = Service<Memory>().unfolded;
  // Erasing gives 0 if the category was folded, and only then is it added. Rows() reads this set,
  // so the change has to come before the rows are replaced.
  if (unfolded.erase(category) == 0) unfolded.insert(category);
  rows_->Replace(Rows());
}

// ---- Changes ----

void FeatureFlagsUI::Changed(const Tunable& tunable) {
  Client& client = Client::Instance();
  KeepTunable(client.tunables, tunable, client.machine.preferences,
              client.machine.packagedResources);
  // While a number is being typed the table is left alone, so that its field isn't filled again
  // under the developer's hands. Edit() refreshes it when the typing ends.
  if (!editingField_) table_->Refresh();
}

bool FeatureFlagsUI::IsEditing(const Tunable& tunable, size_t axis) const {
  return editingField_ == &tunable && editingAxis_ == axis;
}

void FeatureFlagsUI::Edit(const Tunable* tunable, size_t axis) {
  // The axis counts too: going from axis 0 to axis 1 of the same vector leaves the pointer equal
  // but must still redraw. The exchange has stored the new tunable by the time this returns.
  if (std::exchange(editingField_, tunable) == tunable && editingAxis_ == axis) return;
  editingAxis_ = axis;
  table_->Refresh();
}

// ---- Presets ----

void FeatureFlagsUI::ShowInfo(std::string text) {
  // The label comes first, because the move on the next line gives the text away.
  saveInfo_->SetText(text);
  Service<Memory>().saveInfo = std::move(text);
}

void FeatureFlagsUI::SavePreset(const std::string& name) {
  Client& client = Client::Instance();
  // The preset is built from the packaged resources and the preferences, not from the client's
  // tunables in memory.
  KeptTunables(client.machine.packagedResources, client.machine.preferences)
      .Save(client.machine.preferences, name);
  client.machine.preferences.Save();
  ShowInfo("Saved Preset " + name);
}

void FeatureFlagsUI::LoadPreset(const std::string& name) {
  Client& client = Client::Instance();
  const bool loaded = client.tunables.Load(client.machine.preferences, name);
  // The loaded values are also saved without a preset name, as the current ones. If there is no
  // such preset, the preferences aren't written.
  if (loaded) {
    client.tunables.Save(client.machine.preferences);
    client.machine.preferences.Save();
  }
  ShowInfo(loaded ? "Loaded Preset " + name : "Preset " + name + " does not exist");
  table_->Refresh();
}

void FeatureFlagsUI::Reset() {
  Client& client = Client::Instance();
  // Deleting clears what the preferences keep, while the assignment below changes the values that
  // the running client uses. Both are needed for the reset to count now and later.
  GameFeatures::Delete(client.machine.preferences);
  client.machine.preferences.Save();
  client.tunables = PackagedTunables(client.machine.packagedResources);
  table_->Refresh();
}

REGISTER_COMPONENT(FeatureFlagsUI);

namespace {

class FeatureFlagsOnPress : public HeldCorner {
  void OnHeld() override { FeatureFlagsUI::Toggle(); }
};
REGISTER_COMPONENT(FeatureFlagsOnPress);

}  // namespace

}  // namespace vorn
