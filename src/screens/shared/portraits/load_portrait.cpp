/*
 * Puts a portrait on a scaling sprite, either by loading a named picture or, when a model is the
 * one thing given, by photographing that model into a texture. The photograph runs as a coroutine
 * on the resource loader: it looks in the Retained pool, waits for a slow-load turn, loads the
 * template, then stages and shoots it. A WidgetRequest on the sprite tells the coroutine whether
 * its result is still wanted. The pool id ties sprites that show the same thing to one texture.
 */
#include "screens/shared/portraits/load_portrait.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "content/images/auto_release.h"
#include "content/loading/load_into.h"
#include "content/loading/resource_loader.h"
#include "content/loading/widget_request.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/ui_root.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "screens/shared/portraits/portrait_stage.h"

namespace vorn {
namespace {

// Whatever changes the photograph has to be in the id, or two different pictures would share a
// texture. A plain figure "tank" at zoom 1.5 and side 256 becomes portrait_tank____1_1.5_256.
std::string PoolIdOf(const ModelPortrait& model, int32_t side) {
  return fmt::format("portrait_{}_{}_{}_{}_{}_{}_{}", model.modelId,
                     model.building ? model.building->id : "", model.core ? model.core->id : "",
                     model.faction ? model.faction->id : "", static_cast<int>(model.shot),
                     model.zoom, side);
}

Retained TakePhotograph(const ObjectTemplate& model, const ModelPortrait& how, int32_t side) {
  PortraitStage* stage = PortraitStage::Create();
  if (!stage) return {};
  stage->Put(model, how, "PrepareForPortrait");
  auto texture = std::make_unique<Texture>(stage->Photograph(side, side));
  texture->filter = TextureFilter::kMipmaps;
  stage->Object().DestroyNow();
  return Retained::Add(PoolIdOf(how, side), std::move(texture));
}

void ClearSprite(UIScalingSprite& sprite) {
  // An empty request takes the place of the one a running load holds, so that load finds itself
  // unwanted.
  WidgetRequest(sprite, {}).Close();
  sprite.SetSprite({});
  if (auto* holder = sprite.Object().Get<AutoReleaseTextureSprite>()) holder->DestroyNow();
}

FrameRoutine FillWithPhotograph(Handle<UIScalingSprite> sprite, ModelPortrait how) {
  ResourceLoader& loader = Service<ResourceLoader>();
  const int32_t side = GetRenderTextureSizeFor(*sprite);
  const std::string poolId = PoolIdOf(how, side);
  const int64_t firstFrame = SceneClock().FrameNumber();

  Retained texture = Retained::Find(poolId);  // before the sprite lets go: it may be the same
  ClearSprite(*sprite);
  WidgetRequest request(*sprite, poolId);
  sprite->Object().GetOrAdd<AutoReleaseTextureSprite>().StartLoading();

  Handle<ObjectTemplate> model;
  // The cast gives null for an asset of another type, which ends the loop below just like a failed
  // load.
  const auto keep = [&model](Asset* asset) { model = dynamic_cast<ObjectTemplate*>(asset); };
  while (!texture && request.IsWanted()) {
    if (loader.TrySlowLoad()) {  // which reading the model is too
      const int64_t turn = SceneClock().FrameNumber();
      if (!model) co_await loader.LoadAsyncTask(how.modelId, keep);
      if (!model) break;
      // Loading may have taken several frames, and the turn was granted for the frame it began in.
      // If so, the loop asks for a new turn and keeps the model, so it isn't loaded twice.
      if (turn == SceneClock().FrameNumber()) {
        texture = TakePhotograph(*model, how, side);
        break;
      }
    } else {
      co_await NextFrame();
    }
    texture = Retained::Find(poolId);  // another sprite has asked first
  }

  // The sprite may have been given something else during the waits, so the request is asked again
  // before the sprite is touched.
  if (texture && request.IsWanted()) {
    const bool wasInstant = SceneClock().FrameNumber() == firstFrame;
    sprite->Object().GetOrAdd<AutoReleaseTextureSprite>().FinishLoading(std::move(texture),
                                                                        wasInstant);
    sprite->ApplyMask();
  }
  request.Close();
}

}  // namespace

void LoadPortraitInto(UIScalingSprite* sprite, const Portrait& portrait) {
  if (!sprite || sprite->IsDestroyed()) return;
  // A url or sprite id wins over the model, so nothing is photographed while a picture is named.
  if (portrait.url.empty() && portrait.spriteId.empty() && portrait.model) {
    Service<ResourceLoader>().Start(FillWithPhotograph(sprite, portrait.model));
    return;
  }
  ClearSprite(*sprite);
  LoadUrlOrAssetIntoWithBounds(sprite, portrait.url, portrait.spriteId, portrait.bounds.get());
}

int32_t GetRenderTextureSizeFor(const Widget& widget) {
  const UiRoot* root = UiRoot::Of(widget.Object());
  const Vector2 size = widget.Size();
  const float pixels = std::max(size.x, size.y) * (root ? root->PixelsPerUnit() : 1);
  // The longer side decides, rounded up: 160 by 100 units at 1.5 pixels each is 240, which gives
  // 256. Beyond 512 the texture is stretched.
  return pixels > 256 ? 512 : pixels > 128 ? 256 : 128;
}

}  // namespace vorn
