/*
 * Loads the configured asset and, if that fails, a named substitute, so that callers get a
 * reference and needn't test for null. A tunable picks the substitute for entities; effects have a
 * fixed one.
 */
#include "view/entities/model_templates.h"

#include "config/features/game_features.h"
#include "content/loading/resource_loader.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"
#include "records/config/view.h"

namespace vorn {
namespace {

const SceneObject& LoadOrElse(const config::MavelAsset& asset, std::string_view substitute) {
  // Null means that the load failed; the substitute isn't loaded before that.
  if (const auto* loaded = Service<ResourceLoader>().Load<ObjectTemplate>(&asset)) {
    return loaded->Root();
  }
  Logger::Warn("Cannot load asset", asset.id);
  return Service<Assets>().Load<ObjectTemplate>(substitute).Root();
}

}  // namespace

const SceneObject& LoadEntityModel(const config::MavelAsset& asset, const GameFeatures& tunables) {
  return LoadOrElse(
      asset, tunables.Display_GreyBoxFallback ? "fallbacks/GreyBox" : "fallbacks/DummyModel");
}

const SceneObject& LoadEffectModel(const config::MavelAsset& asset) {
  return LoadOrElse(asset, "fallbacks/DummyModel");
}

}  // namespace vorn
