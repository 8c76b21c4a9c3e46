// What a Troop3DContainer has to know of a troop, a combiner or a building to show it on a stage.
#pragma once

#include <string>
#include <vector>

#include "model/army/troops/troop_roster.h"
#include "records/config/enums.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class SceneObject;

class IEntity3DView {
 public:
  virtual ~IEntity3DView() = default;

  // What is shown already isn't loaded again for another view of the same id.
  virtual std::string TroopId() const = 0;
  virtual const config::FactionConfig* GetFaction() const = 0;  // null for one of neither

  // ---- Its model ----
  virtual const config::MavelAsset* GetUiPrefabAsset(bool forceLowLod) const = 0;  // null for none
  virtual float GetUi3DPortraitScale() const { return 1; }
  virtual std::vector<config::AttachmentSocketTemplate> GetAttachments() const = 0;
  // The power core that changes its look, or null.
  virtual const config::PowerCoreTemplate* GetVisualPowerCore() const { return nullptr; }
  virtual void Prepare(SceneObject& /*model*/) const {}  // tells the model more, once it is there

  // ---- What it can do ----
  virtual std::vector<const config::TechniqueTemplate*> GetTechniques() const { return {}; }
  const config::TechniqueTemplate* GetTechniqueForForm(config::TransformedFormType form) const;
  TroopList GetSpawnedTroops() const;  // by its techniques

  virtual const config::TroopTemplate* AsTroopTemplate() const { return nullptr; }
};

// With the power core that it carries.
class TroopEntity3DView : public IEntity3DView {
 public:
  explicit TroopEntity3DView(const config::TroopTemplate& troop);

  std::string TroopId() const override;
  const config::FactionConfig* GetFaction() const override;
  const config::MavelAsset* GetUiPrefabAsset(bool forceLowLod) const override;
  float GetUi3DPortraitScale() const override;
  std::vector<config::AttachmentSocketTemplate> GetAttachments() const override;
  const config::PowerCoreTemplate* GetVisualPowerCore() const override { return core_; }
  std::vector<const config::TechniqueTemplate*> GetTechniques() const override;
  const config::TroopTemplate* AsTroopTemplate() const override { return &troop_; }

 private:
  const config::TroopTemplate& troop_;
  const config::PowerCoreTemplate* core_ = nullptr;
};

class CombinerEntity3DView : public IEntity3DView {
 public:
  explicit CombinerEntity3DView(const config::CombinerLevelTemplate& level) : level_(level) {}

  std::string TroopId() const override;  // the combiner's, whatever his level
  const config::FactionConfig* GetFaction() const override;
  const config::MavelAsset* GetUiPrefabAsset(bool forceLowLod) const override;
  float GetUi3DPortraitScale() const override;
  std::vector<config::AttachmentSocketTemplate> GetAttachments() const override;
  std::vector<const config::TechniqueTemplate*> GetTechniques() const override;

 private:
  const config::CombinerLevelTemplate& level_;
};

// As the faction builds it.
class BuildingEntity3DView : public IEntity3DView {
 public:
  BuildingEntity3DView(const config::BuildingTemplate& building,
                       const config::FactionConfig* faction)
      : building_(building), faction_(faction) {}

  std::string TroopId() const override;
  const config::FactionConfig* GetFaction() const override { return faction_; }
  const config::MavelAsset* GetUiPrefabAsset(bool forceLowLod) const override;
  std::vector<config::AttachmentSocketTemplate> GetAttachments() const override;
  void Prepare(SceneObject& model) const override;  // for its level

 private:
  const config::BuildingTemplate& building_;
  const config::FactionConfig* faction_;
};

}  // namespace vorn
