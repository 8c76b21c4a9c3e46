#include "content/loading/load_into.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "content/images/auto_release.h"
#include "content/images/cached_url_image_loader.h"
#include "content/images/weak_texture_link.h"
#include "content/loading/resource_loader.h"
#include "content/loading/retained.h"
#include "content/loading/widget_request.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/templates/setting_kinds.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/logging/logger.h"
#include "records/config/ui.h"
#include "records/config/values.h"
#include "records/config/view.h"

namespace vorn {
namespace {

constexpr int32_t kMissingSpriteError = 14;
constexpr int32_t kWebImageError = 92;

// What a load has given. A texture is released with it, unless it is moved on.
struct Arrival {
  bool hasCome = false;  // false: its bundle has failed
  Handle<Asset> asset;
  Retained texture;
};

FrameRoutine Fetch(std::string assetId, Arrival& arrival) {
  const auto keep = [&arrival](Asset* asset) { arrival = {true, asset, Retained(asset)}; };
  co_await Service<ResourceLoader>().LoadAsyncTask(assetId, keep);
}

// ---- Sprites ----

std::optional<Rect> RectOf(const config::Bounds* bounds) {
  if (!bounds) return std::nullopt;
  const config::Vector2f min = bounds->min ? *bounds->min : config::Vector2f();
  const config::Vector2f size = bounds->size ? *bounds->size : config::Vector2f();
  return Rect{min.x, min.y, size.x, size.y};
}

void SetCenterIfAny(Sprite& sprite, const std::optional<Rect>& center) {
  auto* scaling = dynamic_cast<UIScalingSprite*>(&sprite);
  if (scaling && center) scaling->SetCenter(*center);
}

void ApplyMaskIfAny(Sprite& sprite) {
  if (auto* scaling = dynamic_cast<UIScalingSprite*>(&sprite)) scaling->ApplyMask();
}

// It would put its own texture back.
void DisableLink(Sprite& sprite) {
  if (auto* link = sprite.Object().Get<WeakTextureLink>()) link->SetEnabled(false);
}

AutoReleaseTextureSprite& HolderOf(Sprite& sprite) {
  return sprite.Object().GetOrAdd<AutoReleaseTextureSprite>();
}

void ShowAtlasSprite(Sprite& sprite, const ResourceLink& link, const std::string& assetId) {
  auto* atlas = dynamic_cast<Atlas*>(link.resource.Get());
  if (!atlas) {
    Logger::ErrorCh(LogChannels::Resource, kMissingAssetError, "Atlas component missing:", assetId);
  }
  if (!atlas || !atlas->Find(link.spriteName)) {
    Logger::ErrorCh(LogChannels::Resource, kMissingSpriteError, "Sprite missing:", assetId);
    return;
  }
  sprite.SetAtlas(atlas);
  sprite.SetSprite(link.spriteName);
}

FrameRoutine FillSprite(Handle<Sprite> sprite, std::string assetId, FinishLoad finishLoad) {
  WidgetRequest request(*sprite, assetId);
  const int64_t frameStarted = SceneClock().FrameNumber();
  if (ResourceLoader::IsJPEG(assetId)) HolderOf(*sprite).StartLoading();

  Arrival arrival;
  co_await Fetch(assetId, arrival);
  const Handle<ResourceLink> link = dynamic_cast<ResourceLink*>(arrival.asset.Get());
  if (link && link->HasJpegData()) {
    co_await Service<ResourceLoader>().DecodeJpeg(link, assetId, arrival.texture);
  }

  if (request.IsWanted() && arrival.asset) {
    if (arrival.texture) {
      const bool wasInstant = SceneClock().FrameNumber() - frameStarted < 2;
      HolderOf(*sprite).FinishLoading(std::move(arrival.texture), wasInstant);
    } else if (link) {
      ShowAtlasSprite(*sprite, *link, assetId);
    }
    ApplyMaskIfAny(*sprite);
  } else if (sprite && arrival.texture) {
    Logger::WarnCh(LogChannels::Asset, "Not finishing loading", assetId, "into",
                   sprite->Object().name, "because something else started loading");
  }
  request.Close();
  if (arrival.hasCome && finishLoad) finishLoad();
}

struct WebFill {
  std::string url;
  bool forceLoad;
  std::optional<Rect> center;
  std::string fallbackAssetId;
  std::string failure;  // for the log
  FinishLoad finishLoad;
};

FrameRoutine FillSpriteFromWeb(Handle<Sprite> sprite, WebFill fill) {
  WidgetRequest request(*sprite, fill.url);
  while (!Service<ResourceLoader>().TrySlowLoad()) co_await NextFrame();
  Retained texture;
  co_await Service<CachedURLImageLoader>().LoadTexture(fill.url, fill.forceLoad, texture);

  if (!texture || !sprite) {
    Logger::ErrorCh(LogChannels::Resource, kWebImageError, fill.failure, fill.url);
    if (request.IsWanted() && !fill.fallbackAssetId.empty()) {
      co_await FillSprite(sprite, fill.fallbackAssetId, fill.finishLoad);
    }
    co_return;
  }
  if (request.IsWanted()) {
    SetCenterIfAny(*sprite, fill.center);
    HolderOf(*sprite).Set(std::move(texture));
    DisableLink(*sprite);
    ApplyMaskIfAny(*sprite);
    request.Close();
  }
  if (fill.finishLoad) fill.finishLoad();
}

// ---- Whole textures ----

FrameRoutine FillPicture(Handle<Picture> picture, std::string assetId) {
  WidgetRequest request(*picture, assetId);
  Arrival arrival;
  co_await Fetch(assetId, arrival);
  if (!arrival.hasCome || !request.IsWanted()) co_return;
  if (arrival.texture) {
    picture->Object().GetOrAdd<AutoReleaseUITexture>().Set(std::move(arrival.texture));
  } else if (!arrival.asset) {
    picture->SetTexture(nullptr);
  }
}

// A material has no object that a holder could be on, so this service holds for all of them.
struct MaterialTextures {
  std::map<Handle<Material>, Retained> held;
  Subscription onFrame = Scene::Current().phases.input.Subscribe([this] {
    std::erase_if(held, [](const auto& entry) {
      const auto& [material, texture] = entry;
      return !material || material->GetTexture(kMainTexture) != texture.Get();
    });
  });
};

// In fractions of the texture, but of whole texels.
Rect SquareOf(Vector2 texels, const std::optional<Rect>& bounds) {
  const Rect within = bounds.value_or(Rect{0, 0, 1, 1});
  const float width = std::floor(within.width * texels.x);
  const float height = std::floor(within.height * texels.y);
  const float side = std::min(width, height);
  const float right = bounds ? std::trunc((width - side) / 2) : 0;
  const float up = bounds ? std::trunc((height - side) / 2) : height - side;
  return {(std::floor(within.x * texels.x) + right) / texels.x,
          (std::floor(within.y * texels.y) + up) / texels.y, side / texels.x, side / texels.y};
}

void ShowPart(Material& material, const Texture& texture, const Rect& uv) {
  material.Set(kMainTexture, &texture);
  material.SetTextureOffset(kMainTexture, uv.Min());
  material.SetTextureScale(kMainTexture, uv.Size());
}

FrameRoutine FillMaterial(Handle<Material> material, std::string assetId,
                          std::optional<Rect> bounds, FinishLoad finishLoad) {
  Arrival arrival;
  co_await Fetch(assetId, arrival);
  if (!material) co_return;
  if (const Texture* texture = arrival.texture.Get()) {
    ShowPart(*material, *texture, SquareOf(texture->Size(), bounds));
    Service<MaterialTextures>().held[material] = std::move(arrival.texture);
  } else if (const auto* link = dynamic_cast<ResourceLink*>(arrival.asset.Get())) {
    const auto* atlas = dynamic_cast<Atlas*>(link->resource.Get());
    const AtlasSprite* sprite = atlas && atlas->texture ? atlas->Find(link->spriteName) : nullptr;
    if (sprite) ShowPart(*material, *atlas->texture, atlas->UvOf(sprite->rect));
  }
  if (finishLoad) finishLoad();
}

// ---- Templates ----

const ObjectTemplate* LoadTemplate(const config::MavelAsset* asset) {
  const auto* original = Service<ResourceLoader>().Load<ObjectTemplate>(asset);
  if (asset && !original) {
    Logger::WarnCh(LogChannels::Resource, "Could not load the template", asset->path, "with the id",
                   asset->id);
  }
  return original;
}

}  // namespace

RoutineHandle LoadInto(Sprite* sprite, std::string assetId, FinishLoad finishLoad) {
  if (!sprite || sprite->IsDestroyed() || assetId.empty()) return {};
  return Service<ResourceLoader>().Start(
      FillSprite(sprite, std::move(assetId), std::move(finishLoad)));
}

RoutineHandle LoadInto(Sprite* sprite, const config::MavelAsset* asset, FinishLoad finishLoad) {
  return asset ? LoadInto(sprite, asset->id, std::move(finishLoad)) : RoutineHandle();
}

RoutineHandle LoadInto(UIScalingSprite* sprite, std::string assetId, const config::Bounds* bounds,
                       FinishLoad finishLoad) {
  if (sprite) SetCenterIfAny(*sprite, RectOf(bounds));
  return LoadInto(sprite, std::move(assetId), std::move(finishLoad));
}

RoutineHandle LoadInto(UIScalingSprite* sprite, const config::ScalingSprite* picture,
                       FinishLoad finishLoad) {
  if (!picture) return {};
  return LoadInto(sprite, picture->sprite_id, picture->bounds.get(), std::move(finishLoad));
}

RoutineHandle LoadUrlOrAssetInto(Sprite* sprite, std::string url, std::string assetId,
                                 bool forceLoad, FinishLoad finishLoad) {
  if (!sprite || sprite->IsDestroyed()) return {};
  if (url.empty()) return LoadInto(sprite, std::move(assetId), std::move(finishLoad));
  return Service<ResourceLoader>().Start(
      FillSpriteFromWeb(sprite, {.url = std::move(url),
                                 .forceLoad = forceLoad,
                                 .fallbackAssetId = std::move(assetId),
                                 .failure = "Can't show the web image",
                                 .finishLoad = std::move(finishLoad)}));
}

RoutineHandle LoadUrlOrAssetIntoWithBounds(UIScalingSprite* sprite, std::string url,
                                           std::string assetId, const config::Bounds* bounds,
                                           bool forceLoad, FinishLoad finishLoad) {
  if (!sprite || sprite->IsDestroyed()) return {};
  if (url.empty()) {
    if (!assetId.empty()) DisableLink(*sprite);
    return LoadInto(sprite, std::move(assetId), bounds, std::move(finishLoad));
  }
  return Service<ResourceLoader>().Start(FillSpriteFromWeb(
      sprite, {.url = std::move(url),
               .forceLoad = forceLoad,
               .center = RectOf(bounds),
               .failure = "LoadUrlOrAssetIntoTaskWithBounds.GetCachedUrlTexture can't set sprite.",
               .finishLoad = std::move(finishLoad)}));
}

void LoadInto(Picture* picture, std::string assetId) {
  if (!picture || picture->IsDestroyed() || assetId.empty()) return;
  Service<ResourceLoader>().Start(FillPicture(picture, std::move(assetId)));
}

void LoadTextureIntoMaterial(const config::MavelAsset* asset, Material* material,
                             std::optional<Rect> bounds, FinishLoad finishLoad) {
  if (!asset || asset->id.empty()) return;
  Service<ResourceLoader>().Start(FillMaterial(material, asset->id, bounds, std::move(finishLoad)));
}

SceneObject* LoadInto(SceneObject* parent, const config::MavelAsset* asset, Vector3 offset) {
  const ObjectTemplate* original = LoadTemplate(asset);
  if (!original) return nullptr;
  SceneObject& copy = original->Instantiate(nullptr, [&](SceneObject& made) {
    made.SetLocalPosition(parent ? parent->Position() + offset : offset);
    made.SetLocalRotation({});
  });
  if (parent) copy.SetParent(parent, Keep::kWorldPose);
  return &copy;
}

SceneObject* LoadUITemplateInto(SceneObject& uiParent, const config::MavelAsset* asset) {
  const ObjectTemplate* original = LoadTemplate(asset);
  return original ? &UIUtils::AddChild(uiParent, *original) : nullptr;
}

void LogMissingComponent(const SceneObject& copy, const std::type_info& component) {
  Logger::ErrorCh(LogChannels::Resource, kMissingAssetError, "The copy of", copy.name,
                  "lacks the expected component", PlainNameOf(component));
}

}  // namespace vorn
