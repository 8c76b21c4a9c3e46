// Loads an asset straight into the place where it is shown, and sees to its release:
//
//   LoadInto(portrait_, GetPortrait(troop));
//
// Of the loads into one widget the latest wins, and what comes for one that is gone is dropped.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <typeinfo>

#include "engine/scene/scene_object.h"
#include "foundation/math/rect.h"
#include "records/forward.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class Material;
class Picture;
class Sprite;
class UIScalingSprite;

// ---- Sprites. Without a sprite or an id nothing starts. Otherwise `finishLoad` is called when the
// asset has come or proved missing, but not when its bundle fails. It should capture handles ----
using FinishLoad = std::function<void()>;

// While a JPEG is on its way the sprite is transparent, and it fades in if that takes a while.
RoutineHandle LoadInto(Sprite* sprite, std::string assetId, FinishLoad finishLoad = {});
RoutineHandle LoadInto(Sprite* sprite, const config::MavelAsset* asset, FinishLoad finishLoad = {});
// The bounds, if there are any, become what must stay in view.
RoutineHandle LoadInto(UIScalingSprite* sprite, std::string assetId, const config::Bounds* bounds,
                       FinishLoad finishLoad = {});
RoutineHandle LoadInto(UIScalingSprite* sprite, const config::ScalingSprite* picture,
                       FinishLoad finishLoad = {});

// The web image, or the asset if the address is empty or the image doesn't come. `forceLoad` reads
// the image again although it is shown somewhere.
RoutineHandle LoadUrlOrAssetInto(Sprite* sprite, std::string url, std::string assetId,
                                 bool forceLoad = false, FinishLoad finishLoad = {});
// Here an image that doesn't come leaves the sprite as it is, and `finishLoad` uncalled.
RoutineHandle LoadUrlOrAssetIntoWithBounds(UIScalingSprite* sprite, std::string url,
                                           std::string assetId, const config::Bounds* bounds,
                                           bool forceLoad = false, FinishLoad finishLoad = {});

// ---- Whole textures ----
void LoadInto(Picture* picture, std::string assetId);  // a missing asset clears it
// As its main texture: a sprite of an atlas, or the largest square of a texture. That is the top or
// left one, or the one in the middle of `bounds` [fractions of the texture].
void LoadTextureIntoMaterial(const config::MavelAsset* asset, Material* material,
                             std::optional<Rect> bounds = {}, FinishLoad finishLoad = {});

// ---- Copies of templates, at once. Null, with a warning, if it doesn't load ----
// Unturned, at `offset` from the parent's place in the world.
SceneObject* LoadInto(SceneObject* parent, const config::MavelAsset* asset, Vector3 offset);
// At the parent's pose and on its layer.
SceneObject* LoadUITemplateInto(SceneObject& uiParent, const config::MavelAsset* asset);

void LogMissingComponent(const SceneObject& copy, const std::type_info& component);

template <class T>
T* ComponentOfCopy(SceneObject* copy) {
  T* component = copy ? copy->Get<T>() : nullptr;
  if (copy && !component) LogMissingComponent(*copy, typeid(T));
  return component;
}
template <class T>
T* LoadInto(SceneObject* parent, const config::MavelAsset* asset, Vector3 offset) {
  return ComponentOfCopy<T>(LoadInto(parent, asset, offset));
}
template <class T>
T* LoadUITemplateInto(SceneObject& uiParent, const config::MavelAsset* asset) {
  return ComponentOfCopy<T>(LoadUITemplateInto(uiParent, asset));
}

}  // namespace vorn
