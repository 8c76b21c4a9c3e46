// Which bundles a world, a faction or a troop needs before it is shown. A visitor walks the config
// records of one such question and collects the bundles of the assets that they name.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "records/box.h"
#include "records/forward.h"

namespace vorn {

class TileWorld;
struct QueryEnv;

class GetBundlesVisitor {
 public:
  enum class Context { Preload = 1, Canvas, Battle };

  // `env` outlives it. Buildings and deployed troops are taken as `faction` has them.
  GetBundlesVisitor(const QueryEnv& env, const config::FactionConfig* faction, Context context)
      : env_(env), worldFaction_(faction), context_(context) {}

  // Each name once, where it was first met.
  const std::vector<std::string>& GetAssetBundleNames() const { return assetBundleNames_; }
  void AddBestMatchAssetBundleName(std::string_view assetId);

  void Visit(const TileWorld& world);
  void Visit(const config::FactionConfig& faction);
  void Visit(const config::CharacterTemplate& character);
  void Visit(const config::MavelAsset& asset);

  void Visit(const config::CampaignNode& node);
  void Visit(const config::WorldTrigger& trigger);
  void Visit(const config::BaseAction& action);
  void Visit(const config::DialogScript& script);

  void Visit(const config::BuildingTemplate& building);
  void Visit(const config::TroopTemplate& troop);
  void Visit(const config::TroopUpgradePath& line);
  void Visit(const config::TroopIdentityTemplate& identity);
  void Visit(const config::CombinerLevelTemplate& combiner);
  void Visit(const config::CombinerIdentity& identity);
  void Visit(const config::PowerCoreTemplate& core);
  void Visit(const config::AttachmentSocketTemplate& socket);

  void Visit(const config::EntityCombatAbilitiesTemplate& combat);
  void Visit(const config::AbilityTemplate& ability);
  void Visit(const config::TechniqueTemplate& technique);
  void Visit(const config::CastModifier& modifier);
  void Visit(const config::EffectTemplate& effect);
  void Visit(const config::DamageModifierEffect& modifier);
  void Visit(const config::FeedbackItem& feedback);

  // A record that is missing adds nothing.
  template <class T>
  void Visit(const T* record) {
    if (record) Visit(*record);
  }
  template <class T>
  void Visit(const veskel::Box<T>& record) {
    Visit(record.get());
  }
  template <class T>
  void Visit(const std::vector<T>& records) {
    for (const T& record : records) Visit(record);
  }

 private:
  template <class... Records>
  void VisitEach(const Records&... records) {
    (Visit(records), ...);
  }
  void Add(std::string bundleName);
  bool IsFirstVisit(const void* record) { return visited_.insert(record).second; }
  void VisitParsed(std::vector<veskel::Box<config::BaseAction>> actions);
  void VisitPartsOf(const config::TroopUpgradePath& line);

  const QueryEnv& env_;
  const config::FactionConfig* const worldFaction_;
  const Context context_;

  // What a troop line spawns is of the line's own faction, so it is walked anew for each line.
  bool insideTroopLine_ = false;
  const config::FactionConfig* troopOverrideFaction_ = nullptr;

  std::set<const void*> visited_;
  // They are known by their addresses in `visited_`, which therefore must not be used again.
  std::vector<std::vector<veskel::Box<config::BaseAction>>> parsed_;
  std::vector<std::string> assetBundleNames_;
};

std::vector<std::string> GetBundlesToLoad(const TileWorld& world);

// Appends those that a player of the faction needs from the start.
void GetPreloadAssetBundleNames(const QueryEnv& env, const config::FactionConfig* faction,
                                std::vector<std::string>& names);

}  // namespace vorn
