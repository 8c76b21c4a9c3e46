/*
 * Builds the list of avatars that the player may see, shows it in a grid and sends his choice as a
 * command. ListAvatars gathers the avatars of the config, then, behind a feature, the faces of
 * troops and combiners that these don't cover, and sorts them together. The dialog and the random
 * pick both draw on that list. Which avatar is in use isn't stored here: IsPresent reads it from
 * the user's flag each time.
 */
#include "screens/player/avatars/avatar_dialog.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "config/operations/flags.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/combiner.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/requirements/requirements.h"
#include "net/commands/profile/flag_command.h"
#include "records/config/entity.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/tables/generic_selector_grid.h"

namespace vorn {
namespace {

bool IsPresent(const AvatarItem& item) {
  const config::PersonalFlag* flag = User().Info().Flag();
  // Without a flag no item counts as present.
  return flag && flag->avatar_id == item.id;
}

void ChooseAvatar(const std::string& id) {
  config::PersonalFlag flag;
  flag.avatar_id = id;
  SetPersonalFlagCommand::CreateAndEnqueue(Online(), flag);
}

void AddAvatarsOfConfig(const config::FactionConfig& faction, std::vector<AvatarItem>& items) {
  const bool showsLocked = Online().Context().IsFeatureEnabled(ClientFeatureType::ShowVIPAvatars);
  for (const config::AvatarTemplate& avatar : Data().avatars) {
    if (!IsAvatarAvailable(avatar, faction, /*allowNeutral=*/true)) continue;
    // An avatar without requirements is unlocked, since all_of is true for an empty list.
    const bool unlocked = std::ranges::all_of(avatar.requirements(), [](const auto* requirement) {
      return Requirements::Eval(requirement, {User()});
    });
    // The troop's identity serves as the key where there is one. It lets AddFaces see that the
    // troop already has a picture.
    const std::string& key = avatar.troopIdentity_id.empty() ? avatar.id : avatar.troopIdentity_id;
    // A locked avatar that isn't shown doesn't enter the list, and so doesn't cover its troop's
    // face either.
    if (unlocked || showsLocked) items.push_back({avatar.id, key, unlocked});
  }
}

// Has to run after AddAvatarsOfConfig, whose sort keys tell which identities are covered. Faces go
// in locked or unlocked, without regard to the feature that shows locked avatars.
void AddFaces(const config::FactionConfig& faction, std::vector<AvatarItem>& items) {
  const auto add = [&](const auto& identity, bool unlocked) {
    // The search includes the faces added so far, so an identity's id isn't listed twice.
    const bool isCovered = std::ranges::any_of(
        items, [&](const AvatarItem& item) { return item.sortKey == identity.id; });
    if (!isCovered && HasAvatar(identity.id)) items.push_back({identity.id, identity.id, unlocked});
  };
  const TroopList& owned = User().Troops().GetTroopsUnlocked(faction.id);
  for (const config::TroopIdentityTemplate& identity : Data().troopIdentities) {
    if (!SameRecord(identity.faction(), &faction) || IsTroopHidden(Data(), identity)) continue;
    // One unlocked troop is enough to open the face of its identity, whichever of the identity's
    // troops it is.
    add(identity, std::ranges::any_of(owned, [&](const config::TroopTemplate* troop) {
          return SameRecord(GetTroopIdentity(troop), &identity);
        }));
  }
  const std::vector<Combiner*> giants = User().Combiners().GetUnlockedCombiners();
  for (const config::CombinerIdentity& identity : Data().combinerIdentities) {
    if (!SameRecord(identity.faction(), &faction) || identity.hidden) continue;
    add(identity, std::ranges::any_of(giants, [&](const Combiner* giant) {
          return SameRecord(&giant->IdentityTemplate(), &identity);
        }));
  }
}

}  // namespace

std::vector<AvatarItem> ListAvatars() {
  std::vector<AvatarItem> items;
  const config::FactionConfig* faction = User().Faction().Faction();
  // Without a faction the list is empty, and the dialog counts 0 of 0.
  if (!faction) return items;
  AddAvatarsOfConfig(*faction, items);
  if (Online().Context().IsFeatureEnabled(ClientFeatureType::GeneratedAvatars)) {
    AddFaces(*faction, items);
  }
  // Unlocked items come first, then the order goes by key. Items with equal keys stay as they were
  // added, which is why the sort is stable.
  std::ranges::stable_sort(items, [](const AvatarItem& a, const AvatarItem& b) {
    return a.unlocked != b.unlocked ? a.unlocked : a.sortKey < b.sortKey;
  });
  return items;
}

void ChooseRandomAvatar() {
  std::vector<AvatarItem> others = ListAvatars();
  // The present avatar is dropped along with the locked ones, so that a pick is a real change.
  std::erase_if(others, [](const AvatarItem& item) { return !item.unlocked || IsPresent(item); });
  const AvatarItem* picked = Scene::Current().chance.PickOne(others);
  if (picked) ChooseAvatar(picked->id);
}

// ---- A face ----

void AvatarSelectionItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("picture", picture_);
  settings.Require("lockedObject", lockedObject_);
  settings.Require("selected", selected_);
}

void AvatarSelectionItem::Populate(const AvatarItem& item) {
  LoadPortraitInto(picture_, PortraitOfAvatar(item.id));
  picture_->SetGrey(!item.unlocked);
  lockedObject_->SetActive(!item.unlocked);
  // Read from the flag at the time of this call, so a cell must be populated again to gain or lose
  // the mark.
  selected_->SetActive(IsPresent(item));
}

// ---- The dialog ----

bool AvatarDialog::IsAvailable() {
  return Resolve(Data().Features().avatarsEnabled, false);
}

AvatarDialog* AvatarDialog::Show() {
  if (!IsAvailable()) return nullptr;
  return RootUI::LoadShowDialog<AvatarDialog>(&config::UIConfig::selectAvatarDialog);
}

void AvatarDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("avatarGrid", avatarGrid_);
  settings.Add("collected", collected_);
}

void AvatarDialog::OnCreated() {
  BaseDialog::OnCreated();
  const std::vector<AvatarItem> items = ListAvatars();
  if (collected_) {
    // With 40 items of which 12 are unlocked, count is 12 and max is 40. Avatars that the list
    // leaves out aren't in the max.
    const auto open = std::ranges::count_if(items, &AvatarItem::unlocked);
    collected_->SetText(
        Lang::Tran("count-of-max-collected",
                   {{"count", std::to_string(open)}, {"max", std::to_string(items.size())}}));
  }
  avatarGrid_->Populate(
      items, [](AvatarSelectionItem& cell, const AvatarItem& item) { cell.Populate(item); },
      [this](AvatarSelectionItem&, const AvatarItem& item) {
        // A locked face is in the grid to be seen, but a click on it changes nothing.
        if (!item.unlocked) return;
        ChooseAvatar(item.id);
        avatarGrid_->Refresh();
      });
  // The index is a place in the sorted list, which is the order that the grid was given.
  const auto present = std::ranges::find_if(items, IsPresent);
  avatarGrid_->ScrollToItem(static_cast<int32_t>(present - items.begin()), /*strength=*/0);
}

REGISTER_COMPONENT(AvatarSelectionItem);
REGISTER_COMPONENT(AvatarDialog);

}  // namespace vorn
