/*
 * Moves its object along one of the shuttle's paths. The first frame reads the packaged game
 * config, picks a provider for the chosen path and wraps it in a path description; each frame then
 * advances that by the scene's time and copies the shuttle's pose. OnFrame uses description_
 * unchecked, so OnFirstFrame has to come before it.
 */
#include "view/surroundings/shuttle_path.h"

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "system/files/packaged_resources.h"

namespace vorn {

REGISTER_COMPONENT(ShuttlePath);

ShuttlePath::ShuttlePath() = default;
ShuttlePath::~ShuttlePath() = default;

void ShuttlePath::OnFirstFrame() {
  // Loaded first, since each provider is built from it.
  data_ = GameData::FromBytes(PackagedResources().ReadRequired("gameconfig"));
  std::unique_ptr<PathProvider> provider = MakeProvider();
  // The id has to be set before the layout is asked for, and both before the provider is handed
  // over.
  provider->canvasLayoutConfigId = canvasLayout_;
  provider->GetCanvasLayoutConfig();
  description_ = std::make_unique<PathDescription>(std::move(provider), tunables_);
}

std::unique_ptr<PathProvider> ShuttlePath::MakeProvider() const {
  switch (path_) {
    case Path::kBattle:
      return std::make_unique<HomeCanvasBattlePathProvider>(*data_);
    case Path::kReturn:
      return std::make_unique<HomeCanvasReturnPathProvider>(*data_);
    case Path::kApproach:
      return std::make_unique<ApproachPathProvider>(*data_);
    case Path::kLanding:
    case Path::kLaunch:
      break;
  }
  using ZonePath = ShuttleLandingZonePathProvider;
  // Landing and launch share this provider and differ only in its edit mode; only these two use
  // the landing zone.
  auto zone = std::make_unique<ZonePath>(*data_);
  zone->landingPathTemplateId = landingZone_;
  zone->editMode =
      path_ == Path::kLaunch ? ZonePath::EditMode::Launch : ZonePath::EditMode::HoldingToLand;
  return zone;
}

void ShuttlePath::OnFrame() {
  description_->Update(SceneClock().DeltaTime());
  // Local values, so the path lies relative to the object's parent.
  Object().SetLocalPosition(description_->Shuttle().position);
  Object().SetLocalRotation(description_->Shuttle().rotation);
}

void ShuttlePath::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("path", path_);
  settings.Add("canvasLayout", canvasLayout_);
  settings.Add("landingZone", landingZone_);
}

}  // namespace vorn
